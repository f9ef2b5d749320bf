#include "content/data.h"

#include <algorithm>
#include <stdexcept>

#include "base/files.h"
#include "base/format.h"
#include "base/text.h"
#include "content/check.h"

namespace {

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
        const auto text = files::read_if_exists(name);
        if (!text) throw std::runtime_error("нет файла данных: " + name);
        if (const auto fault = json::parse(*text, table, {.known_keys_only = true}))
            throw std::runtime_error(name + ": " + fault->text());
    }
};

std::vector<const Hero*> heroes_of(const Table<Hero>& heroes, Race race) {
    std::vector<std::pair<int, const Hero*>> ordered;
    for (const Hero& hero : heroes)
        if (hero.race == race && !hero.hidden())
            ordered.emplace_back(hero.order.value_or(static_cast<int>(ordered.size())), &hero);
    std::ranges::stable_sort(ordered, {}, [](const auto& entry) { return entry.first; });
    std::vector<const Hero*> result;
    result.reserve(ordered.size());
    for (const auto& [order, hero] : ordered) result.push_back(hero);
    return result;
}

}  // namespace

const Data* detail::used_data = nullptr;

void use_data(std::unique_ptr<const Data> tables) {
    static std::unique_ptr<const Data> used;
    used = std::move(tables);
    detail::used_data = used.get();
}

Data::Data() = default;
Data::~Data() = default;

std::unique_ptr<Data> Data::read(const std::string& folder) {
    std::unique_ptr<Data> data(new Data);
    const Folder from{folder};
    HeroTable heroes;
    SkillTable skills;
    BadWords bad_words;
    from.read("races.json", data->races);
    from.read("resources.json", data->resources);
    from.read("buildings.json", data->buildings);
    from.read("troops.json", data->troops);
    from.read("heroes.json", heroes);
    from.read("world.json", data->world);
    from.read("game.json", data->game);
    from.read("quests.json", data->quests);
    from.read("research.json", data->research);
    from.read("talents.json", data->talents);
    from.read("building_forms.json", data->bforms);
    from.read("skills.json", skills);
    from.read("badwords.json", bad_words);
    data->heroes = std::move(heroes.heroes);
    data->artifacts = std::move(heroes.artifacts);
    data->cards = std::move(skills.cards);
    data->bad_roots = std::move(bad_words.roots);
    data->settle();
    return data;
}

std::unique_ptr<const Data> Data::load(const std::string& folder) {
    std::unique_ptr<const Data> data = read(folder);
    const auto problems = content::check(*data);
    if (problems.empty()) return data;
    std::string reason = folder + '/' + problems.front().text();
    if (problems.size() > 1) reason += fmt::format(" (и ещё ошибок: {})", problems.size() - 1);
    throw std::runtime_error(reason);
}

void Data::settle() {
    for (const Race race : RACE_KEYS) race_heroes_[race] = heroes_of(heroes, race);
    race_words_ = RaceWords(bforms);
    settle_requirements();
    settle_guards();
}

void Data::settle_requirements() {
    for (Building& building : buildings)
        for (BuildingLevel& level : building.levels) {
            level.needs.clear();
            for (const std::string& part : text::split(level.requires_text, ",")) {
                const std::string need = text::trim(part);
                const std::size_t blank = need.rfind(' ');
                if (blank == need.npos) continue;
                const BuildingId key = building_key_by_name(text::trim(need.substr(0, blank)));
                if (!key.empty()) level.needs.push_back({key, std::atoi(need.c_str() + blank)});
            }
        }
}

void Data::settle_guards() {
    for (const GateKind kind : {GateKind::pass1, GateKind::bridge2, GateKind::throne}) {
        GateInfo& gate = world.gates[kind];
        if (gate.name.empty()) gate.name = name_of(kind);
        const Army* const named = game.kingdom.army(gate.garrison.guard);
        if (!gate.garrison.army.empty() || !named) continue;
        gate.garrison.army = *named;
        for (auto& [troop, count] : gate.garrison.army) count *= gate.garrison.x;
    }
    if (world.holy.land.name.empty()) world.holy.land.name = "Святилище";
    if (world.holy.altar.name.empty()) world.holy.altar.name = "Алтарь";
}

const BuildingLevel* Data::building_level(Id key, int level) const {
    const Building* const found = building(key);
    return found ? found->levels.find(level) : nullptr;
}

const std::string& Data::building_name(Id key, Race race) const {
    const Building& building = buildings.at(key);
    const std::string& own = building.race_names[race];
    return own.empty() ? building.name : own;
}

BuildingId Data::building_key_by_name(std::string_view name) const {
    const auto found = std::ranges::find(buildings, name, &Building::name);
    return found == buildings.end() ? BuildingId{} : found->id;
}

const std::string& Data::troop_name(TroopType type, Race race) const {
    const std::string& own = troops.race_names[race][type];
    return own.empty() ? troops.units[type].name : own;
}

bool Data::hero_hidden(Id id) const {
    const Hero* const found = hero(id);
    return found && found->hidden();
}

HeroId Data::race_hero_from(Race race, std::string_view source) const {
    const auto& list = race_heroes(race);
    if (list.empty()) return {};
    for (const Hero* const hero : list)
        if (hero->source && std::ranges::find(*hero->source, source) != hero->source->end()) return hero->id;
    return list[std::min<std::size_t>(list.size() - 1, 2)]->id;
}

std::string Data::res_line(const Resources& amounts) const {
    std::string line;
    for (const Resource res : RES_KEYS) {
        const double amount = amounts.get(res);
        if (amount < 1) continue;
        if (!line.empty()) line += ", ";
        line += text::fmt(amount) + ' ' + text::lower(resources.resources[res].name);
    }
    return line;
}

template <class Row>
std::optional<IdOf<Row>> IdOf<Row>::known(std::string_view text) {
    const Data& d = data();
    const auto tables =
        std::tie(d.buildings, d.heroes, d.artifacts, d.cards, d.research.list, d.talents.branches,
                 d.world.camps, d.world.behemoths, d.world.ai_cities, d.game.shop.items);
    const auto id = Id::known(text);
    if (!id || !std::get<const Table<Row>&>(tables).contains(*id)) return std::nullopt;
    return IdOf(*id);
}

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
