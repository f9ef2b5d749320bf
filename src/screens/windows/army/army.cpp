#include "base/format.h"
#include "content/heroes.h"
#include "content/troops.h"
#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/troops.h"
#include "game/defence/wall_fight.h"
#include "game/heroes/forces.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/status.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "net/net.h"
#include "screens/shell/guide.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/city/sections.h"

namespace {

const BuildingId HOSPITAL{"hospital"};

// While the city's wall is fought for.

WallSoldiers at_wall(const Body& body) {
    return rules::wall_soldiers(body.game, body.shell.net.fights(), body.shell.guide.shown_wounded());
}

std::int64_t beds_taken(const Body& body) {
    return std::max<std::int64_t>(0, rules::hosp_used(body.game) - at_wall(body).wounded);
}

void add_wall_banner(Body& body) {
    constexpr double NEARLY_FULL = 0.85;
    const GameState& game = body.game;
    auto rows = UI::vbox({}, 8);
    auto look = UI::gold_button("Смотреть", [&guide = body.shell.guide] { guide.look_at_wall(); });
    look->set_name("wall_look");
    auto soldiers =
        UI::label([&body] { return "В бою у стены: " + text::fmt(static_cast<double>(at_wall(body).now)); },
                  26, UI::RED);
    soldiers->set_name("wall_n");
    rows->add(UI::hbox({UI::expand(std::move(soldiers)), std::move(look)}, 16));
    auto bar = UI::bar(
        [&body] {
            const WallSoldiers now = at_wall(body);
            return static_cast<double>(now.now) / static_cast<double>(std::max<std::int64_t>(1, now.before));
        },
        300, 20, Colour::hex("d84a3a"));
    bar->set_name("wall_bar");
    rows->add(std::move(bar));
    const int beds = rules::hospital_capacity(game);
    if (rules::building_level(game, HOSPITAL) > 0) {
        const bool is_nearly_full = static_cast<double>(beds_taken(body)) >= NEARLY_FULL * beds;
        auto line = UI::label(
            [&body, beds] {
                return text::filled("%s: %s / %s мест", data().building_name(HOSPITAL, body.game.race),
                                    text::fmt(static_cast<double>(beds_taken(body))), text::fmt(beds));
            },
            22, is_nearly_full ? UI::RED : UI::CREAM);
        line->set_name("wall_hosp");
        rows->add(std::move(line));
    }
    body.add(UI::card(std::move(rows), {0.25F, 0.06F, 0.06F, 0.9F}, UI::RED));
    body.add(UI::text_line("Набег ещё идёт — войска города и раненые будут видны после боя, итог в отчёте."));
    body.renew_at(body.game.sys_time() + 1);
}

// Who is in the city.

std::unique_ptr<Control> soldiers_of(const GameState& game, Troop troop, double count) {
    constexpr double SIZE = 84;
    const bool is_there = count >= 1;
    auto place = UI::spacer(SIZE, SIZE);
    if (is_there) place->add(UI::glow({SIZE, SIZE}, {0.3F, 0.55F, 1, 0.7F}));
    Image& picture = place->add(UI::image(UI::unit_tex(game.race, troop.type), {SIZE, SIZE}));
    if (!is_there) picture.item().set_tint({0.45F, 0.45F, 0.5F, 0.6F});
    std::string name = data().troop_name(troop.type, game.race);
    if (troop.tier > 1) name += text::filled(" · ярус %d", troop.tier);
    auto words = UI::vbox({UI::hbox({UI::troop_icon(troop.type, 28),
                                     UI::expand(UI::label(std::move(name), 20, UI::CREAM, true))},
                                    6),
                           UI::label(text::fmt(std::floor(count)), 26, is_there ? UI::GOLD : UI::DIM)},
                          4);
    words->set_align(Align::FILL, Align::CENTER);
    return UI::card(UI::hbox({std::move(place), UI::expand(std::move(words))}, 10));
}

void add_soldiers(Body& body) {
    const GameState& game = body.game;
    Grid& grid = body.add<Grid>(3, Vec2{12, 10});
    for (const TroopType type : TROOP_TYPES)
        for (int tier = 1; tier <= TIERS; ++tier)
            if (const double count = game.troops.get({type, tier}); tier == 1 || count >= 1)
                grid.add(soldiers_of(game, {type, tier}, count)).expand_width();
}

void add_training(Body& body) {
    for (const TrainEntry& entry : body.game.train_queue)
        section::timer(
            body, body,
            text::filled("Обучение: %s × %d", data().troop_name(entry.key.type, body.game.race), entry.count),
            QueueKind::train, entry.building);
}

// Who is out.

std::string goal_of(const GameState& game, const March& march) {
    if (march.kind == MarchKind::scout) return "Разведка";
    if (march.target.is_march())
        if (const auto foe = game.world->field_obj(game, march.target)) return rules::obj_name(*foe);
    if (const MapObject* const object = rules::obj(game, march.target)) return rules::obj_name(*object);
    return text::filled("Клетка %d, %d", static_cast<int>(march.to.x), static_cast<int>(march.to.y));
}

std::string goal_and_size(const GameState& game, const March& march) {
    const Hero* const hero = data().hero(march.hero);
    return text::filled("%s · %s бойцов%s", goal_of(game, march),
                        text::fmt(static_cast<double>(rules::soldiers_now(game, march))),
                        hero ? " · " + hero->name : "");
}

std::unique_ptr<Control> march_row(Body& body, const March& march) {
    const GameState& game = body.game;
    const Id id = march.id;
    const auto show = [&body, id] {
        Shell& shell = body.shell;
        const March* const now = rules::march_by_id(shell.game, id);
        if (!now) return;
        const Vec2 at = rules::shown_pos(shell.game, *now);
        body.close();
        shell.guide.focus_map(at);
        shell.map.select({id});
    };
    auto row = UI::hbox({UI::expand(UI::vbox({UI::march_line(game, id, &goal_and_size, 22, UI::CREAM),
                                              UI::march_line(game, id, &rules::march_status, 20, UI::GOLD)},
                                             4)),
                         UI::button("Показать", show, 22, 150)},
                        12);
    if (march.phase != MarchPhase::back)
        row->add(UI::button(
                     "Отозвать",
                     [&body, id] {
                         const Call called = action::recall(body.game, id);
                         if (!called) body.shell.toasts.show(called.text);
                     },
                     22, 150))
            .set_name("recall");
    return UI::card(std::move(row));
}

}  // namespace

void army_window(Body& body) {
    const GameState& game = body.game;
    body.set_title("Войска");
    const bool is_fighting = at_wall(body).now > 0;
    if (is_fighting) {
        add_wall_banner(body);
    } else {
        body.add(UI::label(text::filled("В городе: %s бойцов · сила армии %s",
                                        text::fmt(static_cast<double>(rules::troops_total(game.troops))),
                                        text::fmt(rules::army_power(game.troops))),
                           24));
        add_soldiers(body);
    }
    body.add(
        UI::text_line("Пятиугольник контр: пехота бьёт кавалерию и летунов, кавалерия — лучников и магов, "
                      "лучники — пехоту и летунов, маги — пехоту и лучников, летуны — кавалерию и магов.",
                      UI::DIM, 20));
    // Whom a raid has wounded is told a moment after its last second, as on the HUD.
    body.renew_at(rules::wall_hold_end(game, body.shell.net.fights()));
    if (const double wounded = body.shell.guide.shown_wounded(); !is_fighting && wounded > 0)
        body.add(
            UI::label(game.bw(text::filled("Раненых в госпитале: %d", math::to_int<std::int64_t>(wounded))),
                      22, UI::RED));
    add_training(body);
    if (game.marches.empty()) return;
    body.add(UI::title("Отряды на карте", 26));
    for (const March& march : game.marches) body.add(march_row(body, march));
}
