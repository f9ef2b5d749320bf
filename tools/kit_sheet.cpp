/// Draws all widgets of the client in all their states on one sheet, without a display, to see how they look:
///
///     kit_sheet FILE.png [WIDTH HEIGHT]
///
/// The size is that of the screen in pixels, at first 1600 x 900.

#include <fmt/core.h>

#include <cstdlib>
#include <exception>
#include <utility>
#include <vector>

#include "base/format.h"
#include "content/data.h"
#include "engine/app.h"
#include "engine/scroll_area.h"
#include "engine/text_field.h"
#include "kit/skin.h"
#include "kit/ui.h"

namespace {

using Made = std::unique_ptr<Control>;

const Resources STOCK{{Resource::food, 48'200}, {Resource::wood, 950}, {Resource::stone, 7'400}};

// ---- what a window holds

/// A button as it looks while the mouse or a finger is on it.
std::unique_ptr<Button> held(std::unique_ptr<Button> button, const std::string& kind, ButtonState state) {
    button->set_style(UI::skin(kind)[static_cast<std::size_t>(state)]);
    button->set_text_colour(ButtonState::NORMAL,
                            state == ButtonState::PRESSED ? Colour::hex("ffe7a8") : WHITE);
    return button;
}

Made button_states() {
    auto grid = std::make_unique<Grid>(4, Vec2{10, 8});
    for (const char* const state : {"Обычная", "Под мышью", "Нажата", "Недоступна"})
        grid->add(UI::label(state, 17, UI::DIM)).set_text_align(Align::CENTER, Align::BEGIN);
    const auto add_kind = [&](const std::string& kind, const auto& make) {
        grid->add(make());
        grid->add(held(make(), kind, ButtonState::HOVERED));
        grid->add(held(make(), kind, ButtonState::PRESSED));
        UI::why(grid->add(make()), "Сначала постройте казарму.");
    };
    add_kind("blue", [] { return UI::button("Войска", {}, 24, 132); });
    add_kind("green", [] { return UI::gold_button("Строить", {}, 26, 132); });
    add_kind("red", [] { return UI::red_button("Сбросить", {}, 24, 132); });
    add_kind("gold", [] { return UI::yellow_button("Герои", {}, 24, 132); });
    add_kind("grey", [] {
        auto button = UI::button("Назад", {}, 24, 132);
        UI::style_button(*button, "grey");
        return button;
    });
    return grid;
}

Made upgrade_card() {
    auto words = UI::vbox({UI::title("Лесопилка", 26), UI::label("Уровень 12 из 25", 19, UI::DIM),
                           UI::bar(7, 10, 200, 20), UI::label("Ещё 1 ч 05 мин", 18, UI::GREEN)},
                          4);
    words->set_align(Align::FILL, Align::CENTER);
    return UI::card(UI::hbox(
        {UI::image(UI::building_tex(Race::humans, "sawmill"), {130, 112}), UI::expand(std::move(words))},
        12));
}

Made choices() {
    auto slider = std::make_unique<Slider>();
    slider->set_range(0, 1000);
    slider->set_value(640);
    auto field = std::make_unique<TextField>();
    field->set_text("Вепрь");
    auto empty = std::make_unique<TextField>();
    empty->set_hint("Имя правителя");
    return UI::vbox({UI::hbox({UI::label("Пехота", 20), UI::expand(std::move(slider)), UI::label("640", 20)}),
                     UI::hbox({UI::expand(std::move(field)), UI::expand(std::move(empty))}),
                     UI::hbox({UI::expand(UI::bar(0, 0, 80)), UI::expand(UI::bar(3, 8, 80, 22, UI::MANA)),
                               UI::expand(UI::bar(1, 1, 80, 22, UI::GOLD))})});
}

/// A number by slider, buttons and keyboard.
Made count() {
    static double archers = 240;
    const auto change = [](int by) { archers += by; };
    return UI::hbox({UI::label("Лучники", 20), UI::hold_button("−", [=](int by) { change(-by); }),
                     UI::hold_button("+", change),
                     UI::number_field([] { return archers; }, [](double typed) { archers = typed; })});
}

Made course() {
    static bool is_open = true;
    return UI::fold({"Ход боя ▾", "Ход боя ▴", "", 20}, is_open, [] {
        auto table = std::make_unique<TextTable>(std::vector<TextTable::Column>{
            {"Секунда"}, {"Вы", 0, Align::END}, {"Враг", 0, Align::END}, {"Событие", 0, Align::BEGIN, true}});
        table->add_line({{"1 с"}, {"980  −20"}, {"400  −100", UI::RED}, {"ваш крит −35", UI::GOLD}});
        table->add_line({{"2 с"}, {"975  −5"}, {"90  −310", UI::RED}, {"Удар щитом", UI::GOLD}});
        return std::unique_ptr<Control>(std::move(table));
    });
}

Made reports() {
    auto list = UI::vbox({}, 8);
    const std::pair<const char*, const Colour*> rows[] = {
        {"Победа у лагеря гоблинов", &UI::GREEN},  {"Разведка города Брунхольм", &UI::MANA},
        {"Поражение у древнего алтаря", &UI::RED}, {"Сбор камня окончен", &UI::CREAM},
        {"Помощь от союза: 12", &UI::CREAM},       {"Осада снята", &UI::GREEN},
        {"Новый герой в таверне", &UI::GOLD}};
    for (const auto& [text, colour] : rows) list->add(UI::card(UI::label(text, 20, *colour)));
    auto scroll = std::make_unique<ScrollArea>();
    scroll->expand_height();
    scroll->add<Margins>(Sides{0, 0, 16, 4}).add(std::move(list));
    return scroll;
}

Made envoy() {
    auto words = UI::vbox(
        {UI::outlined("Гонец из Брунхольма"),
         UI::label("Союз просит зерна: дай 300 мер, и к утру придёт отряд.", 18, UI::CREAM, true),
         UI::hbox({UI::red_button("Отказать", {}, 20, 120), UI::yellow_button("Помочь", {}, 20, 120)})},
        6);
    auto panel = std::make_unique<Panel>();
    panel->add(UI::hbox(
        {UI::portrait(UI::unit_tex(Race::humans, TroopType::archer), 96, 3), UI::expand(std::move(words))},
        12));
    return panel;
}

Made window() {
    auto frame = UI::frame_panel();
    UI::Ribbon& ribbon = frame->add(UI::ribbon("Совет королевства"));
    ribbon.place(Control::TOP_CENTER, {-260, -38, 260, 58});

    auto close = std::make_unique<RoundButton>(UI::tex("assets/sprites/ui/dot.png"));
    Label& cross = close->add(UI::outlined("✕", 30, WHITE));
    cross.place(Control::FULL);
    cross.set_text_align(Align::CENTER, Align::CENTER);
    frame->add(std::move(close)).place(Control::TOP_RIGHT, {-50, -22, 22, 50});

    auto left = UI::vbox(
        {button_states(), course(),
         UI::rule("Лагеря сильнее пятого уровня берут только сбором нескольких правителей.", {}), reports()},
        14);
    auto locked = UI::gold_button("Улучшить", {}, 26, 176);
    UI::why(*locked, "Не хватает дерева.");
    auto right = UI::vbox(
        {upgrade_card(),
         UI::cost_row({{Resource::food, 12'000}, {Resource::wood, 3'400}, {Resource::stone, 900}}, STOCK),
         UI::label("Каждый уровень ускоряет заготовку леса и открывает новые дворы рядом "
                   "с городской стеной.",
                   19, UI::CREAM, true),
         UI::hbox({UI::gold_button("Улучшить", {}, 26, 176), std::move(locked)}), choices(), count(),
         envoy()},
        14);
    left->set_min_size({570, 0});
    Row& halves = frame->add(UI::hbox({std::move(left), UI::expand(std::move(right))}, 20));
    halves.place(Control::FULL, {38, 78, -36, -40});
    return frame;
}

// ---- what lies over the city

Made resources() {
    auto rows = std::make_unique<Flow>(Vec2{8, 6});
    rows->set_min_size({470, 0});
    for (const Resource res : RES_KEYS)
        rows->add(UI::plaque(UI::res_chip(res, text::fmt(STOCK.get(res)), 20), 150));
    return rows;
}

Made faces() {
    const Texture knight = UI::unit_tex(Race::humans, TroopType::infantry);
    return UI::hbox({UI::portrait(knight, 120, 24), UI::avatar("", "bronze", 110, 7), UI::portrait({}, 90),
                     UI::portrait(UI::unit_tex(Race::humans, TroopType::mage), 64, 5)},
                    18);
}

Made menu() {
    auto row = UI::hbox({}, 14);
    int count = 0;
    for (const auto& [icon, caption] : {std::pair{"heroes", "Герои"}, std::pair{"army", "Войска"},
                                        std::pair{"alliance", "Союз"}, std::pair{"reports", "Отчёты"}}) {
        UI::MenuButton& button = row->add(UI::menu_button(icon, caption, {}));
        UI::set_badge(button, count);
        count = count * 12 + 3;
    }
    return row;
}

Made streak() {
    auto badge = UI::streak_badge();
    badge->find<Label>("n")->set_text("14");
    badge->set_visible(true);
    badge->set_align(Align::BEGIN, Align::CENTER);
    return badge;
}

Made phases() {
    auto row = UI::hbox({}, 8);
    for (const char* const phase : {"fight", "work", "back", "out", "idle", "garrison"}) {
        auto disc = UI::spacer(34, 34);
        disc->set_align(Align::BEGIN, Align::CENTER);
        disc->set_drawing([phase](Item& item, Vec2 size) {
            item.draw_circle(size / 2, 17, UI::EDGE);
            item.draw_circle(size / 2, 15, Colour::hex("24426b"));
            UI::phase_glyph(item, size / 2, phase);
        });
        row->add(std::move(disc));
    }
    return row;
}

Made troops() {
    auto row = UI::hbox({}, 6);
    for (const TroopType type : TROOP_TYPES) row->add(UI::troop_icon(type, 52));
    return row;
}

Made shining(const char* icon, std::unique_ptr<Control> light) {
    auto place = UI::spacer(140, 140);
    place->add(std::move(light)).set_position({-25, -25});
    place->add(UI::image(UI::icon_tex(icon), {100, 100})).set_position({20, 20});
    return place;
}

Made rewards() {
    auto flame = UI::flame(90);
    flame->set_align(Align::BEGIN, Align::CENTER);
    return UI::hbox({shining("chest_gold", UI::glow({190, 190})),
                     shining("gems", UI::glow({190, 190}, {1, 0.75F, 0.3F, 0.9F})), std::move(flame)},
                    20);
}

Made buildings() {
    auto row = UI::hbox({}, 10);
    for (const auto& [key, name] :
         {std::pair{"town_hall", "Ратуша"}, std::pair{"barracks", "Казарма"}, std::pair{"market", "Рынок"}}) {
        auto caption = UI::label(name, 18);
        caption->set_text_align(Align::CENTER, Align::BEGIN);
        row->add(UI::card(UI::vbox(
            {UI::image(UI::building_tex(Race::humans, key), {116, 84}, true), std::move(caption)}, 2)));
    }
    return row;
}

Made city_side() {
    auto panel = std::make_unique<Panel>();
    panel->add(UI::vbox({UI::outlined("Поход к лагерю гоблинов"), UI::hbox({phases(), streak()}, 12)}));
    return UI::vbox({faces(), menu(), troops(), std::move(panel), rewards(), buildings()}, 14);
}

void draw_grass(Item& item, Vec2 size) {
    item.draw_texture_rect(UI::tex("assets/sprites/bg/t_city_grass.jpg"), {0, 0, size.x, size.y}, true,
                           {0.8F, 0.85F, 0.7F});
}

void fill(Control& layer) {
    layer.set_drawing(draw_grass);
    Control& sheet = layer.add<Control>();
    sheet.place({0.5, 0.5, 0.5, 0.5}, {-800, -450, 800, 450});
    sheet.add(window()).place(Control::TOP_LEFT, {12, 60, 1098, 880});
    sheet.add(resources()).set_position({1122, 12});
    sheet.add(city_side()).set_position({1120, 130});
}

}  // namespace

int main(int count, char** words) try {
    const int width = count == 4 ? std::atoi(words[2]) : 1600,
              height = count == 4 ? std::atoi(words[3]) : 900;
    if ((count != 2 && count != 4) || width <= 0 || height <= 0) {
        fmt::print(stderr, "usage: kit_sheet FILE.png [WIDTH HEIGHT]\n");
        return 2;
    }
    use_data(Data::load("data"));
    App app({.title = "kit_sheet", .width = width, .height = height, .display = false});
    app.canvas.set_sharp(true);
    app.controls.set_theme(UI::make_theme());
    fill(app.controls.add_layer(1));
    app.frame(0);
    app.canvas.picture().save_png(words[1]);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "kit_sheet: {}\n", error.what());
    return 1;
}
