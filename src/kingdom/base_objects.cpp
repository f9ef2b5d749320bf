#include "kingdom/base_objects.h"

#include <algorithm>

#include "content/world.h"
#include "kingdom/new_object.h"
#include "kingdom/obstacles.h"
#include "kingdom/placement.h"
#include "kingdom/ring_map.h"

namespace {

struct Band {
    double from, to;  ///< distance from the map's centre
};

/// Where AI cities stand in a ring.
Band city_band(const Terrain& terrain, Zone zone) {
    const ring_map::Radii radii = ring_map::ring_r(data().world.rings, terrain.size());
    if (zone == RING_I) return {radii.ridge + 10, 112 * ring_map::scale(terrain.size())};
    return zone == RING_II ? Band{radii.venets + 8, radii.ridge - 8}
                           : Band{radii.throne + 9, radii.venets - 7};
}
constexpr int CITY_TRIES = 1200;

Vec2 draw_cell(Random& random, const Terrain& terrain, Band band) {
    const double angle = random.real() * math::TAU;
    const double distance = random.real(band.from, band.to);
    return (Vec2{0.5, 0.5} * terrain.size() + Vec2::at_angle(angle) * distance).rounded();
}

class BaseObjects {
  public:
    BaseObjects(const Terrain& terrain, std::int64_t seed)
        : terrain_(terrain), center_(Vec2{0.5, 0.5} * terrain.size()), random_(seed) {}

  protected:
    void put(MapObject object, Vec2 cell) {
        object.id = Id("k" + std::to_string(made_.size() + 1));
        object.put_at(cell);
        made_.push_back(std::move(object));
    }

    const Terrain& terrain_;
    const Vec2 center_;
    Random random_;
    std::vector<MapObject> made_;
};

class OldMap : BaseObjects {
  public:
    OldMap(const Terrain& terrain, std::int64_t seed) : BaseObjects(terrain, seed + 101) {}

    std::vector<MapObject> make() {
        place(new_object::boss("dragon"_id, 6), {0, 4});
        for (int i = 0; i < 4; ++i) place(new_object::boss("golem"_id, 5), {22, 40});
        for (int i = 0; i < 10; ++i) place(new_object::boss("troll"_id, 4), {45, 100});
        for (std::size_t i = 0; i < data().world.ai_cities.size(); ++i) {
            const double from = 28 + 12 * static_cast<double>(i);
            place(new_object::ai(i), {from, from + 8});
        }
        return std::move(made_);
    }

  private:
    void place(MapObject object, Band band) {
        for (int attempt = 0; attempt < 400; ++attempt)
            if (const Vec2 cell = draw_cell(random_, terrain_, band); suits(object.kind, cell))
                return put(object, cell);
    }

    bool suits(ObjectKind kind, Vec2 cell) const {
        const double end = terrain_.size() - 7;
        if (cell.x < 6 || cell.y < 6 || cell.x > end || cell.y > end) return false;
        const auto is_close = [cell](const MapObject& other) { return other.at().distance(cell) < 6; };
        return std::none_of(made_.begin(), made_.end(), is_close) &&
               terrain_.water().river_dist(cell, 3.5) >= 3.5 &&
               terrain_.water().bridge_ok(cell, obstacles::nav_r(kind));
    }
};

class RingMap : BaseObjects {
  public:
    RingMap(const Terrain& terrain, std::int64_t seed)
        : BaseObjects(terrain, seed * 13 + 2027),
          radii_(ring_map::ring_r(data().world.rings, terrain.size())),
          placement_(terrain, no_objects_) {}

    std::vector<MapObject> make(bool live) {
        guard_gates(GateKind::pass1, new_object::boss("troll"_id, 4), RING_II);
        guard_gates(GateKind::bridge2, new_object::boss("golem"_id, 5), RING_III);
        place_dragon();
        for (std::size_t i = 0; i < data().world.ai_cities.size(); ++i) place_city(i);
        if (live) {
            fill_ring(RING_II, rules().ring2, {radii_.venets, radii_.ridge});
            fill_ring(RING_III, rules().ring3, {radii_.throne, radii_.venets});
        }
        return std::move(made_);
    }

  private:
    static const FillRules& rules() { return data().world.rings.fill; }

    bool fits(ObjectKind kind, Vec2 cell, Zone zone) const {
        return terrain_.zones.zone_of(cell) == zone && placement_.spot_ok(kind, cell);
    }
    void put(MapObject object, Vec2 cell) {
        placement_.take(object.kind, cell);
        BaseObjects::put(std::move(object), cell);
    }
    bool place(const MapObject& object, Vec2 cell, Zone zone) {
        if (!fits(object.kind, cell, zone)) return false;
        put(object, cell);
        return true;
    }

    /// A behemoth behind each gate of a kind, as near to its middle as it fits.
    void guard_gates(GateKind kind, const MapObject& guard, Zone zone) {
        constexpr int ASIDE[] = {0, 2, -2, 4, -4, 6, -6, 8, -8};
        const auto guard_gate = [&](const GateSpec& gate) {
            const Vec2 inwards = (gate.a - gate.p).normalised();
            for (int ahead = 16; ahead <= 32; ++ahead)
                for (const int aside : ASIDE) {
                    const Vec2 way = inwards * (0.5 * ahead) + inwards.normal() * (0.75 * aside);
                    if (place(guard, (gate.p + way).rounded(), zone)) return;
                }
        };
        for (const GateSpec& gate : terrain_.gates)
            if (gate.sub == kind) guard_gate(gate);
    }

    /// Before the wall of the throne.
    void place_dragon() {
        const int quarter = random_.whole(0, 3);
        const double first = 90 * quarter + random_.real(-15, 15);
        const MapObject dragon = new_object::boss("dragon"_id, 6);
        for (int i = 0; i < 60; ++i) {
            const double turn = i / 2 * (i % 2 ? -6 : 6);
            for (const double away : {6.0, 7.5, 9.0}) {
                const Vec2 way = Vec2::at_angle(math::to_radians(first + turn)) * (radii_.throne + away);
                if (place(dragon, (center_ + way).rounded(), RING_III)) return;
            }
        }
    }

    void place_city(std::size_t number) {
        const MapObject city = new_object::ai(number);
        const auto zone = static_cast<Zone>(std::min(3, static_cast<int>(number) + 1));
        const Band band = city_band(terrain_, zone);
        for (int attempt = 0; attempt < CITY_TRIES; ++attempt)
            if (place(city, draw_cell(random_, terrain_, band), zone)) return;
    }

    /// Spreads objects over a ring's quarters. The strongest stand inside.
    void fill_ring(Zone zone, const RingFill& fill, Band ring) {
        const auto place_all = [&](int count, auto make) {
            for (int i = 0; i < count; ++i) place_in_quarter(zone, i, ring, make);
        };
        const std::vector<Resource>& kinds = data().game.resource_node.kinds;
        place_all(fill.camps, [&](int, double depth) {
            const auto count = static_cast<double>(fill.camp_subs.size());
            const CampId sub =
                fill.camp_subs[fill.camp_subs.size() - 1 - math::to_int<std::size_t>(depth * count)];
            return new_object::camp(sub, data().camp(sub)->level);
        });
        place_all(fill.nodes, [&](int i, double depth) {
            const auto kind = static_cast<std::size_t>(i + i / 4) % kinds.size();
            return new_object::node(kinds[kind], depth < 0.5 ? fill.node_lv.to : fill.node_lv.from);
        });
        place_all(fill.mana, [&](int, double) { return new_object::mana(fill.mana_lv); });
        place_all(fill.ruins, [&](int, double) { return new_object::ruins(fill.ruins_lv); });
    }

    /// Calls `make(number, depth)` once there is room; the depth grows from 0 at the inner edge to 1.
    template <class Make>
    void place_in_quarter(Zone zone, int number, Band ring, Make make) {
        const ObjectKind kind = make(number, 0).kind;
        for (int attempt = 0; attempt < 300; ++attempt) {
            const double angle = math::to_radians(90 * (number % 4) + 90 * random_.real());
            const double area = random_.real(ring.from * ring.from, ring.to * ring.to);
            const Vec2 cell = (center_ + Vec2::at_angle(angle) * std::sqrt(area)).rounded();
            if (!fits(kind, cell, zone)) continue;
            const double depth = (cell.distance(center_) - ring.from) / (ring.to - ring.from);
            return put(make(number, math::clamp(depth + random_.real(-0.12, 0.12), 0, 0.999)), cell);
        }
    }

    const ring_map::Radii radii_;
    const MapObjects no_objects_;
    Placement placement_;
};

}  // namespace

std::vector<MapObject> base_objs(const Terrain& terrain, std::int64_t seed, bool live) {
    return terrain.is_ring() ? RingMap(terrain, seed).make(live) : OldMap(terrain, seed).make();
}

void move_ai_cities(Kingdom& kingdom) {
    const Terrain& terrain = kingdom.terrain();
    if (!terrain.is_ring()) return;
    Random random(kingdom.seed() * 13 + 2028);
    for (const auto& [name, number] : data().world.rings.fill.ai_zone) {
        const auto& cities = kingdom.objects.of(ObjectKind::ai);
        const auto city = std::ranges::find(cities, Id(name), &MapObject::sub);
        const auto zone = static_cast<Zone>(number);
        if (city == cities.end() || terrain.zones.zone_of((*city)->at()) == zone) continue;

        // Far from the others of that ring, so that more players have one near.
        const Placement placement(terrain, kingdom.objects, kingdom.forest());
        std::optional<Vec2> place;
        double farthest = 0;
        for (int attempt = 0; attempt < CITY_TRIES; ++attempt) {
            const Vec2 cell = draw_cell(random, terrain, city_band(terrain, zone));
            double gap = terrain.size();
            for (const MapObject* const other : cities)
                if (terrain.zones.zone_of(other->at()) == zone)
                    gap = std::min(gap, other->at().distance(cell));
            if (gap <= farthest || terrain.zones.zone_of(cell) != zone ||
                !placement.spot_ok(ObjectKind::ai, cell))
                continue;
            place = cell;
            farthest = gap;
        }
        if (place) kingdom.objects.change((*city)->id, [&](MapObject& moved) { moved.put_at(*place); });
    }
}
