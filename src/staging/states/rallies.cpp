#include "content/quests.h"
#include "game/city/sight.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "staging/states/parts.h"

// Several squads against a behemoth.

using namespace staging;

namespace {

constexpr Troop FOOT_2{TroopType::infantry, 2}, BOW_2{TroopType::archer, 2}, STAFF_2{TroopType::mage, 2},
    HORSE_2{TroopType::cavalry, 2}, WING_2{TroopType::flying, 2};

Id fight_it(GameState& game, const MapObject& boss, const std::vector<SquadOrder>& squads) {
    const Id id = send_rally(game, boss, squads);
    arrive(game, id);
    tick(game);
    return id;
}

void fight_boss(Staged& staged) {
    GameState& game = staged.game;
    const MapObject& troll = boss(game, "troll");
    game.marches.clear();
    wake(game, troll);
    rules::reveal(game, troll.at(), 6);
    game.buildings["town_hall"] = 9;
    game.troops = {{FOOT, 5000}, {BOW, 4000}, {STAFF, 2500}, {HORSE, 2000}};
    const Id id = fight_it(
        game, troll,
        {{hero(game, 0), {{FOOT, 2500}, {BOW, 1500}}}, {hero(game, 1), {{STAFF, 2000}, {HORSE, 1500}}}});
    staged.sight = Sight{.cell = troll.at() - Vec2{0.5, 1.5}, .zoom = 0.85, .selected = {id}};
}

/// Somebody who has played far enough to meet the dragon.
void be_veteran(GameState& game) {
    constexpr int CHAPTERS = 6;
    for (auto& [key, level] : game.buildings) level = 9;
    for (auto& [id, record] : game.heroes) record.level = 25;
    game.chapter = CHAPTERS;
    for (const QuestChapter& chapter : std::span(data().quests.chapters).first(CHAPTERS))
        for (const QuestTask& task : chapter.tasks) game.quest_claimed[task.id] = true;
    game.stats[Counter::raids] = 3;
    game.stats.bosses["troll"] = game.stats.bosses["golem"] = true;
    game.artifacts["deep_shield"] = 1;
}

void dragon_win(Staged& staged) {
    GameState& game = staged.game;
    be_veteran(game);
    game.troops = {{FOOT_2, 3000}, {BOW_2, 3000}, {STAFF_2, 2000}, {WING_2, 2000}, {HORSE_2, 2000}};
    const MapObject& dragon = boss(game, "dragon");
    rules::reveal(game, dragon.at(), 20);
    wake(game, dragon);
    game.kingdom->objects.change(dragon.id, [](MapObject& weak) { weak.hp_left = 150'000; });
    game.marches.clear();
    fight_it(game, dragon,
             {{hero(game, 0), {{BOW_2, 3000}, {FOOT_2, 1000}}},
              {hero(game, 1), {{STAFF_2, 2000}, {HORSE_2, 2000}}},
              {hero(game, 2), {{WING_2, 2000}, {FOOT_2, 2000}}}});
    staged.sight = Sight{.cell = dragon.at() - Vec2{0, 0.5}, .zoom = 0.7};
}

void dragon_near(Staged& staged) {
    dragon_win(staged);
    GameState& game = staged.game;
    const MapObject& dragon = boss(game, "dragon");
    game.marches.clear();
    wake(game, dragon);
    game.troops = {{FOOT_2, 3000}, {BOW_2, 3000}, {STAFF_2, 2000}, {HORSE_2, 2000}};
    fight_it(game, dragon,
             {{hero(game, 0), {{BOW_2, 1500}, {FOOT_2, 1000}}},
              {hero(game, 1), {{STAFF_2, 1500}, {HORSE_2, 1000}}}});
    staged.sight->zoom = 1;
}

/// It is half way there.
Id rally_to(Staged& staged, Id behemoth) {
    GameState& game = staged.game;
    const MapObject& target = boss(game, behemoth);
    game.marches.clear();
    rules::reveal(game, target.at(), 8);
    wake(game, target);
    const auto half = static_cast<double>(rules::march_capacity(game) / 2);
    const Id id = send_rally(
        game, target,
        {{hero(game, 0), {{FOOT, half}, {BOW, half}}}, {hero(game, 1), {{STAFF, half}, {HORSE, half}}}});
    move_on(game, id, 0.5);
    staged.sight = Sight{.cell = rules::march_pos(game, march(game, id)), .level = {}};
    return id;
}

/// The army of three players, whose leader is this one.
Id rally_army(Staged& staged) {
    GameState& game = staged.game;
    const Id id = rally_to(staged, "troll");
    game.pname = "Эдгар";
    March& march = staging::march(game, id);
    march.kind = MarchKind::rally_go;
    const Army more{{FOOT, 600}, {BOW, 600}};
    march.squads.push_back({.troops = more});
    for (const auto& [troop, count] : more) march.troops[troop] += count;
    const Id owners[] = {"me", "u_urag", "u_bruni"};
    for (std::size_t i = 0; i < march.squads.size(); ++i) march.squads[i].owner = owners[i];
    staged.sight->selected = {id};
    return id;
}

void rally_rep(Staged& staged) {
    const Id id = rally_army(staged);
    march(staged.game, id).kind = MarchKind::attack;
    arrive(staged.game, id);
    tick(staged.game);
}

constexpr State RALLY_STATES[] = {
    {"fight_boss", &fight_boss},
    {"dragon_win", &dragon_win},
    {"dragon_near", &dragon_near},
    {"rally", [](Staged& staged) { rally_to(staged, "troll"); }},
    {"rally_dragon", [](Staged& staged) { rally_to(staged, "dragon"); }},
    {"rally_army", [](Staged& staged) { rally_army(staged); }},
    {"rally_rep", &rally_rep},
};

}  // namespace

std::span<const State> staging::rally_states() { return RALLY_STATES; }
