/*
 * Stages battles between made-up armies and fills in all that is set here for drawing them. The
 * constructor draws both forces from the plan's seed, lets BattleSim::fight() decide the battle,
 * and then sets up `view` from the result. If the target is a player, the frames are told from the
 * defender's side and view.outer is b, while `ga` and `heroes_a` still take the attackers.
 * staged_arena() does the same work for an arena replay.
 */
#include "effects/staged_battle.h"

#include "base/random.h"
#include "content/data.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "kit/sprites.h"
#include "nav/fight_spot.h"

namespace {

// Rage starts unevenly within a force: 300, 450 and 600 for squads 0, 1 and 2.
BattleHero hero_of(const Hero& hero, int squad) {
    return {.id = hero.id,
            .name = hero.name,
            .level = 12,
            .squad = squad,
            .rage = 300.0 + 150 * squad,
            .skill = {hero.active_skill.name, hero.active_skill.effect}};
}

// The pointers lead into data(), so they hold only while its heroes stay in place.
std::vector<const Hero*> heroes_of(Race race) {
    std::vector<const Hero*> all;
    for (const Hero& hero : data().heroes)
        if (hero.race == race) all.push_back(&hero);
    return all;
}

Army army(Random& random, double soldiers) {
    Army army;
    const int kinds = random.whole(2, 3);
    for (int i = 0; i < kinds; ++i) {
        const int type = random.whole(0, static_cast<int>(TROOP_TYPES.size()) - 1);
        // The same type can be drawn twice, so shares are added up. Each is rounded down: 1000
        // soldiers in three kinds make 333 each, and one is lost.
        army[Troop{TROOP_TYPES[static_cast<std::size_t>(type)], 1}] += std::floor(soldiers / kinds);
    }
    return army;
}

// All squads draw from one `random`, so the order of calls decides who gets which troops. One
// squad more also changes what is drawn afterwards, such as the foes.
BattleForce squads(const StagedBattle::Plan& plan, Random& random) {
    BattleForce force;
    const std::vector<const Hero*> heroes = heroes_of(plan.race);
    for (int squad = 0; squad < plan.squads; ++squad) {
        for (BattleGroup& group : npc_groups(army(random, plan.soldiers))) {
            group.squad = squad;
            force.groups.push_back(std::move(group));
        }
        // With more squads than heroes the list starts over. The race needs at least one hero, or
        // the remainder would be taken by zero.
        force.heroes.push_back(hero_of(*heroes[static_cast<std::size_t>(squad) % heroes.size()], squad));
    }
    return force;
}

// A name without a space stays whole, as npos is cut to the length that is there. The result is a
// view into `name`.
std::string_view word(std::string_view name) { return name.substr(0, name.find(' ')); }

}  // namespace

StagedBattle::StagedBattle(const Plan& plan) {
    Random random(plan.seed);
    const double ring = plan.in_field ? 2.6 : fight_spot::fight_ring(plan.enemy);
    const std::vector<Vec2> dirs = fight_spot::fan_dirs(plan.dir.normalised(), plan.squads);
    BattleOptions options{.max_t = 60, .seed = plan.seed};
    for (int squad = 0; squad < plan.squads; ++squad) {
        const Vec2 dir = dirs[static_cast<std::size_t>(squad)];
        // The slot and the unit share one direction, so a squad is drawn on the side from which it
        // fights.
        slots_.push_back({squad, {}, dir});
        options.units.push_back({.id = "unit", .side = SideKey::a, .pos = dir * ring, .squads = {squad}});
    }
    options.units.push_back({.id = "unit", .side = SideKey::b});

    BattleForce outside = squads(plan, random), inside;
    const bool is_wall = plan.enemy == ObjectKind::player;
    const Race enemy = is_wall ? Race::humans : Race::orcs;
    view.enemy = {.kind = plan.enemy, .name = "Стоянка гоблинов", .level = 7, .race = enemy};
    if (plan.enemy == ObjectKind::boss) {
        const Behemoth& troll = *data().behemoth("troll");
        // A boss brings his own force and options, so no troops or hero are drawn for the inner
        // side.
        auto [force, boss] = BattleSim::boss_setup(troll, troll.hp, data().game);
        inside = std::move(force);
        options.boss = std::move(boss);
        view.enemy.sub = "troll";
        view.enemy.name = troll.name;
    } else {
        inside.groups = npc_groups(army(random, plan.foes));
        inside.heroes.push_back(hero_of(*heroes_of(enemy).front(), 0));
    }
    // The forces and options are given away here; what follows reads them from `result_`.
    result_ = BattleSim::fight(std::move(outside), std::move(inside), std::move(options));
    // Who defends his city reads the battle from the other side.
    replay_ = replay_of(result_, is_wall ? SideKey::b : SideKey::a);
    // Must match the side for which the replay was made, or the counts of both sides would be
    // exchanged.
    view.outer = is_wall ? SideKey::b : SideKey::a;
    view.frames = is_wall ? replay_.frames : result_.frames;
    view.events = replay_.events;
    view.take_groups(view.ga, result_.att);
    view.take_groups(view.gb, result_.def);
    for (const bool first : {true, false}) {
        std::vector<BattleView::Leader>& leaders = first ? view.heroes_a : view.heroes_b;
        if (result_.stats) view.take_heroes(leaders, (*result_.stats)[first ? 0 : 1].heroes);
    }
    view.take_units(result_.units);
    view.slots = slots_;
    view.ring = ring;
    // An army has no picture, but takes as much room as a camp.
    view.size = traits_of(plan.enemy == ObjectKind::march ? ObjectKind::camp : plan.enemy).size;
    if (is_wall) {
        constexpr double SIDE = 260;
        view.wall_tex = UI::building_tex(enemy, "town_hall");
        // The picture reaches from -130 to 130 across and from -140.4 to 119.6 down, so the city's
        // middle lies 10.4 below the picture's own.
        view.wall_rect = Rect::sized(-0.5 * SIDE, -0.54 * SIDE, SIDE, SIDE);
    }
    view.mine_outer = !is_wall;
    // For a defender `mine_outer` is false, so an attack that fails, false as well, counts as a
    // win.
    view.win = result_.att_win == view.mine_outer;
    view.why = result_.why;
    view.race_outer = view.race_a = plan.race;
    view.race_center = view.race_b = enemy;
    // Without a leader inside, as against a boss, the name of the enemy itself is shown.
    if (!view.heroes_b.empty()) {
        const BattleView::Leader& leader = view.heroes_b.front();
        view.name_b = word(leader.name);
        if (plan.in_field) view.name_a = "[ЛИС] Правитель · Герой";
        view.lv_b = leader.level;
        view.face_b = UI::face_tex(leader.id.text());
    } else {
        view.name_b = view.enemy.name;
        view.face_b = UI::face_tex("troll");
    }
}

ArenaReplay staged_arena(int squads_a, int squads_b, std::uint32_t seed) {
    Random random(seed);
    // Side a must be drawn before b, or the same seed would give other armies. Its race is the
    // plan's default, humans, which `race_a` repeats below.
    BattleForce a = squads({.squads = squads_a, .soldiers = 1200}, random);
    BattleForce b = squads({.squads = squads_b, .race = Race::orcs, .soldiers = 1200}, random);
    const BattleResult result =
        BattleSim::fight(std::move(a), std::move(b), {.max_t = 60, .seed = seed, .even_skills = true});
    ArenaReplay arena = arena::replay_of(result);
    // Leaders are read from the stats, which the result must therefore carry.
    for (const HeroStats& hero : (*result.stats)[0].heroes)
        arena.heroes_a.push_back({hero.id, hero.name, hero.level, hero.squad});
    for (const HeroStats& hero : (*result.stats)[1].heroes)
        arena.heroes_b.push_back({hero.id, hero.name, hero.level, hero.squad});
    arena.race_a = Race::humans;
    arena.race_b = Race::orcs;
    arena.name_a = "Правитель";
    arena.name_b = "Экспедиция · этап 12";
    return arena;
}
