/*
 * Moves the camera over the map in fixed patterns and tells the memory in use before, between and
 * after. fly_for_memory() visits the four corners and comes home; fly_for_effects() zooms out and
 * in twice in peace and once over a fight that it starts itself. Both first wait until there is a
 * game with a kingdom, and rest between stages, so each figure belongs to one stage.
 */
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/march/actions.h"
#include "game/march/fights.h"
#include "game/march/marches.h"
#include "game/march/routes.h"
#include "kingdom/kingdom.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "staging/states/parts.h"

// The camera flies over the map, and memory is measured.

namespace {

using dev::Player;
using dev::tell;
using staging::BOW;
using staging::FOOT;
using staging::HORSE;

constexpr double RESTS = 15;  ///< seconds between two flights

Task<> game_begins(Player& player) {
    while (!player.game().has_game() || !player.game().kingdom) co_await frames::after(0.5);
}

// Goes at most 30 cells every quarter of a second: 50 cells are a step of 30 and one of 20. The
// place is kept here and not read back from the map, so the flight ends even if the map shows
// another centre.
Task<> fly_to(Player& player, Vec2 to) {
    constexpr double STEP = 30;
    MapView& map = player.screen.map_view();
    for (Vec2 at = map.seen_cells().center(); at.distance(to) >= 1; co_await frames::after(0.25)) {
        at = at + (to - at) * std::min(1.0, STEP / at.distance(to));
        map.center_on(at);
    }
}

/// From near to far and back, 3 frames for each step.
Task<> sweep(Player& player) {
    constexpr int STEPS = 120, HALF = STEPS / 2;
    constexpr double NEAR = 1.6, FAR = 0.12;
    MapView& map = player.screen.map_view();
    for (int i = 0; i < STEPS; ++i) {
        // Runs from 0 up to 1 and back: steps 0 and 119 give 0, steps 59 and 60 give 1. As the
        // exponent it changes the zoom by the same factor each step, from 1.6 to 0.12 and back.
        const double t = (i < HALF ? i : STEPS - 1 - i) / (HALF - 1.0);
        dev::set_zoom(map, NEAR * math::pow(FAR / NEAR, t));
        // A new zoom changes how far the camera may go, so it is brought back within bounds.
        map.set_camera(map.lens().clamped(map.camera()));
        for (int frame = 0; frame < 3; ++frame) co_await frames::next();
    }
}

std::string memory() {
    return text::filled("tex=%.1f static=%.1f", dev::memory_of_pictures(), dev::memory_in_use());
}

/// They meet where the band is now. Answers the army's id.
Id fight_band(GameState& game, Id band, Vec2 place) {
    // Enough of each kind for the army below, whatever the game had.
    for (const Troop troop : {HORSE, FOOT, BOW}) game.troops[troop] = std::max(game.troops[troop], 200'000.0);
    const ActionResult sent = action::send_march(game, band, Army{{HORSE, 800}, {FOOT, 500}, {BOW, 300}},
                                                 OrNone<HeroId>(staging::hero(game, 0)), MarchKind::attack);
    // An empty id tells the caller that no army left.
    if (!sent) return {};
    March& march = game.marches.back();
    const Id id = march.id;
    march.to = place;
    // The journey is replaced by a straight one of 4 cells that ends at this very moment, and the
    // fight is begun directly without waiting for a tick.
    march.path = {place - Vec2{4, 0}, place};
    march.start = game.now() - 10;
    march.arrive = game.now();
    rules::begin_fight(game, id, band, game.now(), AfterFight::home);
    return id;
}

}  // namespace

Task<> dev::fly_for_memory(Player& player, Said said) {
    auto beginning = game_begins(player);
    co_await std::move(beginning);
    GameState& game = player.game();
    const Vec2 home = game.home_pos();
    look(player, {.cell = home, .level = {}, .zoom = said.real("memz", 0.6)});
    tell("MEMFLY open %s", map_counters(player.screen.map_view()));
    if (said.all.has("memnav")) {
        const double start = clocks::steady();
        const Route route = rules::march_route(game, home, home + Vec2{40, 25}, {{FOOT, 100}});
        tell("MEMFLY nav route=%d за %d мс nav_maps=%d", route.points.size(),
             static_cast<int>((clocks::steady() - start) * 1000), 1);
    }
    co_await frames::after(said.real("memidle", 60));
    tell("MEMFLY idle static=%dM %s", math::to_int(memory_in_use()), map_counters(player.screen.map_view()));
    co_await frames::after(RESTS);
    constexpr double EDGE = 60;
    const double far = game.kingdom->size() - EDGE;
    // Round the corners, 60 cells from the edges, and home last, so the final figures are taken at
    // the same place as the idle ones.
    for (const Vec2 corner : {Vec2{EDGE, EDGE}, Vec2{far, EDGE}, Vec2{far, far}, Vec2{EDGE, far}, home}) {
        auto flying = fly_to(player, corner);
        co_await std::move(flying);
    }
    tell("MEMFLY done static=%dM max_chunks=%d %s", math::to_int(memory_in_use()), 0,
         map_counters(player.screen.map_view()));
}

Task<> dev::fly_for_effects(Player& player) {
    auto beginning = game_begins(player);
    co_await std::move(beginning);
    GameState& game = player.game();
    const MapObject* nearest = nullptr;
    // Bands wander, so they are compared by where they are now.
    const auto away = [&](const MapObject& band) {
        return band.position_at(game.sys_time()).distance(game.home_pos());
    };
    for (const MapObject* const band : game.kingdom->objects.of(ObjectKind::roam))
        if (!band->is_waiting() && (!nearest || away(*band) < away(*nearest))) nearest = band;
    if (!nearest) {
        tell("FXFLY нет бродячих");
        co_return;
    }
    // Id and place are copied because the pointer may not stay good through the waits that follow.
    const Id band = nearest->id;
    const Vec2 place = nearest->position_at(game.sys_time());
    rules::reveal(game, place, 12);
    look(player, {.cell = place, .level = 0});
    co_await frames::after(RESTS);
    tell("FXFLY start %s", memory());
    // Two flights without a fight give the figures with which the one over the fight can be
    // compared.
    for (const int flight : {1, 2}) {
        auto flying = sweep(player);
        co_await std::move(flying);
        tell("FXFLY nofight%d %s", flight, memory());
        co_await frames::after(RESTS);
    }
    const Id army = fight_band(game, band, place);
    if (army.empty()) {
        tell("FXFLY отряд не отправлен");
        co_return;
    }
    player.screen.map_view().center_on(place);
    // Ten frames pass before measuring, so that the fight has been on the screen.
    for (int i = 0; i < 10; ++i) co_await frames::next();
    tell("FXFLY fight %s", memory());
    const double start = frames::now();
    auto flying = sweep(player);
    co_await std::move(flying);
    // Looked up again after the flight: the army may be gone or done fighting, and then the line
    // says that the fight didn't last throughout.
    const March* const march = rules::march_by_id(game, army);
    tell("FXFLY fightfly %s за %d мс, бой шёл: %s", memory(), math::to_int((frames::now() - start) * 1000),
         yes(march && march->phase == MarchPhase::fight));
    co_await frames::after(RESTS);
    tell("FXFLY done");
}
