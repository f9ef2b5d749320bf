#include "paint/land.h"

#include "paint/palette.h"
#include "paint/paths.h"
#include "paint/shore.h"
#include "paint/surface.h"

namespace paint {

namespace {

constexpr int TONES = Spot::COUNT - Spot::SUN;

/// The colours around a point. Lands reach into each other in tongues: their border is looked up where noise
/// has pushed it, little and much.
std::array<float, TONES> tones_at(const Terrain& terrain, float x, float y) {
    constexpr float FAR[] = {2, 6, 12, 20, 32, 48};
    const float scale = std::min(1.f, static_cast<float>(terrain.size()) / 800);
    std::array<float, TONES> sum{};
    for (int n = 0; n < std::ssize(FAR); ++n) {
        const float far = FAR[n] * scale, wide = 7 + far;
        const Palette p = palette_of(terrain, {x + far * noise(x / wide, y / wide, 20 + n, 2),
                                               y + far * noise(x / wide, y / wide, 30 + n, 2)});
        const float v[] = {p.sun.r,  p.sun.g,   p.sun.b,   p.lush.r,  p.lush.g, p.lush.b, p.soil.r,  p.soil.g,
                           p.soil.b, p.bloom.r, p.bloom.g, p.bloom.b, p.blooms, p.frost,  p.parched, p.stony};
        for (std::size_t k = 0; k < sum.size(); ++k) sum[k] += v[k] / std::size(FAR);
    }
    return sum;
}

/// Rolling meadows, valleys along rivers, foothills along ridges.
float height_at(float x, float y, float river, float ridge) {
    // Seen from the front, hills are broader than deep. A crest is a sharp line between light and shade,
    // the hollow beyond it a soft one. Two sizes together, as one alone is 0 at every corner of its grid.
    // Grids that lie askew and bent show no rows.
    const float u = 0.94f * x + 0.34f * y + 9 * noise(x / 47, y / 41, 97, 2),
                v = 0.94f * y - 0.34f * x + 9 * noise(x / 43, y / 37, 98, 2);
    const auto crest = [&](float wide, float deep, int seed) {
        const float n = noise(u / wide + 0.15f * noise(x / 9, y / 6, seed + 1), v / deep, seed) +
                        0.6f * noise(u / wide / 1.7f + 5.3f, v / deep / 1.6f + 2.9f, seed + 3);
        return -std::sqrt(n * n + 0.004f);
    };
    const float calm = smooth(-0.25f, 0.45f, noise(x / 38, y / 27, 10));  // some land is flat
    const float foot = quick::exp(-ridge * ridge / 50);
    return 2.6f * noise(u / 37, v / 24, 11) + 4.6f * calm * crest(36, 20, 12) +
           0.36f * (noise(u / 9, v / 5, 14) + 0.7f * noise(u / 6.1f + 0.5f, v / 3.7f + 0.5f, 13)) -
           0.9f * quick::exp(-river * river / 30) + foot * (1.5f + 0.8f * noise(x / 4.5f, y / 4.5f, 14));
}

/// Worn ground below the feet of what stands there, which is the lower half of its picture.
float seat(const std::vector<Vec2>& seats, float x, float y) {
    float most = 0;
    for (const Vec2 seat : seats) {
        const float dx = (x - static_cast<float>(seat.x)) / 3.6f,
                    dy = (y - static_cast<float>(seat.y) - 1.5f) / 2.2f;
        const float d = quick::length(dx, dy) + 0.22f * noise(x / 1.5f, y / 1.1f, 95, 2);
        most = std::max(most, smooth(1.1f, 0.55f, d));
    }
    return most;
}

/// The throne stands on a hill of two steps.
float throne_hill(const World& world, float x, float y) {
    if (world.kingdom.terrain().zones.zone_of({x, y}) != THRONE) return 0;
    const float wall =
        static_cast<float>(world.walls.river_dist({x, y}, 70)) + 5 * noise(x / 14, y / 14, 96, 2);
    return 5 * smooth(3, 18, wall) + 5 * smooth(36, 52, wall);
}

std::vector<WaterLine> ridges_of(const Terrain& terrain, bool are_walls) {
    std::vector<WaterLine> lines;
    for (const WaterLine& line : terrain.ridges())
        if (line.wall == are_walls) lines.push_back(line);
    return lines;
}

}  // namespace

World::World(const Kingdom& of)
    : kingdom(of),
      rivers(of.terrain().rivers()),
      ridges(ridges_of(of.terrain(), false)),
      walls(ridges_of(of.terrain(), true)),
      paths(make_paths(of)),
      rock(ridges_of(of.terrain(), false)),
      has_bridges(of.size() > 2 * Kingdom::SIZE) {
    for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy, ObjectKind::boss, ObjectKind::ai})
        for (const MapObject* const object : of.objects.of(kind)) seats.push_back(object->at());
}

Land::Land(const World& world, int left, int top, int side)
    : left_(left - MARGIN),
      top_(top - MARGIN),
      spots_((side + 2 * MARGIN) * FINE + 1, (side + 2 * MARGIN) * FINE + 1) {
    const Terrain& terrain = world.kingdom.terrain();
    const FieldMask* const forest = world.kingdom.forest();
    constexpr int AROUND = 4;  // cells more, for the blur
    const int count = side + 2 * (MARGIN + AROUND), x0 = left_ - AROUND, y0 = top_ - AROUND;

    Grid<float> wood(count, count), swamp = wood, rocks = wood;
    std::array<Grid<float>, TONES> tones;
    tones.fill(wood);
    for (int j = 0; j < count; ++j)
        for (int i = 0; i < count; ++i) {
            const Vec2 cell{1.0 * (x0 + i), 1.0 * (y0 + j)};
            const FieldMask::Kind kind = forest ? forest->kind_at(cell) : FieldMask::FIELD;
            wood.at(i, j) = kind == FieldMask::FOREST;
            swamp.at(i, j) = kind == FieldMask::SWAMP;
            rocks.at(i, j) = kind == FieldMask::ROCKS;
            const std::array<float, TONES> here =
                tones_at(terrain, static_cast<float>(cell.x), static_cast<float>(cell.y));
            for (std::size_t k = 0; k < here.size(); ++k) tones[k].at(i, j) = here[k];
        }
    const Grid<float> canopy = blurred(wood, 1, 3);
    std::vector<Vec2> seats;
    for (const Vec2 seat : world.seats)
        if (Rect::sized(x0, y0, count, count).grown(6).contains(seat)) seats.push_back(seat);

    const bool is_near_throne = terrain.zones.center.distance({left_ + side / 2.0, top_ + side / 2.0}) < 150;
    const Shores shores(world, left_, top_, side + 2 * MARGIN);
    for (int j = 0; j < spots_.height; ++j)
        for (int i = 0; i < spots_.width; ++i) {
            const float x = static_cast<float>(left_) + static_cast<float>(i) / FINE,
                        y = static_cast<float>(top_) + static_cast<float>(j) / FINE;
            const float u = x - static_cast<float>(x0), v = y - static_cast<float>(y0);
            Spot& s = spots_.at(i, j);
            s[Spot::RIVER] = shores.lines.at(i, j);
            s[Spot::SHORE] = shores.edges.at(i, j);
            s[Spot::RIDGE] = static_cast<float>(world.ridges.river_dist({x, y}, 20));
            const float stray = 1.1f * smooth(2.5f, 7, s[Spot::RIVER]);  // nobody walks straight
            s[Spot::PATH] = static_cast<float>(world.paths.river_dist(
                {x + stray * noise(x / 6, y / 6, 15, 2), y + stray * noise(x / 6, y / 6, 17, 2)}, 4));
            s[Spot::WOOD] = spline(wood, u, v);
            s[Spot::SWAMP] = spline(swamp, u, v);
            s[Spot::ROCKS] = spline(rocks, u, v);
            s[Spot::CANOPY] = spline(canopy, u, v);
            s[Spot::SEAT] = seat(seats, x, y);
            s[Spot::HEIGHT] = height_at(x, y, s[Spot::RIVER], s[Spot::RIDGE]);
            if (is_near_throne) s[Spot::HEIGHT] += throne_hill(world, x, y);
            for (int k = 0; k < TONES; ++k)
                s[Spot::SUN + k] = spline(tones[static_cast<std::size_t>(k)], u, v);
        }
    // Light comes from the upper left: the game's shadows fall to the lower right on painted ground.
    for (int j = 0; j < spots_.height; ++j)
        for (int i = 0; i < spots_.width; ++i) {
            const auto h = [&](int dx, int dy) { return spots_.near(i + dx, j + dy)[Spot::HEIGHT]; };
            const float dx = (h(2, 0) - h(-2, 0)) * FINE / 4, dy = (h(0, 2) - h(0, -2)) * FINE / 4;
            spots_.at(i, j)[Spot::LIGHT] = quick::tanh(2.6f * (0.9f * dx + 0.3f * dy));
        }
}

namespace {

/// The four samples around a point, and how much each counts.
struct Corners {
    int i, j;
    float fx, fy;
    Corners(const Grid<Spot>& spots, float u, float v)
        : i(std::clamp(static_cast<int>(u), 0, spots.width - 2)),
          j(std::clamp(static_cast<int>(v), 0, spots.height - 2)),
          fx(std::clamp(u - static_cast<float>(i), 0.f, 1.f)),
          fy(std::clamp(v - static_cast<float>(j), 0.f, 1.f)) {}
};

}  // namespace

Spot Land::at(float x, float y) const {
    const Corners at(spots_, (x - static_cast<float>(left_)) * FINE, (y - static_cast<float>(top_)) * FINE);
    const float k[4] = {(1 - at.fx) * (1 - at.fy), at.fx * (1 - at.fy), (1 - at.fx) * at.fy, at.fx * at.fy};
    const Spot &a = spots_.at(at.i, at.j), &b = spots_.at(at.i + 1, at.j), &c = spots_.at(at.i, at.j + 1),
               &d = spots_.at(at.i + 1, at.j + 1);
    Spot s;
    for (int n = 0; n < Spot::COUNT; ++n) s[n] = a[n] * k[0] + b[n] * k[1] + c[n] * k[2] + d[n] * k[3];
    return s;
}

float Land::at(float x, float y, int what) const {
    const Corners at(spots_, (x - static_cast<float>(left_)) * FINE, (y - static_cast<float>(top_)) * FINE);
    return mix(mix(spots_.at(at.i, at.j)[what], spots_.at(at.i + 1, at.j)[what], at.fx),
               mix(spots_.at(at.i, at.j + 1)[what], spots_.at(at.i + 1, at.j + 1)[what], at.fx), at.fy);
}

}  // namespace paint
