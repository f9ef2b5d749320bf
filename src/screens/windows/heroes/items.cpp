#include "base/format.h"
#include "game/state.h"
#include "kit/ui.h"
#include "screens/windows/heroes/list.h"

namespace {

constexpr std::size_t COLUMNS = 4;

/// What the player holds, and where it is used.
struct Held {
    std::string name;
    const char* icon;
    int count;
    std::unique_ptr<Button> use;
};

std::unique_ptr<Control> cell(Held held) {
    auto icon = UI::image(UI::icon_tex(held.icon), {92, 92});
    icon->set_align(Align::CENTER, Align::BEGIN);
    auto name = UI::label(held.name, 22, UI::CREAM, true);
    auto count = UI::label("× " + text::fmt(held.count), 28, held.count > 0 ? UI::GOLD : UI::DIM);
    for (Label* const label : {name.get(), count.get()}) label->set_text_align(Align::CENTER, Align::BEGIN);
    return UI::expand(
        UI::card(UI::vbox({std::move(icon), std::move(name), std::move(count), std::move(held.use)}, 6)));
}

}  // namespace

void items_window(Body& body) {
    const GameState& game = body.game;
    WindowLayer& windows = body.shell.windows;
    body.set_title("Предметы");
    body.add(
        UI::label("Ускорители тратятся в окне стройки, обучения и исследования кнопкой «Ускорить». Ключи "
                  "открывают сундуки призыва.",
                  21, UI::DIM, true));
    Grid& grid = body.add<Grid>(COLUMNS, Vec2{12, 12});
    const auto add = [&grid](std::string name, const char* icon, int count,
                             std::unique_ptr<Button> use = nullptr) {
        grid.add(cell({std::move(name), icon, count, std::move(use)}));
    };
    for (const Speedup size : {Speedup::min_5, Speedup::min_15, Speedup::min_60})
        add(text::filled("Ускоритель %s мин", name_of(size)), "speedup", game.speedups.get(size));
    const auto open_chest = [&windows](Chest chest) {
        return UI::button(
            "Открыть сундук", [&windows, chest] { windows.open_above(window::summon, chest); }, 22);
    };
    add("Серебряный ключ", "key_silver", game.daily.summon.silver_keys, open_chest(Chest::silver));
    add("Золотой ключ", "key_gold", game.daily.summon.gold_keys, open_chest(Chest::gold));
    add("Медали героев", "medal", game.medals,
        UI::button(
            "К героям", [&windows] { windows.open_above(window::heroes, HeroId()); }, 22));
    add("Самоцветы", "gems", game.gems,
        UI::button(
            "В магазин", [&windows] { windows.open_above(window::shop, ShopTab::shop); }, 22));
}
