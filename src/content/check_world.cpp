/*
 * Tests the world table: map sizes, camps, bosses, computer cities, gates, holy sites, the rings
 * of the map and what is spawned in them. Functions read the loaded tables, look up what the world
 * refers to in other tables where needed, and record the place of each condition that fails. They
 * share no state, and several compare against constants here that stand for what the program
 * itself expects, so such a constant and the table have to change together. The rows at the end
 * give each function its message.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "base/text.h"
#include "content/check.h"
#include "content/tables.h"

namespace {

using content::Places;

// A camp id together with the level it must have in the table.
struct KnownCamp {
    const char* id;
    int level;
};
/// Camps that the program's own code places.
constexpr std::array KNOWN_CAMPS{KnownCamp{"goblin_0", 1}, KnownCamp{"goblin_1", 1},
                                 KnownCamp{"goblin_2", 2}, KnownCamp{"undead_2", 2},
                                 KnownCamp{"undead_3", 3}, KnownCamp{"undead_4", 4}};
// The table must hold exactly these ids, so a new behemoth has to be added here too.
constexpr std::array KNOWN_BEHEMOTHS{"troll", "golem", "dragon"};
constexpr std::array GATES{GateKind::pass1, GateKind::bridge2, GateKind::throne};

// The camp goblin_0 does not count. If it were the only camp of level 1, this would be false for
// level 1, and zones that spawn that level would be recorded.
bool has_camp(const Data& data, int level) {
    return std::ranges::any_of(
        data.world.camps, [&](const Camp& camp) { return camp.level == level && camp.id != "goblin_0"_id; });
}

// Both ends belong to the range: 0 and 1 are valid shares.
bool is_share(double value) { return value >= 0 && value <= 1; }

void map_geometry(const Data& data, Places& places) {
    const WorldTable& world = data.world;
    // The first two sizes must match exactly because old saves were written with them; the big
    // chunk has only a lower limit.
    places.unless(world.map_size == std::array{120, 120}, "map_size");
    places.unless(world.fog_chunk == 8, "fog_chunk");
    places.unless(world.fog_chunk_big >= 6, "fog_chunk_big");
}

void known_camps(const Data& data, Places& places) {
    for (const auto& [id, level] : KNOWN_CAMPS) {
        const Camp* const camp = data.camp(id);
        // The id has to exist and carry the expected level; a right id with another level is
        // recorded as well.
        places.unless(camp && camp->level == level, "camps.{}", id);
    }
}

// The levels 1 to 6 are also those that have a counter of their own in Counter, from camps_1 to
// camps_6. Raising the limit here needs new counters there.
void camp_values(const Data& data, Places& places) {
    for (const Camp& camp : data.world.camps)
        places.unless(camp.level >= 1 && camp.level <= 6 && army_size(camp.army) > 0 && camp.respawn_min > 0,
                      "camps.{}", camp.id.text());
}

/// Reports and battles know the people of a camp by these parts of its name.
void camp_names(const Data& data, Places& places) {
    for (const Camp& camp : data.world.camps) {
        // The name is lowered first, so the words searched for below must be written in lower
        // case.
        const std::string name = text::lower(camp.name);
        const auto tells_of = [&](std::string_view word) { return name.find(word) != name.npos; };
        // Comparing two truths with == makes the rule work both ways. An undead camp without
        // either word fails, and so does a goblin camp whose name has one of them; likewise the
        // raid word belongs to goblin_2 and to no other camp.
        places.unless((tells_of("нежит") || tells_of("склеп")) == camp.id.text().starts_with("undead") &&
                          tells_of("налёт") == (camp.id == "goblin_2"_id),
                      "camps.{}.name", camp.id.text());
    }
}

void behemoths(const Data& data, Places& places) {
    // Equal size and every known id found together mean that the table holds these three and
    // nothing else.
    places.unless(data.world.behemoths.size() == KNOWN_BEHEMOTHS.size(), "behemoths");
    for (const char* const id : KNOWN_BEHEMOTHS) {
        const Behemoth* const boss = data.behemoth(id);
        places.unless(boss && boss->hp > 0 && boss->respawn_h > 0, "behemoths.{}", id);
    }
}

void ai_cities(const Data& data, Places& places) {
    const auto& cities = data.world.ai_cities;
    // Looked up once for all cities. Without a wall building no city can pass, since its level is
    // sought among the wall's levels.
    const Building* const wall = data.building("wall");
    places.unless(cities.size() == 3 && data.ai_city("raider"), "ai_cities");
    for (std::size_t i = 0; i < cities.size(); ++i) {
        const AiCity& city = cities[i];
        // The first city has no one before it, and testing i == 0 first keeps cities[i - 1] from
        // being read there. Power must rise strictly, so two equal cities fail at the second.
        const bool sound = (i == 0 || city.power > cities[i - 1].power) && is_share(city.loot_share) &&
                           city.revenge_hours.from <= city.revenge_hours.to && wall &&
                           wall->levels.find(city.level);
        places.unless(sound, "ai_cities.{}", city.id.text());
    }
}

/// The kingdom gives AI cities their races by their place.
void ai_races(const Data& data, Places& places) {
    const auto& cities = data.world.ai_cities;
    // The first race of RACE_KEYS gets no computer city: city 0 must have RACE_KEYS[1], city 1
    // RACE_KEYS[2], and so on. The second condition ends the loop before the keys run out.
    for (std::size_t i = 0; i < cities.size() && i + 1 < RACE_KEYS.size(); ++i)
        places.unless(cities[i].race == RACE_KEYS[i + 1], "ai_cities.{}.race", cities[i].id.text());
}

/// A city is the exception: its footprint follows the city's ground, the other size its picture.
void footprints(const Data& data, Places& places) {
    for (std::size_t i = 0; i < names_of<ObjectKind>.size(); ++i) {
        const auto kind = static_cast<ObjectKind>(i);
        const auto& half = data.world.footprint.half[kind];
        const auto& side = data.game.kingdom.city_edge.obj[kind];
        // Kinds without a footprint have nothing to compare, and the player's city has its own
        // test after the loop.
        if (!half || kind == ObjectKind::player) continue;
        // The table holds half the side, so 1.5 goes with a side of 3. The small tolerance absorbs
        // rounding of decimal fractions; a kind without a side in the game table passes.
        places.unless(!side || std::abs(*half * 2 - *side) < 1e-9, "footprint.{}", name_of(kind));
    }
    // An exact comparison works here because nothing is calculated: the same decimal number read
    // from the file gives the same double.
    places.unless(data.world.footprint.half[ObjectKind::player] == 2.95, "footprint.player");
}

void gate_guards(const Data& data, Places& places) {
    for (const GateKind kind : GATES) {
        const GateInfo& gate = data.world.gates[kind];
        places.unless(army_size(gate.garrison.army) > 0, "gates.{}.garrison", name_of(kind));
        places.unless(gate.cap > 0 && is_share(gate.owner_share), "gates.{}.cap", name_of(kind));
    }
    // Only the throne gate needs a window. Its two ends must differ, but the start may lie after
    // the end, as in a window that crosses midnight.
    const auto& window = data.world.gates[GateKind::throne].window;
    places.unless(window && window->from.minute != window->to.minute, "gates.throne.window");
}

void holy_sites(const Data& data, Places& places) {
    // Both kinds are held to the same conditions, and only rings 2 and 3 can carry them.
    for (const HolyKind kind : {HolyKind::land, HolyKind::altar}) {
        const HolyInfo& site = data.world.holy[kind];
        places.unless(army_size(site.garrison.army) > 0 && site.cap > 0 && is_share(site.owner_share) &&
                          (site.zone == 2 || site.zone == 3),
                      "holy.{}", name_of(kind));
    }
}

// Bonuses are listed per race while their names are kept in one shared text table, so the names
// are tested from the side of use: a name that no site needs may stay empty.
void holy_bonus_names(const Data& data, Places& places) {
    for (const HolyKind kind : {HolyKind::land, HolyKind::altar})
        for (const Race race : RACE_KEYS)
            for (const auto& [bonus, share] : data.world.holy[kind].bonus.of[race])
                places.unless(!data.world.holy.btext[bonus].empty(), "holy.btext.{}", name_of(bonus));
}

void barriers(const Data& data, Places& places) {
    const RingTable& rings = data.world.rings;
    // The comparison is strict: with the throne ring at 10, a next ring at 26 fails and one at 27
    // passes.
    constexpr double LEAST_GAP = 16;  // the dragon and its neighbours stand between two barriers
    places.unless(rings.venets.r - rings.throne.r > LEAST_GAP, "rings.venets.r");
    places.unless(rings.ridge.r - rings.venets.r > LEAST_GAP, "rings.ridge.r");
    // The noise is added because it can push the ridge outwards beyond its plain radius.
    places.unless(rings.ridge.r + rings.ridge.noise <= 88, "rings.ridge.r");
    // Each bridge distance must keep clear of both rings even when noise and jitter add up. With
    // noise 1 and jitter 2 the gap must be at least 9, so a bridge at 40 passes beside a ring at
    // 30 but fails beside one at 48.
    for (const double distance : rings.radial.bridges_d)
        for (const double ring : {rings.venets.r, rings.ridge.r})
            places.unless(std::abs(distance - ring) >= 6 + rings.radial.noise + rings.radial.bridge_jitter,
                          "rings.radial.bridges_d ({})", distance);
}

void sectors(const Data& data, Places& places) {
    const auto& sectors = data.world.rings.sectors;
    std::set<Race> races;
    double sum = 0;
    for (const Sector& sector : sectors) {
        // A sector that crosses 0° must be written with an end above 360: from 315 to 405 adds 90,
        // while from 315 to 45 would subtract 270 and spoil the sum.
        sum += sector.a1 - sector.a0;
        const auto on_river = [&](double border) {
            // The remainder makes full turns equal, so a border at 405 lies on a river at 45. The
            // match is exact, and a border a fraction of a degree off is refused.
            return std::ranges::any_of(data.world.rings.radial.angles,
                                       [&](double river) { return std::fmod(border - river, 360) == 0; });
        };
        // The insert fails for a race that already has a sector, so with the count of four below
        // each sector belongs to a different race.
        places.unless(sector.race != Race::none && races.insert(sector.race).second && on_river(sector.a0) &&
                          on_river(sector.a1),
                      "rings.sectors ({})", name_of(sector.race));
    }
    places.unless(sectors.size() == 4 && sum == 360, "rings.sectors");
}

void filled_camps(const Data& data, Places& places) {
    const FillRules& fill = data.world.rings.fill;
    for (const auto& [key, ring] : {std::pair{"2", &fill.ring2}, std::pair{"3", &fill.ring3}}) {
        // A ring that places no camps may leave its list empty; ids that are listed must exist
        // even then.
        places.unless(ring->camps == 0 || !ring->camp_subs.empty(), "rings.fill.{}.camp_subs", key);
        for (const CampId camp : ring->camp_subs)
            places.unless(data.camp(camp), "rings.fill.{}.camp_subs ({})", key, camp.text());
    }
    // Read as a city id and the zone it is put in, so both the city and the number of the zone are
    // tested.
    for (const auto& [city, zone] : fill.ai_zone)
        places.unless(data.ai_city(city) && zone >= 1 && zone <= 3, "rings.fill.ai_zone.{}", city.text());
}

// Levels of nodes and mana from one source, under the place to be recorded. It lets the ring
// filling and the spawn zones share one test.
struct Levels {
    std::string place;
    Range<int> node, mana;
};

void object_levels(const Data& data, Places& places) {
    const RingTable& rings = data.world.rings;
    std::vector<Levels> all;
    for (const auto& [key, ring] : {std::pair{"2", &rings.fill.ring2}, std::pair{"3", &rings.fill.ring3}})
        all.push_back({fmt::format("rings.fill.{}", key), ring->node_lv, {ring->mana_lv, ring->mana_lv}});
    // Zones are numbered from 1, and the highest one is included.
    for (int zone = 1; zone <= rings.spawn.zones.top(); ++zone) {
        const SpawnZone& spawn = rings.spawn.zones.at(zone);
        all.push_back(
            {fmt::format("rings.spawn.zones.{}", zone), spawn.node_lv, {spawn.mana_lv, spawn.mana_lv}});
    }
    for (const auto& [place, node, mana] : all) {
        const auto& nodes = data.game.resource_node.levels;
        // The order of the ends is tested as well as their existence, as a reversed range could
        // have two valid ends.
        places.unless(node.from <= node.to && nodes.find(node.from) && nodes.find(node.to), "{}.node_lv",
                      place);
        // A mana source needs two rows of its level, one in the resource table and one for its
        // guards in the game table. The range has equal ends, so its start is enough.
        places.unless(data.resources.mana_points.find(mana.from) && data.game.mana_guards.find(mana.from),
                      "{}.mana_lv", place);
    }
}

void spawned_camps(const Data& data, Places& places) {
    for (int zone = 1; zone <= data.world.rings.spawn.zones.top(); ++zone) {
        const SpawnZone& spawn = data.world.rings.spawn.zones.at(zone);
        // This has to be tested on its own: with a reversed range the loop below does not run and
        // would record nothing.
        places.unless(spawn.camp_lv.from <= spawn.camp_lv.to, "rings.spawn.zones.{}.camp_lv", zone);
        // Every level in the range needs a camp. A range from 2 to 4 with no camp of level 3 is
        // recorded, although both ends exist.
        for (int level = spawn.camp_lv.from; level <= spawn.camp_lv.to; ++level)
            places.unless(has_camp(data, level), "rings.spawn.zones.{}.camp_lv", zone);
        places.unless(has_camp(data, spawn.rally_lv), "rings.spawn.zones.{}.rally_lv", zone);
    }
}

void age_caps(const Data& data, Places& places) {
    const auto& caps = data.world.rings.spawn.age_cap;
    // With less_equal two equal neighbours count as unsorted, so days must rise strictly, while
    // levels may repeat. Days 0, 3, 3 fail; levels 2, 2, 3 pass. An empty list fails too.
    places.unless(!caps.empty() && std::ranges::is_sorted(caps, std::less_equal{}, &AgeCap::days) &&
                      std::ranges::is_sorted(caps, {}, &AgeCap::level),
                  "rings.spawn.age_cap");
}

// Functions should cope with tables that other rows refuse: known_camps, behemoths and ai_cities,
// for instance, test what they look up for null before using it.
constexpr content::Rule ROWS_OF_WORLD[] = {
    {"world.json", "старые сохранения знают другой размер", map_geometry},
    {"world.json", "этот лагерь ставит сама игра, и у него свой уровень", known_camps},
    {"world.json", "лагерю нужны уровень от 1 до 6, войско и время до возвращения", camp_values},
    {"world.json", "в имени нежити нужно «нежить» или «склеп», у налётчиков — «налёт»", camp_names},
    {"world.json", "нужны ровно тролль, голем и дракон, живые и возвращающиеся", behemoths},
    {"world.json", "нужны три города от слабого к сильному, один из них raider", ai_cities},
    {"world.json", "на этом месте королевство ставит город другой расы", ai_races},
    {"world.json", "должна быть половина kingdom.city_edge.obj, а у player — 2.95", footprints},
    {"world.json", "воротам нужны стража и предел гарнизона, тронным — ещё и время битвы", gate_guards},
    {"world.json", "святыне нужны стража, предел гарнизона и кольцо 2 или 3", holy_sites},
    {"world.json", "у бонуса святыни нет названия", holy_bonus_names},
    {"world.json", "преграды стоят слишком тесно", barriers},
    {"world.json", "у каждой расы должна быть одна земля с границами по рекам, вместе 360°", sectors},
    {"world.json", "такого лагеря или города нет, или список пуст", filled_camps},
    {"world.json", "для этого уровня нет источника, узла или стражи", object_levels},
    {"world.json", "для этого уровня нет лагеря", spawned_camps},
    {"world.json", "дни и уровни должны расти", age_caps},
};

}  // namespace

constinit const std::span<const content::Rule> content::WORLD_RULES = ROWS_OF_WORLD;
