#include "base/format.h"
#include "content/heroes.h"
#include "game/city/troops.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/squads.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/draft.h"
#include "screens/windows/army/parts.h"

// Who goes with an army.

namespace {

bool has_soldiers(const Draft& draft) { return rules::troops_total(draft.army.squad().troops) > 0; }

/// The part of a slider that nobody can reach is red, and a notch stands where it begins.
void draw_limit(Item& item, const Slider& slider, double limit, Vec2 size) {
    constexpr double HEIGHT = 8, NOTCH = 26, KNOB = 16, END = 3;
    if (limit >= slider.max_value()) return;
    const double from = slider.place_of(limit), knob = slider.place_of(slider.value());
    const double left = std::abs(from - knob) < KNOB ? knob + KNOB : from;
    item.draw_rect({left, (size.y - HEIGHT) / 2, size.x - END, (size.y + HEIGHT) / 2},
                   {0.5F, 0.08F, 0.06F, 0.75F});
    item.draw_rect(Rect::sized(from - 1.5, (size.y - NOTCH) / 2, 3, NOTCH), UI::GOLD);
}

std::unique_ptr<Slider> count_slider(Draft& draft, Troop troop, double have) {
    auto made = std::make_unique<Slider>();
    Slider& slider = *made;
    slider.set_name("slider_" + troop.text());
    slider.set_range(0, std::max(have, 1.0));
    slider.set_enabled(have > 0);
    slider.on_change = [&draft, troop](double count) {
        rules::choose_soldiers(*draft.game, draft.army, troop, count);
    };
    const auto limit = [&draft, troop] { return rules::soldiers_allowed(*draft.game, draft.army, troop); };
    slider.set_drawing([&slider, limit](Item& item, Vec2 size) { draw_limit(item, slider, limit(), size); });
    const auto show = [&draft, troop, &slider, limit, last = -1.0]() mutable {
        slider.set_value(draft.army.squad().troops.get(troop));
        if (std::exchange(last, limit()) != limit()) slider.redraw();
    };
    slider.every(0, show);
    slider.set_value(draft.army.squad().troops.get(troop));
    return made;
}

std::unique_ptr<Control> troop_row(Draft& draft, Troop troop) {
    const GameState& game = *draft.game;
    const double have = rules::soldiers_left(game, draft.army, troop);
    const auto count = [&draft, troop] { return draft.army.squad().troops.get(troop); };
    const auto choose = [&draft, troop](double n) {
        rules::choose_soldiers(*draft.game, draft.army, troop, n);
    };
    auto name =
        UI::label(text::filled("%s, ярус\u00a0%d", data().troop_name(troop.type, game.race), troop.tier), 22,
                  UI::CREAM, true);
    name->set_min_size({230, 0});
    name->expand_width(0);
    auto less = UI::hold_button("−", [count, choose](int by) { choose(count() - by); });
    auto more = UI::hold_button("+", [count, choose](int by) { choose(count() + by); });
    auto field = UI::number_field(count, choose);
    less->set_name("less_" + troop.text());
    more->set_name("more_" + troop.text());
    field->set_name("count_" + troop.text());
    for (Button* const button : {less.get(), more.get()}) button->set_enabled(have > 0);
    field->set_enabled(have > 0);
    auto slider = UI::expand(count_slider(draft, troop, have));
    slider->set_align(Align::FILL, Align::CENTER);
    auto all = UI::label(text::filled("/ %s", text::fmt(have)), 22, UI::DIM);
    all->set_min_size({90, 0});
    return UI::hbox({UI::image(UI::unit_tex(game.race, troop.type), {72, 72}), std::move(name),
                     std::move(less), std::move(slider), std::move(more), std::move(field), std::move(all)},
                    12);
}

/// Why there is nobody to choose.
std::unique_ptr<Control> no_troops(const GameState& game, bool has_field_marches) {
    std::int64_t out = 0;
    for (const March& march : game.marches) out += rules::troops_total(rules::own_troops(game, march));
    const std::string text =
        has_field_marches ? "В городе войск нет — пошлите отряд, который стоит в поле: «Послать его» выше."
        : out > 0         ? game.bw(text::filled("Все войска в отрядах (%s бойцов) — верните отряд домой или обучите "
                                                         "новых в казармах, в стрельбище или в конюшне.",
                                                 text::fmt(static_cast<double>(out))))
                          : game.bw("В городе нет войск — обучите их в казармах, в стрельбище или в конюшне.");
    auto line = UI::text_line(text, has_field_marches ? UI::GOLD : UI::RED);
    line->set_name("no_troops");
    return line;
}

std::string chosen_line(const Draft& draft) {
    const Squad& squad = draft.army.squad();
    const std::int64_t chosen = rules::troops_total(squad.troops);
    const int most = rules::march_capacity(*draft.game, squad.hero);
    return text::filled("Выбрано %s из %s%s", text::fmt(static_cast<double>(chosen)), text::fmt(most),
                        chosen >= most ? " — отряд полон" : "");
}

// Presets.

void save_preset(Body& body, Draft& draft, int place, const std::string& done) {
    const Squad& squad = draft.army.squad();
    Army army = squad.troops;
    army.erase_if([](const auto& part) { return part.second < 1; });
    const HeroId second = squad.hero2 == squad.hero ? HeroId() : squad.hero2;
    const Call saved =
        action::save_preset(body.game, place, OrNone<HeroId>(squad.hero), OrNone<HeroId>(second), army);
    body.shell.toasts.show(saved ? done : "Выберите войска");
    body.renew();
}

void take_preset(Body& body, Draft& draft, int place) {
    const std::optional<bool> cut = rules::choose_preset(body.game, draft.army, place);
    if (!cut)
        body.shell.toasts.show(
            text::filled("Ячейка %d пуста — долгое нажатие сохранит текущий состав", place + 1));
    else if (*cut)
        body.shell.toasts.show(
            text::filled("Войск не хватает — состав %d урезан пропорционально", place + 1));
    body.renew();
}

std::unique_ptr<Button> preset_button(Body& body, Draft& draft, int place) {
    constexpr double LONG = 0.6;
    const MarchPreset& preset = body.game.presets[static_cast<std::size_t>(place)];
    auto made = UI::button(text::filled("%d · %s %s", place + 1, hero_word(preset.hero, "Отряд"),
                                        text::fmt(static_cast<double>(rules::troops_total(preset.army)))),
                           {}, 20);
    made->set_name("preset" + std::to_string(place + 1));
    made->on_press = [&body, &draft, place, &button = *made] {
        if (button.held_for() >= LONG)
            save_preset(body, draft, place, text::filled("Состав %d сохранён", place + 1));
        else
            take_preset(body, draft, place);
    };
    return made;
}

}  // namespace

std::unique_ptr<Control> presets(Body& body, Draft& draft) {
    auto row = std::make_unique<Flow>(Vec2{10, 8});
    Label& title = row->add(UI::label("Составы:", 22, UI::DIM));
    title.set_min_size({0, 56});
    title.set_text_align(Align::BEGIN, Align::CENTER);
    std::optional<int> free;
    for (int place = 0; place < std::ssize(body.game.presets); ++place) {
        if (!body.game.presets[static_cast<std::size_t>(place)].army.empty())
            row->add(preset_button(body, draft, place));
        else if (!free)
            free = place;
    }
    if (!free) return row;
    const auto save = [&body, &draft, place = *free] {
        save_preset(body, draft, place,
                    text::filled("Состав %d сохранён — касание заполнит отряд, долгое нажатие перезапишет",
                                 place + 1));
    };
    auto button = UI::button(*free == 0 ? "+ Сохранить состав" : "+ Сохранить", save, 20);
    button->set_name("preset_save");
    row->add(UI::why(std::move(button), [&draft] { return has_soldiers(draft) ? "" : "Выберите войска"; }));
    return row;
}

void add_troops(Body& body, Draft& draft, bool has_field_marches) {
    const Squad& squad = draft.army.squad();
    body.add(UI::title(text::filled("Войска (в отряде до %s бойцов)",
                                    text::fmt(rules::march_capacity(body.game, squad.hero))),
                       24));
    if (squad.troops.empty()) {
        body.add(no_troops(body.game, has_field_marches));
        return;
    }
    for (const auto& [troop, count] : squad.troops) body.add(troop_row(draft, troop));
    auto most = UI::button(
        "Макс.", [&draft] { rules::choose_most(*draft.game, draft.army); }, 22, 130);
    most->set_name("pick_max");
    auto none = UI::why(UI::button(
                            "Сбросить", [&draft] { rules::choose_none(draft.army); }, 22),
                        [&draft] { return has_soldiers(draft) ? "" : "Пока никто не выбран"; });
    auto hint = UI::label([&draft] { return chosen_line(draft); }, 22);
    hint->set_name("cap_hint");
    body.add(UI::hbox({std::move(most), std::move(none), std::move(hint)}, 14));
    body.add(UI::spacer(0, 28));
}
