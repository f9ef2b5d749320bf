#pragma once

#include <memory>

#include "content/building_forms.h"
#include "content/buildings.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/quests.h"
#include "content/races.h"
#include "content/research.h"
#include "content/resources.h"
#include "content/skills.h"
#include "content/talents.h"
#include "content/troops.h"
#include "content/world.h"

/// All tables of the game. They are loaded once, before any rule runs, and never change.
class Data {
  public:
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
    std::vector<std::string> bad_roots;  ///< refused in rulers' names

    // The rows of an id, or null.
    const Building* building(Id id) const { return buildings.find(id); }
    const Hero* hero(Id id) const { return heroes.find(id); }
    const Artifact* artifact(Id id) const { return artifacts.find(id); }
    const SkillCard* card(Id id) const { return cards.find(id); }
    const ResearchItem* research_item(Id id) const { return research.list.find(id); }
    const Camp* camp(Id id) const { return world.camps.find(id); }
    const Behemoth* behemoth(Id id) const { return world.behemoths.find(id); }
    const AiCity* ai_city(Id id) const { return world.ai_cities.find(id); }
    const BuildingLevel* building_level(Id key, int level) const;
    const TroopTier& troop_tier(Troop troop) const { return troops.units[troop.type].tiers.at(troop.tier); }
};

/// The tables of this process.
const Data& data();
