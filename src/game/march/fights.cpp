/*
 * Starts, joins, advances and ends the fights of the player's marches. The march that opens a
 * fight is its host and owns the `Fight`; marches that join later keep the host's id in
 * `fight_host`. The battle is played lazily: `foresee_end` runs a copy to learn the final second,
 * `offer_fight` puts that second forward as an event, and `end_fight` plays the real state out
 * when it comes. Whatever changes a battle before then must first call `play_until` to catch up,
 * and then either foresee the end again or finish the fight.
 */
#include "game/march/fights.h"

#include "base/hash.h"
#include "battle/battle_sim.h"
#include "content/heroes.h"
#include "game/heroes/forces.h"
#include "game/march/fight_places.h"
#include "game/march/forecast.h"
#include "game/march/marches.h"
#include "game/march/orders.h"
#include "game/march/position.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "nav/fight_spot.h"

namespace {

constexpr int JOINED = 100;  ///< number of the first squad that comes to help

// Finds the first march that hosts a fight against this object which still goes on at `t`. Marches
// that merely joined are in another phase and don't count. Null when there is no such fight.
March* host_against(GameState& state, Id object, std::int64_t t) {
    const auto fights = [&](const March& march) {
        return march.phase == MarchPhase::fight && march.fight &&
               march.fight->target == MarchTarget(object) && march.fight->end > t;
    };
    const auto host = std::ranges::find_if(state.marches, fights);
    return host == state.marches.end() ? nullptr : &*host;
}

std::vector<Vec2> taken_dirs(const Fight& fight) {
    std::vector<Vec2> taken;
    for (const FightSlot& slot : fight.slots) taken.push_back(slot.dir);
    return taken;
}

void join_fight(GameState& state, March& host, March& march, std::int64_t t) {
    Fight& fight = *host.fight;
    // The battle must reach `t` before the newcomer enters, or he would take part in seconds that
    // passed before he came.
    rules::play_until(fight, t);
    // The host's squads are numbered from 0, so helpers count from 100: the first gets 100, the
    // next 101. The number is taken before the march is added to `joined`.
    const int squad = JOINED + static_cast<int>(fight.joined.size());
    Vec2 dir = rules::approach_dir(march, fight.pos);
    // A march that ends more than half a unit inside the ring doesn't stand on its own side of it,
    // so its direction is chosen with regard to the slots already taken.
    if (rules::march_end(march).distance(fight.pos) < fight.ring - 0.5)
        dir = fight_spot::free_dir(dir, taken_dirs(fight));
    fight.joined.push_back(march.id);
    fight.slots.push_back({squad, march.id, rules::slot_dir(dir)});

    BattleForce force;
    rules::add_squad(state, force, march.troops, march.hero, march.hero2, squad, march.id);
    const Hero* const hero = data().hero(march.hero);
    BattleSim::reinforce(fight.state, SideKey::a, std::move(force), hero ? hero->name : "Отряд",
                         BattleUnit{.id = march.id,
                                    .pos = rules::on_fight_ring({}, fight.slots.back().dir, fight.ring),
                                    .squads = {squad}});
    // The reinforcement changes the course of the battle, so the end worked out earlier no longer
    // holds.
    rules::foresee_end(fight);
    march.phase = MarchPhase::fight_join;
    march.fight_host = host.id;
    state.touch();
    // While orders are on their way only the kingdom knows whom it joins, and says so.
    if (state.ordered_at == 0) state.toast("Подмога вступила в бой");
}

/// Where a march comes from, and where the centre of its fight lies.
std::pair<Vec2, Vec2> meeting(const GameState& state, const March& march, double ring, std::int64_t t,
                              AfterFight after) {
    constexpr std::int64_t BEFORE = 3;
    if (after != AfterFight::encounter) {
        const Vec2 dir = rules::approach_dir(march, march.to);
        return {rules::spread_dir(state, dir, march.to, ring, march.id, t), march.to};
    }
    // A band that was met on the way: the march stays where it is, with the band before it.
    const Vec2 here = rules::march_pos(state, march, static_cast<double>(t));
    // Looks back three seconds to see where the march came from. If it has not moved in that time
    // there is no direction, and it is taken to come from the left.
    Vec2 dir = (rules::march_pos(state, march, static_cast<double>(t - BEFORE)) - here).normalised();
    if (dir == Vec2{}) dir = {-1, 0};
    // The centre is set so that `on_fight_ring` with this direction gives back exactly `here`, and
    // the army doesn't jump when the fight starts.
    return {dir, here - rules::on_fight_ring({}, dir, ring)};
}

// One slot for each squad, and at least one for a march without a squad list. The first slot alone
// carries the march's id, so `fight_slot` finds that one for the host.
std::vector<FightSlot> slots_for(const March& march, Vec2 dir) {
    const int count = std::max(1, static_cast<int>(march.squads.size()));
    std::vector<FightSlot> slots;
    for (const Vec2 each : fight_spot::fan_dirs(dir, count))
        slots.push_back(
            {static_cast<int>(slots.size()), slots.empty() ? march.id : Id(), rules::slot_dir(each)});
    return slots;
}

std::vector<Vec2> cities_near(const GameState& state, Vec2 place) {
    constexpr double FAR = 20;
    // The player's own city is listed whatever its distance; other cities count within 20.
    std::vector<Vec2> cities{state.home_pos()};
    for (const MapObject* const object : state.kingdom->objects.near(place, FAR))
        if (object->kind == ObjectKind::player) cities.push_back(object->at());
    return cities;
}

// Handles the event offered by `offer_fight`; `place` is the index of the host in `state.marches`.
// The steps not yet played are made up here, since `finish_fight` needs a battle that is over.
void end_fight(GameState& state, std::size_t place, std::int64_t t) {
    March& march = state.marches[place];
    while (!march.fight->state.over) BattleSim::step(march.fight->state);
    rules::finish_fight(state, march.id, t);
}

}  // namespace

void rules::begin_fight(GameState& state, Id id, Id object_id, std::int64_t t, AfterFight after) {
    March* const march = march_by_id(state, id);
    const MapObject* const object = state.kingdom->objects.find(object_id);
    if (!march || !object) return;
    // A march with a squad list doesn't join: it opens a fight of its own even if another march
    // already fights the object.
    if (march->squads.empty())
        if (March* const host = host_against(state, object_id, t)) return join_fight(state, *host, *march, t);

    const double ring = fight_spot::fight_ring(object->kind);
    const auto [dir, centre] = meeting(state, *march, ring, t, after);
    Fight fight{.start = t,
                .target = object_id,
                .after = after,
                .enemy = enemy_info(state, *object),
                .pos = centre,
                .slots = slots_for(*march, dir),
                .ring = ring,
                .compact = fight_spot::fight_compact(centre, object->kind, cities_near(state, centre)),
                .hp0 = object->hp_left.value_or(0)};
    // A march met by a band on its way out keeps its order here, so that it can be taken up again
    // after the fight.
    if (after == AfterFight::encounter && march->phase == MarchPhase::out)
        fight.resume = InterruptedOrder{march->target, march->kind, march->to};

    const std::vector<Squad> squads = squads_of(*march);
    // The seed comes from the march's id and arrival time, so the same march gets the same battle
    // each time it is worked out.
    FightSetup setup = fight_setup(state, squads, *object, id, hash_of(id.text(), march->arrive));
    std::vector<int> all;
    for (std::size_t i = 0; i < squads.size(); ++i) all.push_back(static_cast<int>(i));
    // Positions in the battle are relative to the fight's centre. All squads of the march form one
    // unit, which stands at the first slot.
    setup.options.units = {
        {.id = id, .pos = on_fight_ring({}, fight.slots.front().dir, ring), .squads = std::move(all)},
        {.id = object_id, .side = SideKey::b, .name = obj_name(*object)}};
    fight.state = BattleSim::start(std::move(setup.att), std::move(setup.def), std::move(setup.options));
    foresee_end(fight);
    march->phase = MarchPhase::fight;
    march->fight = std::move(fight);
    state.touch();
    state.sound("battle");
}

// Returns false also when there is no such march or object, or when the march joined a running
// fight instead of opening its own; that fight then goes on as usual.
bool rules::battle_now(GameState& state, Id id, Id object, std::int64_t t) {
    begin_fight(state, id, object, t, AfterFight::home);
    March* const march = march_by_id(state, id);
    if (!march || march->phase != MarchPhase::fight || !march->fight) return false;
    BattleState& battle = march->fight->state;
    while (!battle.over) BattleSim::step(battle);
    // Read before `finish_fight`, because `battle` refers into the march's fight, which ends
    // there.
    const bool win = battle.winner == SideKey::a;
    finish_fight(state, id, t + battle.t);
    return win;
}

bool rules::is_fighting(const GameState& state, Id object) {
    return std::ranges::any_of(state.marches, [=](const March& march) {
        return march.phase == MarchPhase::fight && march.fight && march.fight->target == MarchTarget(object);
    });
}

// A march that has joined is looked up through its host, so null also comes back when the host is
// gone or no longer fights.
const Fight* rules::fight_of(const GameState& state, const March& march) {
    const March* const host =
        march.phase == MarchPhase::fight_join ? march_by_id(state, march.fight_host) : &march;
    return host && host->phase == MarchPhase::fight && host->fight ? &*host->fight : nullptr;
}

bool rules::retreat_from_fight(GameState& state, Id id) {
    March* const march = march_by_id(state, id);
    if (!march) return false;
    // Battles in the field are not settled here: the order goes to the world, and while predicting
    // the march is just taken out of the battle.
    if (!march->field_join.empty() || (march->fight && march->fight->field_battle)) {
        if (state.mode != GameState::Mode::predicting) return state.world->field_retreat(state, id);
        // He has left it, and only the kingdom knows with whom.
        march->phase = MarchPhase::srv;
        march->fight.reset();
        march->field_join = {};
        state.touch();
        return true;
    }
    // A march that has joined retreats on behalf of the host, which ends the fight for everybody
    // in it.
    const Id host_id = march->phase == MarchPhase::fight_join ? march->fight_host : id;
    March* const host = march_by_id(state, host_id);
    if (!host || host->phase != MarchPhase::fight || !host->fight) return false;
    Fight& fight = *host->fight;
    play_until(fight, state.now());
    // If the battle was already decided by now, its outcome stands and the retreat changes
    // nothing.
    if (!fight.state.over) BattleSim::retreat(fight.state, SideKey::a);
    finish_fight(state, host_id, fight.start + fight.state.t);
    state.commit();
    return true;
}

void rules::offer_fight(const GameState& state, std::size_t place, NextEvent& next) {
    next.offer(state.marches[place].fight->end, end_fight, place);
}

// Steps until the battle's own clock reaches `t`: with a start at 1000 and `t` 1005, it stops at
// battle second 5, or sooner if the battle ends.
void rules::play_until(Fight& fight, std::int64_t t) {
    const auto goes_on = [&] { return !fight.state.over && fight.start + fight.state.t < t; };
    const bool is_mirrored = fight.field_battle && fight.field_battle->side == SideKey::b;
    // Leaves early so that a state with nothing to play isn't mirrored twice for nothing.
    if (!goes_on()) return;
    if (is_mirrored) mirror(fight.state);
    while (goes_on()) BattleSim::step(fight.state);
    if (is_mirrored) mirror(fight.state);
}

// Plays a copy in quick mode, so the real state stays at its present second. A battle that starts
// at 1000 and lasts 42 seconds gets its end at 1042.
void rules::foresee_end(Fight& fight) {
    BattleState rest = fight.state;
    rest.quick = true;
    while (!rest.over) BattleSim::step(rest);
    fight.end = fight.start + rest.t;
}
