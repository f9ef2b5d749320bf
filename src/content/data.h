#pragma once

#include <cassert>
#include <memory>
#include <string>
#include <vector>

#include "content/ids.h"
#include "content/kinds.h"

struct BuildingLevel;
struct Tables;
struct TroopTier;

// The tables. Who looks into one includes its header: content/game.h for `data().game`.
template <class Row>
class Table;
template <NamedEnum Kind, class T>
class EachKind;
struct GameTable;
struct QuestTable;
struct QuestTask;
struct ResearchTable;
struct ResourceTable;
struct TalentTable;
struct TroopTable;
struct WorldTable;
using BuildingTable = Table<Building>;
using BuildingFormsTable = Table<struct BuildingForms>;
using RaceTable = EachKind<Race, struct RaceInfo>;

/// All tables of the game. They are loaded once, before any rule runs, and never change.
class Data {
    std::unique_ptr<const Tables> tables_;

  public:
    /// Reads the tables of a folder and checks that they fit together. What is wrong throws a
    /// `std::runtime_error` that says in one line in which file, where, and why.
    static std::unique_ptr<const Data> load(const std::string& folder);

    explicit Data(std::unique_ptr<const Tables> tables);
    ~Data();

    const RaceTable& races;
    const ResourceTable& resources;
    const BuildingTable& buildings;
    const TroopTable& troops;
    const Table<Hero>& heroes;
    const Table<Artifact>& artifacts;
    const WorldTable& world;
    const GameTable& game;
    const QuestTable& quests;
    const ResearchTable& research;
    const TalentTable& talents;
    const BuildingFormsTable& bforms;
    const Table<SkillCard>& cards;
    const std::vector<std::string>& bad_roots;  ///< refused in rulers' names

    // The row with an id, or null.
    const Building* building(Id id) const;
    const Hero* hero(Id id) const;
    const Artifact* artifact(Id id) const;
    const SkillCard* card(Id id) const;
    const ResearchItem* research_item(Id id) const;
    const Camp* camp(Id id) const;
    const Behemoth* behemoth(Id id) const;
    const AiCity* ai_city(Id id) const;

    /// Null for level 0, and above the highest level.
    const BuildingLevel* building_level(Id key, int level) const;
    const std::string& building_name(Id key, Race race) const;
    /// The building with that common name; empty when there is none.
    BuildingId building_key_by_name(std::string_view name) const;

    const std::string& troop_name(TroopType type, Race race) const;
    const TroopTier& troop_tier(TroopType type, int tier) const;

    /// A hero that nobody can get any more.
    bool hero_hidden(Id id) const;
    /// The heroes that a race can get, in the order in which players see them.
    const std::vector<const Hero*>& race_heroes(Race race) const;
    /// The race's hero from that source; without one, the third of the race or its last. Empty when the race
    /// has no heroes.
    HeroId race_hero_from(Race race, std::string_view source) const;

    /// A text with the race's own words for buildings.
    std::string race_words(std::string_view text, Race race) const;
    std::string quest_text(const QuestTask& task, Race race) const;

    /// "300 еда, 12 000 дерево": amounts of at least 1.
    std::string res_line(const Resources& amounts) const;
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
