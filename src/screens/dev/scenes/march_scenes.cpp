/*
 * Stages armies on the map so that their marches, fights and raids can be looked at. with_armies
 * makes a strong city first; after that a scene sends real orders through the game's actions, lets
 * time pass with the player's wait, and a Film takes pictures around a chosen place. The last two
 * scenes instead write the marches and fights of other players by hand and show them on a second
 * map. Since orders, waits and pictures share one running game clock, their order decides what is
 * seen.
 */
#include "battle/battle_sim.h"
#include "content/heroes.h"
#include "game/defence/raids.h"
#include "game/march/actions.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "game/march/sending.h"
#include "game/march/squads.h"
#include "screens/dev/map_stage.h"
#include "screens/dev/scenes.h"
#include "staging/land.h"

namespace {

using dev::Film;
using dev::Stage;

constexpr Troop FOOT{TroopType::infantry, 1}, HORSE{TroopType::cavalry, 1};

/// The nearest one of a kind around the city, or of one level.
const MapObject& nearest(const GameState& game, ObjectKind kind, int level = 0) {
    // Level 0 lets through any level, while a call with 1 keeps just objects of level 1; waiting
    // objects are passed over in both cases. The result is dereferenced at once, so the kind asked
    // for must exist in this game.
    return *staging::nearest(game, kind, [level](const MapObject& object) {
        return (level == 0 || object.level == level) && !object.is_waiting();
    });
}

/// Somebody with several heroes and thousands of soldiers, who looks out at his land.
MapView& with_armies(Stage& stage, Race race = Race::humans) {
    MapView& map = dev::at_home(stage, race, true);
    GameState& game = stage.player().game();
    // The state is written directly instead of being earned, so a scene can order thousands of
    // soldiers out at once.
    game.buildings["town_hall"] = 15;
    game.troops = {{FOOT, 20'000}, {HORSE, 20'000}};
    // send() picks its leader by place in this same list of the race, so each hero in it has to be
    // the player's own.
    for (const Hero* const hero : data().race_heroes(race)) game.heroes[hero->id].level = 12;
    // Comes after the direct writes above, which went through no action.
    game.touch();
    return map;
}

// Gives one order for an army of foot under the hero at place `hero` in the list of the race. at()
// throws for a place beyond the list, and on_the_way uses 0, 1 and 2 to give its marches different
// leaders. An order to a bare spot has an empty target and the spot in `to`.
Id send(GameState& game, std::size_t hero, const MarchTarget& target, MarchKind kind, double soldiers,
        OrderPoint to = {}) {
    const HeroId leader = data().race_heroes(game.race).at(hero)->id;
    const ActionResult sent =
        action::send_march(game, target, Army{{FOOT, soldiers}}, OrNone<HeroId>(leader), kind, to);
    // A refused order stops the scene with the game's own reason; otherwise it would go on with a
    // march that doesn't exist.
    if (!sent) throw std::logic_error(sent.text);
    // Relies on the new march being the last of the list, so it must be read before anything else
    // is sent.
    return game.marches.back().id;
}

/// Some armies on their ways, and one of them chosen.
template <int PERCENT>
void on_the_way(Stage& stage) {
    MapView& map = with_armies(stage);
    GameState& game = stage.player().game();
    // Three sorts of order: to gather at a node, to attack a camp, and to walk to a bare spot 14
    // and 6 cells from the city. The first id is kept because that march is selected later.
    const Id first = send(game, 0, nearest(game, ObjectKind::node).id, MarchKind::gather, 900);
    send(game, 1, nearest(game, ObjectKind::camp).id, MarchKind::attack, 2400);
    send(game, 2, {}, MarchKind::move, 300, game.home_pos() + Vec2{14, 6});
    // Gives the armies time to leave the city before one is chosen.
    stage.player().wait(12);
    map.select({first});
    // The zoom is a whole number of hundredths in the template, 45 giving 0.45, so that
    // &on_the_way<45> is a plain function of a Stage and fits the table of scenes.
    dev::zoom_to(stage, map, PERCENT / 100.0);
}

// Lets time pass until the march leaves this phase or is gone. The march is looked up anew after
// each wait, as a pointer from before may no longer hold. It returns at once if the march is in
// another phase already, and has no limit, so the phase must be one that time ends.
void wait_while(Stage& stage, Id march, MarchPhase phase) {
    const GameState& game = stage.player().game();
    for (const March* one = rules::march_by_id(game, march); one && one->phase == phase;
         one = rules::march_by_id(game, march))
        stage.player().wait(1, 0.25);
}

/// A finger draws an order, and has not let go yet.
void draw_order(Stage& stage, Vec2 from, Vec2 to) {
    // Both points are on the canvas, so callers turn places of the land into canvas points first.
    dev::Player& player = stage.player();
    player.touch(InputEvent::Kind::PRESS, from);
    // The finger goes in steps, as a real drag does: from x = 0 to x = 100 it passes 30 and 60
    // before it stops at 100. No release follows, which keeps the order unfinished in the picture.
    for (const double share : {0.3, 0.6, 1.0}) player.touch(InputEvent::Kind::MOVE, from.lerp(to, share));
    player.wait(0.3);
}

void attack_order(Stage& stage) {
    MapView& map = with_armies(stage);
    GameState& game = stage.player().game();
    const Id id = send(game, 0, {}, MarchKind::move, 60, game.home_pos() + Vec2{8, 4});
    // The walk has to be over first, so that the finger starts from an army that stays in its
    // place.
    wait_while(stage, id, MarchPhase::out);
    // The start is taken from where the map shows the army, moved by 15 along y; the end is the
    // nearest camp of level 1.
    draw_order(stage, *map.march_vis(id) - Vec2{0, 15},
               map.to_canvas(nearest(game, ObjectKind::camp, 1).at()));
}

void new_order(Stage& stage) {
    MapView& map = with_armies(stage);
    // Must precede to_canvas, since the city's point on the canvas depends on the zoom. The other
    // end, {1250, 700}, is a canvas point already.
    dev::zoom_to(stage, map, 1);
    draw_order(stage, map.to_canvas(stage.player().game().home_pos()), {1250, 700});
}

template <int PERCENT>
void leaves(Stage& stage) {
    MapView& map = with_armies(stage);
    GameState& game = stage.player().game();
    dev::zoom_to(stage, map, PERCENT / 100.0);
    send(game, 0, {}, MarchKind::move, 900, game.home_pos() + Vec2{3, 12});
    // Eight pictures for a film of 4 by 2. The first three steps are short to catch the army just
    // as it comes out of the city.
    Film(stage, 4, 2).take({0.1, 0.2, 0.3, 1, 2, 3, 4, 5}, game.home_pos() + Vec2{0, 1});
}

/// From the last steps before the first blow until the army goes home.
void fight(Stage& stage, Id id, Vec2 around) {
    // The march must be in the list still, as it is dereferenced to learn its arrival. Steps of
    // half a second stop the wait 1 to 1.5 seconds before that: for an arrival at 100, somewhere
    // from 98.5 to 99.
    const GameState& game = stage.player().game();
    const std::int64_t arrive = rules::march_by_id(game, id)->arrive;
    while (game.sys_time() < static_cast<double>(arrive) - 1.5) stage.player().wait(0.5, 0.25);
    // Nine places, filled by four pictures of the arrival and the blows and by five of what
    // follows the fight.
    Film film(stage, 3, 3);
    film.take({1, 0.7, 0.4, 2}, around);
    // Skips the rest of the fight, however long it lasts. If it has ended during the first
    // pictures, this doesn't wait.
    wait_while(stage, id, MarchPhase::fight);
    film.take({0.2, 2, 0.25, 0.25, 0.25}, around);
}

template <ObjectKind KIND, int PERCENT>
void storms(Stage& stage) {
    MapView& map = with_armies(stage);
    GameState& game = stage.player().game();
    const MapObject& enemy = nearest(game, KIND);
    const Id id = send(game, 0, enemy.id, MarchKind::attack, 600);
    dev::zoom_to(stage, map, PERCENT / 100.0);
    // A copy of the place, because fight() still needs it after the battle, when the enemy itself
    // may be gone from the map.
    const Vec2 place = enemy.at();
    map.center_on(place);
    fight(stage, id, place);
}

/// Five squads against a troll.
template <int PERCENT>
void troll(Stage& stage) {
    MapView& map = with_armies(stage, Race::dwarves);
    GameState& game = stage.player().game();
    // The boss that allows the largest rally, so that many squads are seen together.
    // std::ranges::max needs at least one boss in the kingdom.
    const MapObject& boss = *std::ranges::max(game.kingdom->objects.of(ObjectKind::boss), {},
                                              [](const MapObject* one) { return rules::rally_size(*one); });
    // One squad for each hero, until the rally is full or the heroes run out: room for five and
    // six heroes make five squads, four heroes make four. Five squads take 7500 of the 20,000
    // foot.
    std::vector<SquadOrder> squads;
    const auto& heroes = data().race_heroes(game.race);
    for (std::size_t i = 0;
         i < heroes.size() && squads.size() < static_cast<std::size_t>(rules::rally_size(boss)); ++i)
        squads.push_back({heroes[i]->id, Army{{FOOT, 1500}}});
    // Raises the level 12 given by with_armies, and does so before the rally is sent.
    for (auto& [id, hero] : game.heroes) hero.level = 30;
    const ActionResult sent = action::send_rally(game, boss.id, squads);
    if (!sent) throw std::logic_error(sent.text);
    dev::zoom_to(stage, map, PERCENT / 100.0);
    map.center_on(boss.at());
    fight(stage, game.marches.back().id, boss.at());
}

/// A computer's city strikes back.
template <int PERCENT, int SOLDIERS>
void raid(Stage& stage) {
    MapView& map = with_armies(stage);
    GameState& game = stage.player().game();
    // Replaces the whole army, the horse too, so SOLDIERS is all that is left at home. With 0 the
    // city stands without soldiers, as march_burning_near needs.
    game.troops = {{FOOT, SOLDIERS}};
    rules::launch_ai_attack(game, game.ai.begin()->first, game.now(), "месть");
    dev::zoom_to(stage, map, PERCENT / 100.0);
    // The raid launched above is the last of the incoming ones. Whole seconds are waited until
    // less than 4 remain, so an arrival at 100 is filmed from somewhere between 96 and 97.
    const std::int64_t arrive = game.incoming.back().arrive;
    while (game.sys_time() < static_cast<double>(arrive) - 4) stage.player().wait(1, 0.25);
    Film film(stage, 3, 2);
    film.take({0.5, 4.5, 3, 8, 25, 8}, game.home_pos());
}

/// What the kingdom would tell of others.
struct Others : MapHost {
    // The map gets views into these vectors, not copies. The scenes may therefore change the lists
    // between pictures, but the host has to outlive its map and is declared before it.
    std::vector<OtherMarch> marches;
    std::vector<FightView> seen_fights;
    std::span<const OtherMarch> others() const override { return marches; }
    std::span<const FightView> fights() const override { return seen_fights; }
};

// Soldiers alone: whatever else a force can have stays at its default.
BattleForce force(const Army& army) {
    BattleForce force;
    force.groups = npc_groups(army);
    return force;
}

// Does for a map made by hand what at_home does for the player's own. The callers turn the
// player's own map off before this, so that one map is active at a time.
void look_at(Stage& stage, MapView& map, Vec2 place, double zoom) {
    map.setup();
    map.set_active(true);
    map.center_on(place);
    dev::zoom_to(stage, map, zoom);
}

/// The player's army meets another one in the open, and both go on.
template <int PERCENT>
void in_field(Stage& stage) {
    MapView& own = with_armies(stage);
    GameState& game = stage.player().game();
    const Vec2 place = (game.home_pos() + Vec2{12, 5}).rounded();
    const Id id = send(game, 0, {}, MarchKind::move, 900, place);
    wait_while(stage, id, MarchPhase::out);

    Others others;
    // The other army is in its fight from the start and stands 2 cells from the place where the
    // player's army stopped. Its way back is written now too, though it is walked only after the
    // phase changes.
    others.marches.push_back({.uid = "u2",
                              .id = "m9",
                              .phase = MarchPhase::fight,
                              .race = Race::orcs,
                              .name = "Грумм",
                              .tag = "ЯСТ",
                              .count = 800,
                              .from = place + Vec2{12, 0},
                              .to = place + Vec2{2, 0},
                              .path = {place + Vec2{12, 0}, place + Vec2{2, 0}},
                              .back_path = {place + Vec2{2, 0}, place + Vec2{12, 3}}});
    own.set_active(false);
    MapView map(stage.player().app.canvas, game, others);
    look_at(stage, map, place, PERCENT / 100.0);
    Film film(stage, 3, 2, map);
    March& march = *rules::march_by_id(game, id);
    // The fight is put together by hand, with a fixed seed so that the battle is the same each
    // time. It lies where the enemy stands, and the player's army is 2 cells to the side of lower
    // x, hence the direction {-1, 0}. "u2" and "m9" are the same as in the other march above.
    Fight fight{
        .state = BattleSim::start(force({{FOOT, 900}}), force({{FOOT, 800}}), {.max_t = 60, .seed = 3}),
        .start = game.now(),
        .enemy = {.kind = ObjectKind::march, .name = "Грумм", .race = Race::orcs, .tag = "ЯСТ"},
        .pos = place + Vec2{2, 0},
        .slots = {{.march = id, .dir = {-1, 0}}},
        .ring = 2.6,
        .field_battle = FieldBattle{.id = "f1", .uid = "u2", .march = "m9"}};
    // As long as the battle's max_t, so the end stays well ahead while the pictures are taken.
    fight.end = game.now() + 60;
    march.fight = std::move(fight);
    march.phase = MarchPhase::fight;
    film.take({0.5, 5, 10}, place);
    // The end is written by hand on both sides: 900 become 500 and stay, 800 become 420 and walk
    // back for 30 seconds. Both have to change before the next picture, or one army would still be
    // fighting alone.
    march.fight = {};
    march.phase = MarchPhase::idle;
    march.troops = {{FOOT, 500}};
    others.marches.front().phase = MarchPhase::back;
    others.marches.front().count = 420;
    others.marches.front().back_start = game.now();
    others.marches.front().back_end = game.now() + 30;
    film.take({0.2, 1, 6}, place);
}

/// Others burn a flag and take a holy site. The kingdom decides both at once, and tells of the fights later.
template <int PERCENT>
void sieges(Stage& stage) {
    MapView& own = with_armies(stage);
    GameState& game = stage.player().game();
    MapObjects& objects = game.kingdom->objects;
    const Vec2 place = (game.home_pos() + Vec2{12, 5}).rounded(), camp = place + Vec2{2, 14};
    Others others;
    // Puts a target on the land and an army that is nearly there: it left 30 seconds ago and
    // arrives in 2, so 30 of its 32 seconds are behind it. The object and its march share the id,
    // which later ties the fight to both.
    const auto attack = [&](const char* id, ObjectKind kind, Vec2 at) {
        MapObject target{.id = id, .kind = kind, .name = "Роща", .alliance = "a2", .tag = "ЛИС"};
        target.put_at(at);
        objects.put(std::move(target));
        others.marches.push_back({.uid = "u2",
                                  .id = id,
                                  .race = Race::orcs,
                                  .name = "Грумм",
                                  .count = 800,
                                  .target = Id(id),
                                  .from = camp,
                                  .to = at,
                                  .path = {camp, at},
                                  .start = game.now() - 30,
                                  .arrive = game.now() + 2});
    };
    attack("flag", ObjectKind::flag, place - Vec2{4, 0});
    attack("site", ObjectKind::holy, place + Vec2{4, 0});
    own.set_active(false);
    MapView map(stage.player().app.canvas, game, others);
    look_at(stage, map, place, PERCENT / 100.0);
    Film film(stage, 3, 2, map);
    film.take({1}, place);
    // With the second of the picture before, 2.5 seconds have passed, so both armies have arrived
    // when the objects change.
    stage.player().wait(1.5);
    // The outcome comes before any fight is known: the flag is gone and the site belongs to "a3".
    objects.remove("flag");
    objects.change("site", [](MapObject& site) {
        site.alliance = "a3";
        site.tag = "ЯСТ";
    });
    // One battle with a fixed seed serves for both fights.
    const Replay replay = replay_of(
        BattleSim::fight(force({{FOOT, 800}}), force({{FOOT, 500}}), {.max_t = 60, .seed = 3}), SideKey::a);
    // The armies are already on their way home, 40 seconds to the camp, when the fights are told
    // of.
    for (OtherMarch& army : others.marches) {
        army.phase = MarchPhase::back;
        army.back_path = {army.to, camp};
        army.back_start = game.now();
        army.back_end = game.now() + 40;
    }
    film.take({0.5}, place);
    for (const OtherMarch& army : others.marches) {
        FightView fight{replay};
        fight.uid = army.uid;
        fight.name = army.name;
        fight.race = army.race;
        fight.enemy = {.kind = ObjectKind::flag, .name = "Лисы", .race = Race::elves};
        fight.pos = army.to;
        fight.slots = {{.march = army.id, .dir = {0, 1}}};
        // Counted from the moment the fight is told of, not from the arrival, so that it plays
        // from its beginning.
        fight.start = game.sys_time();
        fight.marches = {army.id};
        fight.target = army.target;
        others.seen_fights.push_back(std::move(fight));
    }
    film.take({3, 4, 4}, place);
    // The kingdom stops telling of the fights, and the last picture shows the land without them.
    others.seen_fights.clear();
    film.take({0.5}, place);
}

}  // namespace

dev::Scenes dev::march_scenes() {
    using enum ObjectKind;
    // The size in a name is the zoom: near is 100, land 60, wide 45 and far 0. march_burning_near
    // is the same raid as march_raid_near, with no soldiers at home.
    return {
        {"march_order_attack", &attack_order},   {"march_order_new", &new_order},
        {"march_leaves_near", &leaves<100>},     {"march_leaves_land", &leaves<60>},
        {"march_leaves_wide", &leaves<45>},      {"march_camp_near", &storms<camp, 100>},
        {"march_camp_land", &storms<camp, 60>},  {"march_camp_wide", &storms<camp, 45>},
        {"march_band_near", &storms<roam, 100>}, {"march_troll_near", &troll<100>},
        {"march_troll_land", &troll<60>},        {"march_raid_near", &raid<100, 300>},
        {"march_raid_land", &raid<60, 300>},     {"march_burning_near", &raid<100, 0>},
        {"march_field_near", &in_field<100>},    {"march_field_land", &in_field<60>},
        {"march_ways_near", &on_the_way<100>},   {"march_ways_land", &on_the_way<60>},
        {"march_ways_wide", &on_the_way<45>},    {"march_ways_far", &on_the_way<0>},
        {"march_sieges_land", &sieges<60>},
    };
}
