/*
 * Fills a `Tables` object from the JSON files of one folder, then works out what follows from
 * several of them together. A local `Folder` parses one file at a time and throws on the first
 * that is missing or faulty, so a caller gets a complete set or an exception. Files that feed more
 * than one member go through local holders and are moved out. `settle` runs last, because it reads
 * the finished tables and keeps pointers into the heroes.
 */
#include "content/tables.h"

#include <algorithm>
#include <stdexcept>

#include "base/files.h"
#include "base/text.h"

namespace {

// The shape of the file alone; `Tables` keeps just the list inside.
struct BadWords {
    std::vector<std::string> roots;

    static constexpr Fields fields{field("roots", &BadWords::roots)};
};

/// Reads tables one after another from a folder.
struct Folder {
    std::string path;

    template <class T>
    void read(const char* file, T& table) const {
        const std::string name = path + '/' + file;
        // An absent file and a faulty one both end in an exception that starts or ends with the
        // file's name.
        const auto text = files::read_if_exists(name);
        if (!text) throw std::runtime_error("нет файла данных: " + name);
        if (const auto fault = json::parse(*text, table, {.known_keys_only = true}))
            throw std::runtime_error(name + ": " + fault->text());
    }
};

// The result points into `heroes`, so it holds only while that table stays in place and isn't
// changed.
std::vector<const Hero*> heroes_of(const Table<Hero>& heroes, Race race) {
    std::vector<std::pair<int, const Hero*>> ordered;
    // A hero without an order takes the number of those accepted before him. Of three with none, 0
    // and none, the keys become 0, 0 and 2.
    for (const Hero& hero : heroes)
        if (hero.race == race && !hero.hidden())
            ordered.emplace_back(hero.order.value_or(static_cast<int>(ordered.size())), &hero);
    // Equal keys are expected, see above; a stable sort leaves such heroes in the order of the
    // table.
    std::ranges::stable_sort(ordered, {}, [](const auto& entry) { return entry.first; });
    std::vector<const Hero*> result;
    result.reserve(ordered.size());
    for (const auto& [order, hero] : ordered) result.push_back(hero);
    return result;
}

/// Turns what levels require from texts into buildings.
void settle_requirements(BuildingTable& buildings) {
    for (Building& building : buildings)
        for (BuildingLevel& level : building.levels) {
            // Without this a second `settle` would add each requirement again.
            level.needs.clear();
            for (const std::string& part : text::split(level.requires_text, ",")) {
                const std::string need = text::trim(part);
                // The last blank parts name from level, so names may have blanks themselves: "Town
                // Hall 5" gives "Town Hall" and 5.
                const std::size_t blank = need.rfind(' ');
                // A part without a level is passed over, as is one whose name no building has.
                if (blank == need.npos) continue;
                const BuildingId key = building_key_by_name(buildings, text::trim(need.substr(0, blank)));
                if (!key.empty()) level.needs.push_back({key, std::atoi(need.c_str() + blank)});
            }
        }
}

void settle_guards(WorldTable& world, const KingdomRules& kingdom) {
    for (const GateKind kind : {GateKind::pass1, GateKind::bridge2, GateKind::throne}) {
        GateInfo& gate = world.gates[kind];
        if (gate.name.empty()) gate.name = name_of(kind);
        const Army* const named = kingdom.army(gate.garrison.guard);
        // An army that is already there stays. This also keeps a second `settle` from multiplying
        // the counts again.
        if (!gate.garrison.army.empty() || !named) continue;
        // Copied before it is multiplied, so the army in the kingdom's rules keeps its counts: 100
        // soldiers with an `x` of 3 make 300 here and stay 100 there.
        gate.garrison.army = *named;
        for (auto& [troop, count] : gate.garrison.army) count *= gate.garrison.x;
    }
    if (world.holy.land.name.empty()) world.holy.land.name = "Святилище";
    if (world.holy.altar.name.empty()) world.holy.altar.name = "Алтарь";
}

}  // namespace

std::unique_ptr<Tables> Tables::read(const std::string& folder) {
    auto tables = std::make_unique<Tables>();
    const Folder from{folder};
    HeroTable heroes;
    SkillTable skills;
    BadWords bad_words;
    from.read("races.json", tables->races);
    from.read("resources.json", tables->resources);
    from.read("buildings.json", tables->buildings);
    from.read("troops.json", tables->troops);
    from.read("heroes.json", heroes);
    from.read("world.json", tables->world);
    from.read("game.json", tables->game);
    from.read("quests.json", tables->quests);
    from.read("research.json", tables->research);
    from.read("talents.json", tables->talents);
    from.read("building_forms.json", tables->bforms);
    from.read("skills.json", skills);
    from.read("badwords.json", bad_words);
    tables->heroes = std::move(heroes.heroes);
    tables->artifacts = std::move(heroes.artifacts);
    tables->cards = std::move(skills.cards);
    tables->bad_roots = std::move(bad_words.roots);
    // Has to follow the moves above, as it takes addresses inside `tables->heroes`. Returning the
    // pointer doesn't move the object, so they stay right.
    tables->settle();
    return tables;
}

void Tables::settle() {
    for (const Race race : RACE_KEYS) race_heroes[race] = heroes_of(heroes, race);
    race_words = RaceWords(bforms);
    settle_requirements(buildings);
    settle_guards(world, game.kingdom);
}
