#include "kingdom/offline_world.h"

#include <algorithm>
#include <charconv>

#include "base/random.h"
#include "content/data.h"
#include "content/world.h"
#include "kingdom/city_zone.h"
#include "kingdom/new_object.h"
#include "kingdom/obstacles.h"
#include "kingdom/repair.h"

namespace offline_world {

namespace {

Vec2 home() { return data().game.home; }

struct Band {
    double from, to;  ///< distance from the home
};

/// A random cell in a band around the home.
Vec2 draw_cell(Random& random, Band band) {
    const double angle = random.real() * math::TAU;
    const double distance = random.real(band.from, band.to);
    return (home() + Vec2::at_angle(angle) * distance).rounded();
}

bool in_margins(const Kingdom& kingdom, Vec2 cell, double margin) {
    const double end = kingdom.size() - margin - 1;
    return cell.x >= margin && cell.y >= margin && cell.x <= end && cell.y <= end;
}

bool is_clear(std::span<const Vec2> taken, Vec2 cell, double distance) {
    return std::none_of(taken.begin(), taken.end(),
                        [=](Vec2 other) { return other.distance(cell) < distance; });
}

class Settler {
  public:
    explicit Settler(Kingdom& kingdom) : kingdom_(kingdom), random_(kingdom.seed()) {}

    /// Finds a cell for the object and numbers it; leaves it out when the band is full.
    void place(MapObject object, Band band) {
        for (int attempt = 0; attempt < 300; ++attempt) {
            const Vec2 cell = draw_cell(random_, band);
            if (!suits(object, cell)) continue;
            taken_.push_back(cell);
            object.id = Id("o" + std::to_string(taken_.size() - 1));
            object.put_at(cell);
            kingdom_.objects.put(std::move(object));
            return;
        }
    }

  private:
    bool suits(const MapObject& object, Vec2 cell) const {
        const Water& water = kingdom_.terrain().water();
        if (!in_margins(kingdom_, cell, 3) || !is_clear(taken_, cell, 4.5)) return false;
        const double radius = obstacles::nav_r(object.kind);
        // The walls of a city stand on dry ground, and armies get around them.
        const double dry = object.kind == ObjectKind::ai ? Water::BANK + radius : 3;
        if (water.river_dist(cell, dry) < dry || !water.bridge_ok(cell, radius)) return false;
        // The first enemies must not lie behind a river.
        return object.sub != "goblin_0"_id ||
               geometry::length(water.route(home(), cell)) <= 1.35 * home().distance(cell);
    }

    Kingdom& kingdom_;
    Random random_;
    std::vector<Vec2> taken_{home()};
};

void place_camps(Settler& settler) {
    struct Camps {
        int count;
        Id sub;
        int level;
        Band band;
    };
    for (const Camps& camps : {Camps{3, "goblin_0", 1, {7.5, 10}}, Camps{6, "goblin_1", 1, {10.5, 14.5}},
                               Camps{6, "goblin_2", 2, {15, 30}}, Camps{4, "undead_3", 3, {34, 60}}})
        for (int i = 0; i < camps.count; ++i)
            settler.place(new_object::camp(camps.sub, camps.level), camps.band);
}

void place_sources(Settler& settler) {
    constexpr Band MANA[] = {{6, 12}, {18, 30}, {38, 60}};
    for (int level = 1; level <= 3; ++level)
        for (int i = 0; i < 2; ++i) settler.place(new_object::mana(level), MANA[level - 1]);
    const std::vector<Resource>& kinds = data().game.resource_node.kinds;
    for (std::size_t i = 0; i < 16; ++i) {
        const int level = i < 9 ? 1 : 2;
        settler.place(new_object::node(kinds[i % kinds.size()], level),
                      level == 1 ? Band{5, 16} : Band{16, 45});
    }
    for (int i = 0; i < 6; ++i) settler.place(new_object::ruins(), {8, 50});
}

void place_rivals(Settler& settler, Race race) {
    constexpr Band CITIES[] = {{26, 32}, {42, 52}, {68, 80}};
    std::vector<Race> others(RACE_KEYS.begin(), RACE_KEYS.end());
    std::erase(others, race);
    for (std::size_t i = 0; i < std::min(data().world.ai_cities.size(), std::size(CITIES)); ++i) {
        MapObject city = new_object::ai(i);
        city.race = others[i % others.size()];
        settler.place(city, CITIES[i]);
    }
    struct Boss {
        Id sub;
        int level;
        Band band;
    };
    for (const Boss& boss :
         {Boss{"troll", 4, {44, 56}}, Boss{"golem", 5, {56, 70}}, Boss{"dragon", 6, {82, 95}}})
        settler.place(new_object::boss(boss.sub, boss.level), boss.band);
}

/// The number in the id of an object: 57 for "o57"; 0 where there is none.
int number_of(Id id) {
    int number = 0;
    const std::string_view text = id.text();
    if (!text.empty()) std::from_chars(text.data() + 1, text.data() + text.size(), number);
    return number;
}

}  // namespace

void generate(Kingdom& kingdom, Race race) {
    Settler settler(kingdom);
    place_camps(settler);
    place_sources(settler);
    place_rivals(settler, race);
    add_roamers(kingdom);
    repair::fix_city_zone(kingdom.objects, kingdom.terrain(), std::array{home()}, {}, {}, true);
}

void add_roamers(Kingdom& kingdom) {
    Random random(kingdom.seed() + 77);
    const Water& water = kingdom.terrain().water();
    std::vector<Vec2> cities = city_zone::cities(kingdom.objects);
    cities.push_back(home());
    int number = 0;
    for (const MapObject& object : kingdom.objects) number = std::max(number, number_of(object.id));

    for (int i = 0; i < 6; ++i) {
        const int level = i < 4 ? 1 : 2;
        for (int attempt = 0; attempt < 200; ++attempt) {
            const Vec2 cell = draw_cell(random, level == 1 ? Band{7, 16} : Band{16, 28});
            if (!in_margins(kingdom, cell, 5) || water.river_dist(cell, 5.5) < 5.5 ||
                cell.distance(home()) < 6)
                continue;
            MapObject band = new_object::band(random, level);
            band.id = Id("o" + std::to_string(++number));
            band.put_at(cell);
            band.radius = city_zone::roam_radius(cell, band.radius, water, cities);
            kingdom.objects.put(band);
            break;
        }
    }
}

std::vector<Decor> decor(const Kingdom& kingdom) {
    std::vector<Decor> scenery =
        scattered_decor(kingdom, 260, {home(), home() + Vec2{1, 2}, home() + Vec2{-1, 2}});
    std::erase_if(scenery, [](const Decor& piece) { return is_before_city(home(), piece.at); });
    return scenery;
}

}  // namespace offline_world
