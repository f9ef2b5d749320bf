/*
 * Builds the terrain of a ring map from a table, a seed and a size: three wavy rings, the rivers
 * that run outwards from one of them, bridges and gates, and the borders of the sectors. `build`
 * keeps a fixed order, since its random numbers come from one generator and later steps read the
 * rings made earlier. Rings and river borders are held relative to the centre, while lines,
 * bridges and gates are in map coordinates.
 */
#include "kingdom/ring_map.h"

#include <fmt/core.h>

#include "base/random.h"
#include "kingdom/water.h"

namespace {

class Builder {
  public:
    Builder(const RingTable& rings, std::int64_t seed, int size)
        : rings_(rings), random_(seed * 7 + 4111), size_(size), scale_(ring_map::scale(size)) {}

    // Good for one call, as the zones and gates are moved out at the end.
    Terrain build() {
        // The centre comes first because the lines and gates are laid out from it. Each ring draws
        // three random numbers, so swapping two rings would change the map that a seed gives.
        zones_.center = Vec2{0.5, 0.5} * size_;
        zones_.throne = ring(rings_.throne);
        zones_.venets = ring(rings_.venets);
        zones_.ridge = ring(rings_.ridge);
        WaterLine river = closed_line(zones_.venets, rings_.venets.name);
        WaterLine wall = closed_line(zones_.throne, rings_.throne.name);
        WaterLine ridge = closed_line(zones_.ridge, rings_.ridge.name);
        wall.wall = wall.ridge = ridge.ridge = true;
        const double bank = rings_.ridge_bank;
        add_gates(river, zones_.venets, GateKind::bridge2, rings_.venets.bridges, rings_.venets.bridge_name,
                  Water::BANK);
        add_gates(wall, zones_.throne, GateKind::throne, rings_.throne.gates, rings_.throne.gate_name, bank);
        add_gates(ridge, zones_.ridge, GateKind::pass1, rings_.ridge.passes, rings_.ridge.pass_name, bank);

        // The ring river is at 0 and radial river i at i + 1, which `add_border` relies on. The
        // gaps have to be in the ridge, and the borders copied from the rivers, before both are
        // moved into the terrain.
        std::vector<WaterLine> rivers{std::move(river)};
        for (std::size_t i = 0; i < rings_.radial.angles.size(); ++i) {
            rivers.push_back(radial_river(i));
            add_gaps(ridge, rivers.back());
        }
        add_sectors(rivers);
        Terrain terrain(size_, std::move(rivers), {std::move(ridge), std::move(wall)});
        terrain.gates = std::move(gates_);
        terrain.zones = std::move(zones_);
        return terrain;
    }

  private:
    Vec2 center() const { return zones_.center; }

    Ring ring(const auto& table) {
        const double radius = table.r * scale_, amplitude = table.noise * scale_;
        const int count = math::to_int(math::round(table.n * scale_));
        const double first = random_.real() * math::TAU;
        const double second = random_.real() * math::TAU;
        const double third = random_.real() * math::TAU;
        std::vector<Vec2> corners;
        for (int i = 0; i < count; ++i) {
            const double t = math::TAU * i / count;
            // Whole numbers of waves (3, 5 and 9) make the ring meet its own start. The weights
            // sum to 1, so a radius of 40 with an amplitude of 2 stays within 38 to 42.
            const double wave = 0.55 * math::sin(3 * t + first) + 0.3 * math::sin(5 * t + second) +
                                0.15 * math::sin(9 * t + third);
            corners.push_back(Vec2::at_angle(t) * (radius + amplitude * wave));
        }
        return Ring(std::move(corners));
    }

    WaterLine closed_line(const Ring& ring, const std::string& name) const {
        WaterLine line{.closed = true, .name = name};
        for (const Vec2 corner : ring.corners()) line.points.push_back(center() + corner);
        // With the first corner repeated, a walk over pairs of neighbouring points covers the
        // closing edge too; 4 corners give 5 points.
        line.points.push_back(line.points.front());
        return line;
    }

    void add_gates(WaterLine& line, const Ring& ring, GateKind kind, const std::vector<double>& angles,
                   const std::string& name, double half_width) {
        // `kind` is the index, so the order of GateKind must match these rows, and only its values
        // 0 to 2 may come here.
        static constexpr Zone INSIDE[] = {RING_II, RING_III, THRONE}, OUTSIDE[] = {RING_I, RING_II, RING_III};
        const auto place = static_cast<std::size_t>(kind);
        for (std::size_t i = 0; i < angles.size(); ++i) {
            const Ring::Spot spot = ring.at_angle(math::to_radians(angles[i]));
            Vec2 outwards = spot.along.normal();
            // The normal may point either way. A negative product with the spot, which is seen
            // from the centre, means inwards; after the turn `a` lies on the inner side and `b` on
            // the outer.
            if (outwards.dot(spot.point) < 0) outwards = -outwards;
            const Vec2 p = center() + spot.point;
            const Bridge bridge{.p = p,
                                .a = p - outwards * half_width,
                                .b = p + outwards * half_width,
                                .id = Id(fmt::format("{}_{}", name_of(kind), i)),
                                .kind = kind};
            line.bridges.push_back(bridge);
            gates_.push_back({.id = bridge.id,
                              .sub = kind,
                              .name = name,
                              .p = bridge.p,
                              .a = bridge.a,
                              .b = bridge.b,
                              .angle = angles[i],
                              .zone_in = INSIDE[place],
                              .zone_out = OUTSIDE[place]});
        }
    }

    /// A river from a corner of the ring river to beyond the edge of the map. It bends from that corner onto
    /// its way and meanders around the ray of its angle.
    WaterLine radial_river(std::size_t number) {
        const RadialRivers& table = rings_.radial;
        const std::vector<Vec2>& corners = zones_.venets.corners();
        const double angle = table.angles[number];
        // With 72 corners, 90 degrees gives corner 18. 359 degrees gives 71.8, rounded to 72,
        // which `mod` brings back to 0.
        const auto corner =
            math::to_int<std::int64_t>(math::round(angle / 360 * static_cast<double>(corners.size())));
        const Vec2 start = corners[static_cast<std::size_t>(math::mod(corner, std::ssize(corners)))];
        const Vec2 ray = Vec2::at_angle(math::to_radians(angle)), side = ray.normal();
        const double first = start.length(), offset = start.dot(side);
        const double slow = random_.real() * math::TAU;
        const double fast = random_.real() * math::TAU;

        WaterLine line{.points = {center() + start}};
        if (number < table.names.size()) line.name = table.names[number];
        const auto on_map = [end = size_ + 3.0](Vec2 p) {
            return p.x >= -3 && p.y >= -3 && p.x <= end && p.y <= end;
        };
        // Ends with the first point more than 3 cells off the map. That point is kept, so the
        // river crosses the edge. The step must be above 0 for the loop to get there.
        for (double d = first + table.step; on_map(line.points.back()); d += table.step) {
            // At the corner `bent` is 0 and the whole offset applies. With a scale of 1, it is 0.5
            // after 7 cells, which leaves half the offset and half the meander; from 14 cells on
            // only the meander remains.
            const double bent = math::clamp((d - first) / (14 * scale_), 0, 1);
            const double meander =
                0.7 * math::sin(0.055 * d / scale_ + slow) + 0.3 * math::sin(0.14 * d / scale_ + fast);
            const double aside = offset * (1 - bent) + table.noise * scale_ * bent * meander;
            line.points.push_back(center() + ray * d + side * aside);
        }
        for (std::size_t i = 0; i < table.bridges_d.size(); ++i) {
            const double shift = random_.real(-1, 1) * table.bridge_jitter;
            Bridge bridge = bridge_at(line, table.bridges_d[i] * scale_ + shift);
            bridge.id = Id(fmt::format("r{}_{}", number, i));
            line.bridges.push_back(bridge);
        }
        return line;
    }

    /// The bridge at that distance from the centre, or at the river's nearer end.
    Bridge bridge_at(const WaterLine& river, double wanted) const {
        std::size_t end = 1;
        while (end + 1 < river.points.size() && river.points[end].distance(center()) < wanted) ++end;
        const Vec2 from = river.points[end - 1], to = river.points[end];
        const double start = from.distance(center());
        // Between points at 60 and 62 from the centre, a wanted 60.5 lies a quarter of the way
        // along. The 0.001 keeps the divisor positive where the river gets no further from the
        // centre.
        const double way = std::max(0.001, to.distance(center()) - start);
        const Vec2 p = from.lerp(to, math::clamp((wanted - start) / way, 0, 1));
        const Vec2 across = (to - from).normalised().normal() * Water::BANK;
        return {.p = p, .a = p + across, .b = p - across};
    }

    static void add_gaps(WaterLine& ridge, const WaterLine& river) {
        for (std::size_t i = 1; i < ridge.points.size(); ++i)
            for (std::size_t j = 1; j < river.points.size(); ++j)
                if (const auto gap = geometry::crossing(ridge.points[i - 1], ridge.points[i],
                                                        river.points[j - 1], river.points[j]))
                    ridge.gaps.push_back(*gap);
    }

    void add_sectors(std::span<const WaterLine> rivers) {
        for (const Sector& sector : rings_.sectors) {
            // Each sector gets two borders of its own, even where it meets a neighbour. It keeps
            // their places in the list, which stay right while the list grows.
            const std::size_t from = add_border(sector.a0, rivers);
            const std::size_t to = add_border(sector.a1, rivers);
            zones_.sectors.push_back({sector.race, from, to});
        }
    }

    /// A border follows the radial river of its angle, if there is one. Answers its place.
    std::size_t add_border(double degrees, std::span<const WaterLine> rivers) {
        // Only whole degrees are compared, and 360 counts as 0: 45.7 matches 45.
        const auto whole = [](double angle) { return math::to_int(angle) % 360; };
        for (std::size_t i = 0; i < rings_.radial.angles.size(); ++i) {
            if (whole(rings_.radial.angles[i]) != whole(degrees)) continue;
            std::vector<Vec2> river = rivers[i + 1].points;
            for (Vec2& point : river) point -= center();
            zones_.borders.emplace_back(river);
            return zones_.borders.size() - 1;
        }
        zones_.borders.emplace_back(degrees);
        return zones_.borders.size() - 1;
    }

    const RingTable& rings_;
    Random random_;
    const int size_;
    const double scale_;
    Zones zones_;
    std::vector<GateSpec> gates_;
};

}  // namespace

Terrain ring_map::terrain(const RingTable& rings, std::int64_t seed, int size) {
    return Builder(rings, seed, size).build();
}

// These are the plain radii without the waves; a ring may stray from its own by its noise times
// the scale.
ring_map::Radii ring_map::ring_r(const RingTable& rings, int size) {
    return {rings.throne.r * scale(size), rings.venets.r * scale(size), rings.ridge.r * scale(size)};
}
