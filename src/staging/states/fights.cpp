/*
 * Stages the moments before, during and after a fight. For a camp, `before_camp` clears the
 * marches and wakes it, then the state sets the troops and either brings an army to it at once or
 * places several around it. The spring of mana is fought over to the end, and in the raids the
 * player is the one attacked. Heroes, troops and ids are set up before any order, as sending
 * depends on them.
 */
#include <stdexcept>

#include "game/city/sight.h"
#include "game/defence/raids.h"
#include "game/march/actions.h"
#include "staging/states/parts.h"

// Armies before a camp, and in their fights.

using namespace staging;

namespace {

/// The city of a ruler who can fight it, and the camp.
const MapObject& before_camp(GameState& game, double seen) {
    const MapObject& camp = camp_of_level(game, 3);
    // `stand_around` counts on an empty list: it numbers its heroes by the marches there are and
    // later sends each of them to the camp.
    game.marches.clear();
    wake(game, camp);
    rules::reveal(game, camp.at(), seen);
    game.buildings["town_hall"] = 9;
    return camp;
}

void fight(Staged& staged) {
    GameState& game = staged.game;
    const MapObject& camp = before_camp(game, 6);
    // Replaces the stock and doesn't add to it. Of these 13500 soldiers 2800 are sent.
    game.troops = {{FOOT, 5000}, {BOW, 4000}, {STAFF, 2500}, {HORSE, 2000}};
    const Id id = send(game, camp.id, MarchKind::attack,
                       {{FOOT, 1000}, {BOW, 800}, {STAFF, 500}, {HORSE, 500}}, hero(game, 0));
    arrive(game, id);
    tick(game);
    staged.sight = Sight{.cell = camp.at() - Vec2{0.5, 1.5}, .zoom = 0.85, .selected = {id}};
}

/// Armies stand at some sides of a camp. With `go=1` they attack it, one after another.
void stand_around(Staged& staged, std::initializer_list<Vec2> sides) {
    GameState& game = staged.game;
    const MapObject& camp = before_camp(game, 9);
    // Enough for three sides: they take 2700 of the 6000 foot and 900 of the 2000 wing.
    game.troops = {{FOOT, 6000}, {BOW, 5000}, {STAFF, 3000}, {HORSE, 3000}, {WING, 2000}};
    for (const Vec2 side : sides) {
        const Vec2 place = camp.at() + side;
        // The size of the list is read before the new march joins it, so the armies get heroes 0,
        // 1, 2 in the order of `sides`.
        stand(game,
              send(game, {}, MarchKind::move,
                   {{FOOT, 900}, {BOW, 700}, {STAFF, 400}, {HORSE, 400}, {WING, 300}},
                   hero(game, game.marches.size()), place),
              place);
    }
    // Only the exact text "1" starts the attack; a bare `go` leaves the armies standing.
    const bool attacks = staged.words.text("go") == "1";
    for (std::size_t i = 0; attacks && i < game.marches.size(); ++i) {
        const Id id = game.marches[i].id;
        if (const ActionResult sent = action::redirect(game, id, camp.id, MarchKind::attack); !sent)
            throw std::runtime_error("an army does not attack: " + sent.text);
        march(game, id).start = game.now();
        // The armies come 3 seconds apart: three of them arrive 4, 7 and 10 seconds from now.
        march(game, id).arrive = game.now() + 4 + 3 * static_cast<std::int64_t>(i);
    }
    // `front` needs a march, so `sides` must name at least one place.
    staged.sight =
        Sight{.cell = camp.at() - Vec2{0, 0.5}, .zoom = 0.8, .selected = {game.marches.front().id}};
}

// Offsets from the camp in cells. The top has a negative y, as y grows downwards.
constexpr Vec2 RIGHT{6, 0.3}, LEFT{-4.2, -0.3}, TOP{0.3, -6};

void defeat_mana(Staged& staged) {
    GameState& game = staged.game;
    const MapObject& spring = find(game, ObjectKind::mana, "spring of mana");
    // `find` gives a const object, so the guard is set through `change`, and before the army
    // arrives to gather.
    game.kingdom->objects.change(spring.id, [](MapObject& guarded) { guarded.guard = true; });
    rules::reveal(game, spring.at(), 4);
    // The order below takes 40 foot. A larger stock stays as it is.
    game.troops[FOOT] = std::max(game.troops[FOOT], 40.0);
    const HeroId leader = game.race == Race::humans ? HeroId("edgar") : hero(game, 0);
    arrive(game, send(game, spring.id, MarchKind::gather, {{FOOT, 40}}, leader));
    tick(game);
    // Comes after the tick, which lets the arrival begin the fight that is ended here.
    settle_fights(game);
}

void raid(Staged& staged) {
    constexpr int COMES_IN_S = 6;
    GameState& game = staged.game;
    rules::launch_ai_attack(game, "raider", game.now(), "Набег");
    // The launch may add nothing, and `back` on an empty list would be undefined.
    if (game.incoming.empty()) throw std::runtime_error("nobody raids here");
    game.incoming.back().arrive = game.now() + COMES_IN_S;
}

// The lambdas capture nothing, which lets them turn into the function pointers of `State`.
// `raid_empty` clears the troops before the raid is launched, so it finds none at home.
constexpr State FIGHT_STATES[] = {
    {"fight", &fight},
    {"side_right", [](Staged& staged) { stand_around(staged, {RIGHT}); }},
    {"side_left", [](Staged& staged) { stand_around(staged, {LEFT}); }},
    {"side_top", [](Staged& staged) { stand_around(staged, {TOP}); }},
    {"surround",
     [](Staged& staged) {
         stand_around(staged, {RIGHT, LEFT, TOP});
     }},
    {"defeat_mana", &defeat_mana},
    {"raid_empty",
     [](Staged& staged) {
         staged.game.troops.clear();
         raid(staged);
     }},
    {"raid_full", &raid},
};

}  // namespace

std::span<const State> staging::fight_states() { return FIGHT_STATES; }
