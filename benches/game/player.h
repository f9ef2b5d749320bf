/*
 * Supplies one richly equipped player for several benchmarks. He is built on the first call of
 * month_old_player, so the data tables must be loaded by then. Later calls return the same object,
 * including what earlier callers changed in it.
 */
#pragma once

#include "content/heroes.h"
#include "content/research.h"
#include "content/skills.h"
#include "game/new_game.h"

/// A player after a month, with everything that a battle or a chest can ask for.
struct Player {
    // Must stay above state, which is initialised with it, since members are made in the order of
    // their declaration.
    GameClock clock;
    GameState state{clock};
    Army army;

    Player() {
        clock.freeze(1'800'000'000);
        new_game(state, Race::humans);
        for (auto& [key, level] : state.buildings) level = 8;
        for (const ResearchItem& item : data().research.list) state.research[item.id] = 4;
        for (const Artifact& artifact : data().artifacts) state.artifacts[artifact.id] = 3;
        for (const SkillCard& card : data().cards) state.skills[card.id] = {3, 5};
        for (const Hero* const hero : data().race_heroes(Race::humans)) {
            HeroRecord& record = state.heroes[hero->id];
            record = {.level = 25, .skill = 4, .artifact = "oath_horn", .stars = 4};
            for (const BranchId branch : hero->talent_branches)
                for (int node = 0; node < 4; ++node) record.talents[{branch, node}] = 2;
            record.cards = {{"", "s_steel", "s_frost"}};
        }
        for (const TroopType type : TROOP_TYPES) army[{type, 2}] = 500;
        state.troops = state.wounded = army;
        for (const char* const id : {"m1", "m2", "m3"}) state.marches.push_back({.id = id, .troops = army});
        // Plenty for a benchmark that summons over and over from this one player.
        state.daily.summon.gold_keys = 1'000'000'000;
    }
};

inline Player& month_old_player() {
    static Player player;
    return player;
}
