#pragma once

#include <memory>

#include "content/buildings.h"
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

/// All tables of the game, one for each file of `data/`. They are loaded once, before any rule runs, and
/// never change.
class Data {
  public:
    /// Reads the tables of a folder and checks that they fit together. What is wrong throws a
    /// `std::runtime_error` that says in one line in which file, where, and why.
    static std::unique_ptr<const Data> load(const std::string& folder);
    /// The same without checking how the tables fit together.
    static std::unique_ptr<Data> read(const std::string& folder);

    ~Data();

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
    std::vector<std::string> bad_roots;  ///< refused in rulers' names

    // The row with an id, or null.
    const Building* building(Id id) const { return buildings.find(id); }
    const Hero* hero(Id id) const { return heroes.find(id); }
    const Artifact* artifact(Id id) const { return artifacts.find(id); }
    const SkillCard* card(Id id) const { return cards.find(id); }
    const ResearchItem* research_item(Id id) const { return research.list.find(id); }
    const Camp* camp(Id id) const { return world.camps.find(id); }
    const Behemoth* behemoth(Id id) const { return world.behemoths.find(id); }
    const AiCity* ai_city(Id id) const { return world.ai_cities.find(id); }

    /// Null for level 0, and above the highest level.
    const BuildingLevel* building_level(Id key, int level) const;
    const std::string& building_name(Id key, Race race) const;
    /// The building with that common name; empty when there is none.
    BuildingId building_key_by_name(std::string_view name) const;

    const std::string& troop_name(TroopType type, Race race) const;
    const TroopTier& troop_tier(TroopType type, int tier) const { return troops.units[type].tiers.at(tier); }

    /// A hero that nobody can get any more.
    bool hero_hidden(Id id) const;
    /// The heroes that a race can get, in the order in which players see them.
    const std::vector<const Hero*>& race_heroes(Race race) const { return race_heroes_[race]; }
    /// The race's hero from that source; without one, the third of the race or its last. Empty when the race
    /// has no heroes.
    HeroId race_hero_from(Race race, std::string_view source) const;

    /// A text with the race's own words for buildings.
    std::string race_words(std::string_view text, Race race) const { return race_words_.rewrite(text, race); }
    std::string quest_text(const QuestTask& task, Race race) const { return race_words(task.text, race); }

    /// "300 еда, 12 000 дерево": amounts of at least 1.
    std::string res_line(const Resources& amounts) const;

  private:
    Data();
    Data(const Data&) = delete;

    void settle_requirements();
    void settle_guards();

    ByKind<Race, std::vector<const Hero*>> race_heroes_;
    RaceWords race_words_;
};

namespace detail {
extern const Data* used_data;
}

/// The tables of this process.
inline const Data& data() {
    assert(detail::used_data);
    return *detail::used_data;
}

/// Makes tables those of this process. Nothing may still hold a piece of the former ones.
void use_data(std::unique_ptr<const Data> tables);
