#pragma once

#include "content/building_forms.h"
#include "content/buildings.h"
#include "content/data.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/quests.h"
#include "content/race_words.h"
#include "content/races.h"
#include "content/research.h"
#include "content/resources.h"
#include "content/skills.h"
#include "content/talents.h"
#include "content/troops.h"
#include "content/world.h"

/// The tables by value, one for each file of `data/`, for whoever reads them in or changes them. Everybody
/// else uses them as `Data`.
struct Tables {
    Tables() = default;
    Tables(const Tables&) = delete;

    /// Reads the tables of a folder, without checking how they fit together.
    static std::unique_ptr<Tables> read(const std::string& folder);

    /// Works out what follows from the tables together. Only who changes a table has to call it.
    void settle();

    RaceTable races;
    ResourceTable resources;
    BuildingTable buildings;
    TroopTable troops;
    Table<Hero> heroes;
    Table<Artifact> artifacts;
    WorldTable world;
    GameTable game;
    QuestTable quests;
    ResearchTable research;
    TalentTable talents;
    BuildingFormsTable bforms;
    Table<SkillCard> cards;
    std::vector<std::string> bad_roots;

    // What follows from them.
    ByKind<Race, std::vector<const Hero*>> race_heroes;
    RaceWords race_words;
};
