#include "screens/hud/town_hall_splash.h"

#include "base/format.h"
#include "content/game.h"
#include "engine/animation.h"
#include "game/city/buildings.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/city/grid.h"
#include "screens/shell/guide.h"
#include "screens/shell/safe_area.h"

namespace {

constexpr int DEPTH = 20;

template <std::derived_from<Control> C>
std::unique_ptr<C> centred(std::unique_ptr<C> control) {
    control->set_align(Align::CENTER, Align::BEGIN);
    return control;
}

std::unique_ptr<Control> table(int level) {
    auto grid = std::make_unique<Grid>(2, Vec2{28, 10});
    for (const TownHallGain& gain : town_hall_gains(level)) {
        grid->add(UI::label(gain.name, 24));
        grid->add(UI::outlined(text::filled("%s  →  %s", gain.before, gain.now), 26, UI::GREEN));
    }
    return grid;
}

std::unique_ptr<Control> opened(Shell& shell, BuildingId key, Control& layer) {
    constexpr double PICTURE = 110;
    auto name = UI::label(data().building_name(key, shell.game.race), 20);
    name->set_text_align(Align::CENTER, Align::CENTER);
    auto cell = UI::vbox(
        {centred(UI::image(UI::building_tex(shell.game.race, key), {PICTURE, PICTURE})), std::move(name)}, 2);
    if (!city::slot_of(key) || rules::building_level(shell.game, key) > 0) return cell;
    auto show = UI::gold_button(
        "Показать",
        [&shell, key, here = Handle<Control>(layer)] {
            if (here) here->remove();
            shell.guide.goto_building(key, true);
        },
        20, 150);
    show->set_name("th_show_" + std::string(key.text()));
    cell->add(centred(std::move(show)));
    return cell;
}

}  // namespace

std::vector<TownHallGain> town_hall_gains(int level) {
    const GameTable& game = data().game;
    const auto row = [level](const char* name, double base, double per_level) {
        return TownHallGain{name, text::fmt(base + per_level * (level - 1)),
                            text::fmt(base + per_level * level)};
    };
    return {row("Защита от грабежа", 0, game.ai.protected_per_town_hall),
            row("Бойцов в отряде", game.march_cap_base, game.march_cap_per_town_hall),
            row("Предел уровня зданий", 0, 1)};
}

std::vector<BuildingId> opened_buildings(int level) {
    std::vector<BuildingId> opened;
    for (const Building& building : data().buildings)
        if (building.unlock_town_hall == level) opened.push_back(building.id);
    return opened;
}

Control& show_town_hall(Shell& shell, int level) {
    constexpr double PICTURE = 300;
    const Race race = shell.game.race;
    Control& layer = shell.hud.controls()->add_layer(DEPTH);
    layer.set_name("ThLevelup");
    layer.add_tag("splash");
    Control& dimmer = layer.add<Control>();
    dimmer.place(Control::FULL);
    dimmer.set_drawing([](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, BLACK.with_alpha(0.8F));
    });
    dimmer.on_tap = [&layer] { layer.remove(); };

    Column& column = layer.add<Column>(14);
    column.place(Control::CENTERED);
    column.set_growth(Align::CENTER, Align::CENTER);
    column.add(centred(UI::image(UI::building_tex(race, rules::TOWN_HALL), {PICTURE, PICTURE})));
    column.add(centred(
        UI::outlined(text::filled("%s — %d уровень!", data().building_name(rules::TOWN_HALL, race), level),
                     56, Colour::hex("ffd34d"))));
    column.add(centred(table(level)));
    if (const std::vector<BuildingId> all = opened_buildings(level); !all.empty()) {
        column.add(centred(UI::label("Открыто:", 26, UI::GOLD)));
        auto row = UI::hbox({}, 18);
        for (const BuildingId key : all) row->add(opened(shell, key, layer));
        column.add(centred(std::move(row)));
    }
    column.add(centred(UI::label("Коснитесь, чтобы продолжить", 20, UI::DIM)));

    column.animate(Animation().change(
        0.6, 1, 0.35,
        [&column](double scale) {
            column.item().set_pivot(column.size() / 2);
            column.item().set_scale(scale);
        },
        Ease::BACK_OUT));
    shell.sound.play("levelup");
    return layer;
}
