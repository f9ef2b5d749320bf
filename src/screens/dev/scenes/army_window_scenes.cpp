/*
 * Shows the windows of map objects, armies and reports, mostly by really playing: a veteran gets a
 * land that is the same each time, sends armies by the game's own rules, and his clock is stepped
 * until they arrive or report. Then the window opens on the id that came out of it. What such a
 * land lacks, such as cities of other players, gates and scouting reports, is put in by hand. Ids
 * belong to the land on which they were found, so each scene begins with veteran_of() and looks
 * for its targets afterwards.
 */
#include "game/heroes/heroes.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "kingdom/offline_world.h"
#include "kingdom/settled_kingdom.h"
#include "nav/nav_grid.h"
#include "screens/dev/map_stage.h"
#include "screens/dev/scenes.h"
#include "screens/windows/army/list.h"
#include "staging/land.h"

namespace {

using dev::Player;
using dev::Stage;

constexpr Troop FOOT{TroopType::infantry, 1}, ARCHER{TroopType::archer, 1};

/// Somebody who plays alone, always in the same land, of which he has seen all.
Player& veteran_of(Stage& stage, Race race, const char* state = "setup=grown") {
    // The words choose the race and the state in which his game starts: "setup=grown" unless a
    // scene asks for another, as newcomer_marches() does.
    Player& player = stage.alone({"race=" + std::string(name_of(race)), state});
    // The numbers are constant, so for one race the same land comes out each time and "nearest"
    // means the same object. It replaces the land with which the game began; revealing and looking
    // out must follow settle_on(), or they would be spent on the old one.
    auto land = std::make_unique<Kingdom>(7, Kingdom::BASE, 1);
    offline_world::generate(*land, race);
    player.game().settle_on(std::move(land));
    staging::reveal_all(player.game());
    dev::look_out(player);
    return player;
}

/// The nearest one of a kind, and of that sort where one is named.
Id nearest(const GameState& game, ObjectKind kind, Id sub = {}) {
    // Where nothing fits, the answer is an empty Id and not an error.
    const MapObject* const found = staging::nearest(
        game, kind, [sub](const MapObject& object) { return sub.empty() || object.sub == sub; });
    return found ? found->id : Id();
}

// The map moves to the object first, and the window opens over it 0.3 seconds later. If there is
// no such object the map stays where it is, but the window is opened with that id all the same.
// `selected` are the marches that the window takes as chosen.
void look_at(Player& player, Id object, const std::vector<Id>& selected = {}) {
    const MapObject* const there = rules::obj(player.game(), object);
    if (there) player.screen.parts().guide.focus_map(there->at());
    player.wait(0.3);
    player.windows().open(window::object, object, selected);
    player.wait(0.5);
}

// Kind and race are template arguments so that the table can hold plain addresses such as
// `&object_there<camp>`.
template <ObjectKind KIND, Race RACE = Race::humans>
void object_there(Stage& stage) {
    Player& player = veteran_of(stage, RACE);
    look_at(player, nearest(player.game(), KIND));
}

/// Sends an army, and waits until it has arrived.
Id send(Player& player, Id target, MarchKind kind, Army army) {
    GameState& game = player.game();
    // The loop doesn't stop at the first free hero, so the last free one goes along. With each
    // call another hero is busy, on which heroes_are_out() relies. If none is free, the id stays
    // empty.
    HeroId hero;
    for (const auto& [id, record] : game.heroes)
        if (!rules::hero_busy(game, id)) hero = id;
    // A march that the rules refuse gives an empty id, and no time passes.
    if (!action::send_march(game, MarchTarget(target), army, OrNone<HeroId>(hero), kind)) return {};
    const Id id = game.marches.back().id;
    // The march is looked up again at each step, since waiting lets the game change its list and
    // the march may be gone by then. The loop ends when it has vanished or is no longer on its way
    // out. Time goes in whole seconds, one frame each, which keeps long ways cheap.
    while (rules::march_by_id(game, id) && rules::march_by_id(game, id)->phase == MarchPhase::out)
        player.wait(1, 1);
    return id;
}

/// Answers the report of that fight, not of one with somebody on the way.
Id fight(Player& player, ObjectKind kind, Id sub, Army army) {
    GameState& game = player.game();
    const Id target = nearest(game, kind, sub);
    if (send(player, target, MarchKind::attack, std::move(army)).empty()) return {};
    for (int i = 0; i < 900; ++i) {
        const auto report = std::ranges::find(game.reports, target, &Report::target_id);
        if (report != game.reports.end()) return report->id;
        player.wait(1, 1);
    }
    return {};
}

void read(Player& player, Id report) {
    player.wait(5);  // until the toasts have gone
    player.windows().open(window::report, report);
    player.wait(0.5);
}

// What stands on the map.

void camp_is_beaten(Stage& stage) {
    Player& player = veteran_of(stage, Race::orcs);
    // Found before the fight, while the same question inside fight() still gives the same camp.
    // Asked afterwards it might name one that nobody has beaten.
    const Id camp = nearest(player.game(), ObjectKind::camp, "goblin_0");
    fight(player, ObjectKind::camp, "goblin_0", {{FOOT, 900}});
    look_at(player, camp);
}

void node_is_gathered(Stage& stage) {
    Player& player = veteran_of(stage, Race::elves);
    const Id node = nearest(player.game(), ObjectKind::node);
    send(player, node, MarchKind::gather, {{FOOT, 900}});
    // send() returns on arrival, so these 300 seconds are spent at the node.
    player.wait(300, 1);
    look_at(player, node);
}

template <ObjectKind KIND>
void march_is_selected(Stage& stage) {
    Player& player = veteran_of(stage, Race::humans);
    // The army goes to the ruins only to be out on the map; KIND is what the window shows, not
    // where the army went. It is halted, then selected on the map, and the window gets the same
    // id, so both agree on who is chosen.
    const Id march = send(player, nearest(player.game(), ObjectKind::ruins), MarchKind::ruins, {{FOOT, 200}});
    action::halt(player.game(), march);
    player.screen.parts().map.select({march});
    look_at(player, nearest(player.game(), KIND), {march});
}

/// What only a kingdom has: such objects are staged beside the player's city.
template <ObjectKind KIND>
void staged_object(Stage& stage, void (*shape)(MapObject&, GameState&)) {
    Player& player = veteran_of(stage, Race::humans);
    GameState& game = player.game();
    // Set before shape() runs, because some shapes read them: the ally's city takes over this
    // alliance and tag.
    game.uid = "u1", game.alliance = "a1", game.alliance_tag = "ВОЛК";
    const Vec2 at = game.home_pos() + Vec2{4, 3};
    MapObject object{.id = "x1", .kind = KIND, .level = 7, .x = at.x, .y = at.y};
    // These are defaults for a foreign object: alliance "a2" against the player's "a1", and 3000
    // of 10'000 durability, which is 30 %. shape() comes after them and may overwrite any, and
    // before put(), since the object is moved away there.
    object.garrison = {{FOOT, 1200}, {ARCHER, 800}};
    object.durability = 3000, object.durability_max = 10'000;
    object.alliance = "a2", object.tag = "ЛИС", object.holder_tag = "ЛИС";
    shape(object, game);
    game.kingdom->objects.put(std::move(object));
    player.wait(0.5);
    look_at(player, "x1");
}

void be_city(MapObject& city, GameState&) {
    // "u2" is not the uid "u1" that staged_object() gives the player, so the city is somebody
    // else's.
    city.race = Race::dwarves, city.name = "Брунхольм", city.uid = "u2", city.power = 48'200;
}

/// The nth gate or holy site of a kingdom.
template <ObjectKind KIND, int N>
void site(Stage& stage) {
    // Made when a scene first needs it, and kept until the program ends, as the game is handed
    // this kingdom and its grid themselves rather than a land to own. Statics in a template belong
    // to one instance: gate 0, gate 13 and holy site 0 each have their own kingdom.
    static SettledKingdom& life = []() -> SettledKingdom& {
        static SettledKingdom made(42, 240, 2);
        made.settle(12);
        return made;
    }();
    Player& player = veteran_of(stage, Race::humans);
    GameState& game = player.game();
    static NavGrid grid(life.kingdom);
    game.settle_on(life.kingdom, grid);
    // The player steps into the place of the first settled city and takes its uid and cell, so
    // that home is a real place in this kingdom.
    const MapObject& city = *life.kingdom.objects.of(ObjectKind::player).front();
    game.uid = city.uid, game.home_cell = city.at();
    game.alliance = "a1", game.alliance_tag = "ВОЛК";
    const auto& all = life.kingdom.objects.of(KIND);
    // N is cut to the last one there is: with ten gates, 13 would give index 9. Of a kind that is
    // absent, at() throws.
    player.windows().open(window::object, all.at(std::min<std::size_t>(N, all.size() - 1))->id,
                          std::vector<Id>());
    player.wait(0.5);
}

// Armies.

void march_out(Player& player, Id target, MarchKind order) {
    // Only opens the window where a march is prepared; nothing is sent. The target is an object,
    // so the place is left at Vec2(). to_a_cell() does it the other way round.
    player.windows().open(window::march, target, order, Vec2());
    player.wait(0.5);
}

template <Race RACE, ObjectKind KIND>
void march_there(Stage& stage) {
    Player& player = veteran_of(stage, RACE);
    march_out(player, nearest(player.game(), KIND), MarchKind::attack);
}

void newcomer_marches(Stage& stage) {
    Player& player = veteran_of(stage, Race::humans, "fresh");
    march_out(player, nearest(player.game(), ObjectKind::camp, "goblin_1"), MarchKind::attack);
}

void nobody_is_left(Stage& stage) {
    Player& player = veteran_of(stage, Race::dwarves);
    GameState& game = player.game();
    // Exactly as many as the next line sends away, so 300 - 300 leaves nobody at home when the
    // window opens.
    game.troops = {{FOOT, 300}};
    send(player, nearest(game, ObjectKind::node), MarchKind::gather, {{FOOT, 300}});
    march_out(player, nearest(game, ObjectKind::camp), MarchKind::attack);
}

void heroes_are_out(Stage& stage) {
    Player& player = veteran_of(stage, Race::elves);
    GameState& game = player.game();
    // One march for each hero: send() takes a free one each time, so after as many rounds as there
    // are heroes none is left, while soldiers may still be at home.
    for (std::size_t i = 0; i < game.heroes.size(); ++i)
        send(player, nearest(game, ObjectKind::node), MarchKind::gather, {{FOOT, 300}});
    march_out(player, nearest(game, ObjectKind::camp), MarchKind::attack);
}

/// The way to the nearest troll leads through a gate that the player's alliance doesn't hold.
void gate_is_shut(Stage& stage) {
    Player& player = veteran_of(stage, Race::humans);
    // The troll is looked for only after this, so that it is one of this land and not of the one
    // that veteran_of() made.
    staging::found_land(player.game(), 2, Kingdom::SIZE, 42);
    march_out(player, nearest(player.game(), ObjectKind::boss, "troll"), MarchKind::attack);
}

/// To a place beyond the river, where nothing stands.
void to_a_cell(Stage& stage) {
    Player& player = veteran_of(stage, Race::humans);
    // The middle point of the first river's line, index 4 of 9, serves as the place. The land must
    // have a river, since front() of an empty list is undefined.
    const WaterLine& river = player.game().kingdom->terrain().rivers().front();
    player.windows().open(window::march, MarchTarget(), MarchKind::move,
                          river.points.at(river.points.size() / 2));
    player.wait(0.5);
}

void dragon(Stage& stage) {
    Player& player = veteran_of(stage, Race::dwarves);
    march_out(player, nearest(player.game(), ObjectKind::boss, "dragon"), MarchKind::attack);
}

void armies_are_out(Stage& stage) {
    Player& player = veteran_of(stage, Race::orcs);
    GameState& game = player.game();
    // Each send() waits for its army to arrive, so the gatherers are already at work while the
    // archers walk to the ruins.
    send(player, nearest(game, ObjectKind::node), MarchKind::gather, {{FOOT, 300}});
    send(player, nearest(game, ObjectKind::ruins), MarchKind::ruins, {{ARCHER, 400}});
    player.windows().open(window::army);
    player.wait(0.5);
}

void a_march_is_shown(Stage& stage) {
    Player& player = veteran_of(stage, Race::elves);
    // Since send() waits for the arrival, the card shows an army that has reached the node.
    const Id march = send(player, nearest(player.game(), ObjectKind::node), MarchKind::gather,
                          {{FOOT, 700}, {ARCHER, 200}});
    player.windows().open(window::march_card, march);
    player.wait(0.5);
}

// Reports.

template <Race RACE>
void victory(Stage& stage) {
    Player& player = veteran_of(stage, RACE);
    // The same sort of camp serves victory and defeat; the army decides. Here 400 + 200 = 600
    // soldiers attack, in defeat() only 80 + 20 = 100.
    read(player, fight(player, ObjectKind::camp, "goblin_1", {{FOOT, 400}, {ARCHER, 200}}));
}

template <Race RACE>
void defeat(Stage& stage) {
    Player& player = veteran_of(stage, RACE);
    read(player, fight(player, ObjectKind::camp, "goblin_1", {{FOOT, 80}, {ARCHER, 20}}));
}

void behemoth(Stage& stage) {
    Player& player = veteran_of(stage, Race::humans);
    // The empty sort takes whichever boss is nearest.
    read(player, fight(player, ObjectKind::boss, {}, {{FOOT, 2000}, {ARCHER, 900}}));
}

/// A report of a fight, as if it had been one at the player's wall.
void defence(Stage& stage) {
    Player& player = veteran_of(stage, Race::dwarves);
    GameState& game = player.game();
    const Id id = fight(player, ObjectKind::camp, "goblin_1", {{FOOT, 300}, {ARCHER, 200}});
    // A real fight comes first because it fills `battle`; only the sides, the result and the names
    // are then rewritten, and the rest of the course stays as fought. The report is found by its
    // id, as there may be others, and changed in place through the reference.
    for (Report& report : game.reports) {
        if (report.id != id) continue;
        report.kind = ReportKind::defense, report.side = ReportSide::defense;
        report.title = "Город ограблен: Лесная Вольница", report.target = "Лесная Вольница",
        report.win = false;
        report.loss_kind = LossKind::home;
        report.loot = {{Resource::food, 12'400}, {Resource::wood, 8'050}};
        report.battle->enemy = {.kind = ObjectKind::ai,
                                .sub = "raider",
                                .name = "Лесная Вольница",
                                .level = 4,
                                .race = Race::elves,
                                .commander = "Воевода набега"};
        report.battle->allies = {{"Вепрь", Race::orcs, 400, 120, 90}};
    }
    read(player, id);
}

// Three notes without a battle, all marked as won and with the same time. They go through
// add_report(), like the game's own.
void add_notes(GameState& game) {
    const auto add = [&](ReportKind kind, const char* title, const char* target,
                         std::vector<std::string> extra) {
        Report report{.kind = kind,
                      .title = title,
                      .time = game.now(),
                      .win = true,
                      .target = target,
                      .extra = std::move(extra)};
        rules::add_report(game, std::move(report));
    };
    add(ReportKind::scouted, "Вас разведали: Вепрь", "Вепрь", {"Разведчики видели войска и запасы города."});
    add(ReportKind::market, "Повозка дошла: Вепрь", "Вепрь", {"Доставлено: 5000 еда"});
    add(ReportKind::garrison, "Гарнизон устоял: Перевал Ветров", "Перевал Ветров", {"Проход ваш"});
}

void city_is_scouted(Stage& stage) {
    Player& player = veteran_of(stage, Race::humans);
    GameState& game = player.game();
    // Written by hand, as no scout is sent. The view is filled completely before it is moved into
    // the report. Its wall stands at 4200 of 6000, or 70 %, and its hero borrows the id of the
    // player's first one, so he must have at least one hero.
    Report report{.kind = ReportKind::scout,
                  .side = ReportSide::scout,
                  .title = "Разведка: Брунхольм",
                  .time = game.now(),
                  .win = true,
                  .target = "Брунхольм",
                  .target_id = nearest(game, ObjectKind::ai),
                  .pos = Vec2{40, 52}};
    ScoutView city{.name = "Брунхольм",
                   .race = Race::dwarves,
                   .town_hall = 9,
                   .wall = 6,
                   .wall_now = 4200,
                   .wall_max = 6000,
                   .burning = true};
    city.resources = {{Resource::food, 84'000}, {Resource::wood, 61'500}, {Resource::stone, 12'000}};
    city.troops = {{FOOT, 3400}, {{TroopType::archer, 2}, 900}};
    city.heroes = {{.id = game.heroes.begin()->first, .name = "Торин", .level = 14}};
    city.garrison = {{.name = "Вепрь", .count = 700}};
    city.accuracy = 0.2;
    report.scout = std::move(city);
    rules::add_report(game, std::move(report));
    // The report just added is expected at the front of the list. By the same order a_note() finds
    // the oldest one at the back.
    read(player, game.reports.front().id);
}

void a_note(Stage& stage) {
    Player& player = veteran_of(stage, Race::orcs);
    add_notes(player.game());
    read(player, player.game().reports.back().id);
}

void all_reports(Stage& stage) {
    Player& player = veteran_of(stage, Race::humans);
    // A small army first, then the notes, then a larger one against another sort of camp, so that
    // fights stand on both sides of the notes in the list. The ids that fight() gives aren't
    // needed here.
    fight(player, ObjectKind::camp, "goblin_1", {{FOOT, 80}, {ARCHER, 20}});
    add_notes(player.game());
    fight(player, ObjectKind::camp, "goblin_0", {{FOOT, 400}});
    player.wait(5);
    player.windows().open(window::reports);
    player.wait(0.5);
}

/// Scrolls the open window down by so many screens.
template <void (*SCENE)(Stage&), int SCREENS>
void further(Stage& stage) {
    SCENE(stage);
    // Each drag moves the finger up by 760 - 220 = 540, so the content goes up by about as much.
    // The last wait lets the scrolling come to rest.
    for (int i = 0; i < SCREENS; ++i) stage.player().drag({800, 760}, {800, 220});
    stage.player().wait(1.5);
}

}  // namespace

// `using enum` lets the table say `camp` or `elves` without their types. It also brings in names
// such as `player` and `shrine`; within the lambdas a parameter or variable of that name hides
// them.
dev::Scenes dev::army_window_scenes() {
    using enum ObjectKind;
    using enum Race;
    return {
        {"object_camp", &object_there<camp>},
        {"object_roam", &object_there<roam>},
        {"object_mana", &object_there<mana, elves>},
        {"object_node", &object_there<node>},
        {"object_ruins", &object_there<ruins>},
        {"object_boss", &object_there<boss, dwarves>},
        {"object_ai", &object_there<ai, orcs>},
        {"object_beaten", &camp_is_beaten},
        {"object_gathered", &node_is_gathered},
        {"object_selected", &march_is_selected<camp>},
        {"object_attacked", &march_is_selected<ai>},
        {"object_city", [](Stage& stage) { staged_object<player>(stage, &be_city); }},
        {"object_ally",
         [](Stage& stage) {
             // Runs after the defaults, so the player's own alliance and tag replace the foreign
             // ones and the city becomes an ally's.
             staged_object<player>(stage, [](MapObject& city, GameState& game) {
                 be_city(city, game);
                 city.alliance = game.alliance, city.tag = game.alliance_tag;
             });
         }},
        {"object_shield",
         [](Stage& stage) {
             // The shield's end is counted from the game's clock, so it still holds when the
             // window opens about a second later.
             staged_object<player>(stage, [](MapObject& city, GameState& game) {
                 be_city(city, game);
                 city.shield_until = game.now() + 5000;
             });
         }},
        {"object_flag", [](Stage& stage) { staged_object<flag>(stage, [](MapObject&, GameState&) {}); }},
        {"object_fort", [](Stage& stage) { staged_object<afort>(stage, [](MapObject&, GameState&) {}); }},
        {"object_shrine",
         [](Stage& stage) {
             staged_object<shrine>(stage, [](MapObject& shrine, GameState&) {
                 shrine.name = "Святилище Ветров", shrine.owner = "k2",
                 shrine.bonus_text = "атака всех войск +5 %";
             });
         }},
        {"object_gate", &site<gate, 0>},
        {"object_throne", &site<gate, 13>},
        {"object_holy", &site<holy, 0>},
        {"march_newcomer", &newcomer_marches},
        {"march_full", &march_there<elves, camp>},
        {"march_rally", &march_there<orcs, boss>},
        {"march_dragon", &dragon},
        {"march_nobody", &nobody_is_left},
        {"march_no_heroes", &heroes_are_out},
        {"march_refused", &gate_is_shut},
        {"march_to_cell", &to_a_cell},
        {"march_card", &a_march_is_shown},
        {"army_out", &armies_are_out},
        {"scout",
         [](Stage& stage) {
             Player& player = veteran_of(stage, humans);
             // Scouting is opened for a place, not for an object's id.
             player.windows().open(window::scout, Vec2{70, 30});
             player.wait(0.5);
         }},
        {"reports", &all_reports},
        {"report_victory", &victory<elves>},
        {"report_victory_2", &further<&victory<elves>, 1>},
        {"report_victory_3", &further<&victory<elves>, 3>},
        {"report_victory_end", &further<&victory<elves>, 9>},
        {"report_defeat", &defeat<humans>},
        {"report_defeat_orcs", &defeat<orcs>},
        {"report_behemoth", &behemoth},
        {"report_defence", &defence},
        {"report_scout", &city_is_scouted},
        {"report_note", &a_note},
    };
}
