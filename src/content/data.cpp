/*
 * Loads the game's tables, refuses them when they do not fit together, and answers lookups in
 * them. Data::load reads a folder and checks the result, and use_data then makes it the tables
 * that data() returns. Data owns the tables and exposes them through references, so rows, names
 * and pointers handed out live only as long as that Data.
 */
#include "content/data.h"

#include <algorithm>
#include <stdexcept>

#include "base/format.h"
#include "base/text.h"
#include "content/check.h"
#include "content/tables.h"

// Does not own anything; it points at what use_data keeps, and is null until the first call.
const Data* detail::used_data = nullptr;

// The former tables are destroyed during this call, before the pointer moves on, so no other
// thread may be reading data() meanwhile. Passing null leaves the process without tables.
void use_data(std::unique_ptr<const Data> tables) {
    static std::unique_ptr<const Data> used;
    used = std::move(tables);
    detail::used_data = used.get();
}

// The references are bound through tables_, which works because it is declared before them and so
// is initialised first; the parameter is already empty by then. It must not be null.
Data::Data(std::unique_ptr<const Tables> tables)
    : tables_(std::move(tables)),
      races(tables_->races),
      resources(tables_->resources),
      buildings(tables_->buildings),
      troops(tables_->troops),
      heroes(tables_->heroes),
      artifacts(tables_->artifacts),
      world(tables_->world),
      game(tables_->game),
      quests(tables_->quests),
      research(tables_->research),
      talents(tables_->talents),
      bforms(tables_->bforms),
      cards(tables_->cards),
      bad_roots(tables_->bad_roots) {}
// Defined here because the header only declares Tables, and unique_ptr needs the full type to
// delete it.
Data::~Data() = default;

std::unique_ptr<const Data> Data::load(const std::string& folder) {
    auto data = std::make_unique<const Data>(Tables::read(folder));
    // The checks get the tables as an argument and must not call data(), as these tables are not
    // in use yet.
    const auto problems = content::check(*data);
    if (problems.empty()) return data;
    std::string reason = folder + '/' + problems.front().text();
    // Only the first problem is spelled out and the others are counted: three problems give the
    // first one and a 2.
    if (problems.size() > 1) reason += fmt::format(" (и ещё ошибок: {})", problems.size() - 1);
    throw std::runtime_error(reason);
}

const Building* Data::building(Id id) const { return buildings.find(id); }
const Hero* Data::hero(Id id) const { return heroes.find(id); }
const Artifact* Data::artifact(Id id) const { return artifacts.find(id); }
const SkillCard* Data::card(Id id) const { return cards.find(id); }
const ResearchItem* Data::research_item(Id id) const { return research.list.find(id); }
const Camp* Data::camp(Id id) const { return world.camps.find(id); }
const Behemoth* Data::behemoth(Id id) const { return world.behemoths.find(id); }
const AiCity* Data::ai_city(Id id) const { return world.ai_cities.find(id); }

const BuildingLevel* Data::building_level(Id key, int level) const {
    const Building* const found = building(key);
    return found ? found->levels.find(level) : nullptr;
}

const std::string& Data::building_name(Id key, Race race) const {
    // The key must exist: a reference is returned, so there is no null for an unknown building.
    const Building& building = buildings.at(key);
    const std::string& own = building.race_names[race];
    return own.empty() ? building.name : own;
}

BuildingId Data::building_key_by_name(std::string_view name) const {
    // The leading colons pick the free function; without them the name would mean this member.
    return ::building_key_by_name(buildings, name);
}

const TroopTier& Data::troop_tier(TroopType type, int tier) const {
    return troops.units[type].tiers.at(tier);
}

const std::string& Data::troop_name(TroopType type, Race race) const {
    const std::string& own = troops.race_names[race][type];
    return own.empty() ? troops.units[type].name : own;
}

// An unknown id is not hidden, so ask hero() first where existence matters.
bool Data::hero_hidden(Id id) const {
    const Hero* const found = hero(id);
    return found && found->hidden();
}

const std::vector<const Hero*>& Data::race_heroes(Race race) const { return tables_->race_heroes[race]; }

HeroId Data::race_hero_from(Race race, std::string_view source) const {
    const auto& list = race_heroes(race);
    // Must come before the fallback, where size() - 1 would wrap around for an empty list.
    if (list.empty()) return {};
    for (const Hero* const hero : list)
        if (hero->source && std::ranges::find(*hero->source, source) != hero->source->end()) return hero->id;
    // Position 2 is the third hero: a list of five gives the third, a list of two its last.
    return list[std::min<std::size_t>(list.size() - 1, 2)]->id;
}

std::string Data::race_words(std::string_view text, Race race) const {
    return tables_->race_words.rewrite(text, race);
}

std::string Data::quest_text(const QuestTask& task, Race race) const { return race_words(task.text, race); }

std::string Data::res_line(const Resources& amounts) const {
    std::string line;
    for (const Resource res : RES_KEYS) {
        const double amount = amounts.get(res);
        // With 300 food and 0.5 wood only the food is written; the line stays empty when no amount
        // reaches 1.
        if (amount < 1) continue;
        if (!line.empty()) line += ", ";
        line += text::fmt(amount) + ' ' + text::lower(resources.resources[res].name);
    }
    return line;
}

// The text must be a known id and also a row of the table for this Row, so a hero's id is not
// accepted as a building. Works on data(), so tables must be in use.
template <class Row>
std::optional<IdOf<Row>> IdOf<Row>::known(std::string_view text) {
    const Data& d = data();
    // The table is picked by its type, so each Row may appear only once in this list, and a new
    // kind of id needs its table added.
    const auto tables =
        std::tie(d.buildings, d.heroes, d.artifacts, d.cards, d.research.list, d.talents.branches,
                 d.world.camps, d.world.behemoths, d.world.ai_cities, d.game.shop.items);
    const auto id = Id::known(text);
    if (!id || !std::get<const Table<Row>&>(tables).contains(*id)) return std::nullopt;
    return IdOf(*id);
}

// The body above is visible only here, so each Row whose ids are made from text needs a line of
// its own, or linking fails.
template class IdOf<Building>;
template class IdOf<Hero>;
template class IdOf<Artifact>;
template class IdOf<SkillCard>;
template class IdOf<ResearchItem>;
template class IdOf<TalentBranch>;
template class IdOf<Camp>;
template class IdOf<Behemoth>;
template class IdOf<AiCity>;
template class IdOf<ShopItem>;
