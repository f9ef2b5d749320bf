#include "paint/lying.h"

#include "paint/ground.h"

namespace paint {

namespace {

/// Where a point lies in its river: to the side of its middle and along it, in cells, and how it bends there.
struct Flow {
    float side = 0, along = 0, bend = 0, distance = 99;
    float own = 1;  ///< 0 where it meets another river
};

/// The rivers around a tile, in straight pieces.
class Reaches {
  public:
    explicit Reaches(const Tile& tile) {
        const Rect area = tile.area().grown(8);
        int number = 0;
        for (const WaterLine& river : tile.world.kingdom.terrain().rivers()) {
            ++number;
            const std::vector<Vec2>& points = river.points;
            const auto turn = [&](std::size_t at) {  // over some points, so that bends are smooth
                const std::size_t from = at < 4 ? 0 : at - 4, to = std::min(at + 4, points.size() - 1);
                return static_cast<float>(
                    (points[at] - points[from]).normalised().cross((points[to] - points[at]).normalised()));
            };
            float along = 0;
            for (std::size_t i = 1; i < points.size(); ++i) {
                const Vec2 a = points[i - 1], b = points[i];
                const float length = static_cast<float>(a.distance(b));
                if (Rect::around(a, b).overlaps(area))
                    reaches_.push_back({number, a, b, along, length, turn(i - 1), turn(i)});
                along += length;
            }
        }
    }

    Flow at(float x, float y) const {
        Flow best;
        int river = 0;
        float other = 99;
        for (const Reach& r : reaches_) {
            const Vec2 way = r.b - r.a, p = Vec2{x, y} - r.a;
            const float t = static_cast<float>(std::clamp(p.dot(way) / way.length_squared(), 0.0, 1.0));
            const float d = static_cast<float>((p - way * t).length());
            if (d >= best.distance) {
                if (r.river != river) other = std::min(other, d);
                continue;
            }
            if (r.river != river) other = best.distance;
            river = r.river;
            best = {way.cross(p) > 0 ? d : -d, r.along + t * r.length, mix(r.turn_a, r.turn_b, t), d};
        }
        best.own = smooth(0, 1.2f, other - best.distance);
        return best;
    }

  private:
    struct Reach {
        int river;
        Vec2 a, b;
        float along, length, turn_a, turn_b;
    };
    std::vector<Reach> reaches_;
};

void beach(Paint& p, const Spot& s, float x, float y, float inside) {
    const float ragged = inside + 0.12f * noise(x * 1.7f, y * 1.7f, 75, 2);
    p.lay(s.tone(Spot::LUSH) * 0.86f, 0.5f * smooth(0.8f, 0.1f, ragged) * smooth(0.2f, 0.8f, s[Spot::SHORE]));
    const float dune = noise((x + y) / 1.9f, (x - y) / 0.8f, 76, 2);
    p.lay(lit(rgb(216, 192, 138), 0.25f * dune),
          smooth(0.12f, -0.06f, ragged) * smooth(0.04f, 0.3f, s[Spot::SHORE]));
}

/// The edge of drifts, and an even white: light and shade on them are colours of the ground.
void snow(Paint& p, const Spot& s, float x, float y) {
    const float deep = snow_at(s, x, y) + 0.03f * noise(x * 0.9f, y * 1.3f, 87) - 0.05f -
                       0.4f * std::max(smooth(0.2f, 0.6f, s[Spot::WOOD]), s[Spot::SEAT]);
    p.lay(rgb(236, 242, 247), 0.6f * smooth(0, 0.025f, deep));
}

void path(Paint& p, const Spot& s, float x, float y) {
    const float d = s[Spot::PATH] + 0.10f * noise(x * 2.1f, y * 2.1f, 70, 3);
    const float half = 0.25f + 0.10f * noise(x / 2.4f, y / 2.4f, 71);
    const float wear = std::clamp(0.72f + 0.45f * noise(x / 1.7f, y / 1.7f, 72, 2), 0.25f, 1.f);
    const Tone soil = mix(s.tone(Spot::SOIL), rgb(214, 186, 132), 0.55f);
    p.lay(s.tone(Spot::SOIL) * 0.82f, 0.45f * wear * smooth(half + 0.26f, half - 0.05f, d));
    p.lay(soil * (1.02f + 0.10f * noise(x * 5, y * 5, 73)), 0.85f * wear * smooth(half, half - 0.14f, d));
}

/// Pools that wind between islands of moss; each has a dark rim of peat.
void swamp(Paint& p, const Spot& s, float x, float y) {
    // It ends before rock and where a river has its own bank.
    const float bend = noise(x / 3.6f, y / 2.9f, 86, 2);
    const float room =
        smooth(2.6f, 4.6f, s[Spot::RIDGE] + 1.6f * bend) * smooth(0.5f, 1.5f, s[Spot::SHORE] + 0.8f * bend);
    const float w = (s[Spot::SWAMP] + 0.22f * noise(x / 1.1f, y / 0.8f, 80, 3)) * room;
    const float pool = 0.62f * (noise(x / 5.2f, y / 3.1f, 81) + 0.30f * noise(x / 1.8f, y / 1.2f, 83, 2)) +
                       0.02f - 0.9f * smooth(0.75f, 0.3f, w);
    const Tone moss = mix(rgb(98, 116, 58), rgb(142, 146, 76),
                          smooth(-0.35f, 0.45f, noise(x / 0.7f, y / 0.4f, 82, 2) + 0.5f * s[Spot::LIGHT]));
    p.lay(moss, 0.78f * smooth(0.12f, 0.50f, w));
    p.lay(rgb(80, 78, 48), 0.60f * smooth(-0.08f, 0.02f, pool));
    const Tone deep = mix(rgb(80, 112, 98), rgb(48, 84, 88), smooth(0.03f, 0.30f, pool));
    p.lay(deep, smooth(0.00f, 0.05f, pool));
    // The sky lies on still water in flat strokes.
    const float sky = noise(x / 1.9f, y / 0.30f, 84, 2);
    p.lay(rgb(160, 190, 178), 0.45f * smooth(0.15f, 0.60f, sky) * smooth(0.05f, 0.16f, pool));
    const float weed = noise(x * 2.4f, y * 3.8f, 85);
    p.lay(rgb(142, 164, 70),
          0.85f * smooth(0.36f, 0.48f, weed) * smooth(0.02f, 0.06f, pool) * smooth(0.35f, 0.15f, pool));
}

void river(Paint& p, const Land& land, const Flow& f, float x, float y) {
    const Spot s = land.at(x, y);
    constexpr float STEP = 0.3f;
    const float nx = land.at(x + STEP, y, Spot::SHORE) - land.at(x - STEP, y, Spot::SHORE);
    const float ny = land.at(x, y + STEP, Spot::SHORE) - land.at(x, y - STEP, Spot::SHORE);
    const float size = std::max(0.2f, quick::length(nx, ny)), right = nx / size,
                down = ny / size;  // out of the water
    // 1 on the inner side of a bend, -1 on the outer one.
    const float inner = f.own * std::clamp(-3.f * f.bend * (f.side > 0 ? 1 : -1), -1.f, 1.f);
    const float e = s[Spot::SHORE];

    // Sand lies in bars, widest inside of bends; the bank behind the water shows its earth.
    const float bar =
        0.16f + 0.34f * std::max(0.f, noise(x / 3.1f, y / 3.1f, 91, 2)) + 0.42f * std::max(0.f, inner);
    const float ragged = e + 0.10f * noise(x * 2.4f, y * 2.4f, 92, 2);
    const float bluff = smooth(0.15f, 0.75f, -down) * smooth(0.55f, 0.25f, bar);
    const Tone sand = mix(s.tone(Spot::SOIL), rgb(222, 200, 146), 0.72f);
    p.lay(s.tone(Spot::LUSH) * 0.80f, 0.55f * smooth(bar + 0.55f, bar + 0.1f, ragged));
    p.lay(sand * (1.0f + 0.06f * noise(x * 6, y * 6, 93)),
          smooth(bar + 0.05f, bar - 0.06f, ragged) * (1 - bluff));
    p.lay(s.tone(Spot::SUN) * 1.08f,
          0.75f * bluff * smooth(0.34f, 0.26f, ragged) * smooth(0.16f, 0.24f, ragged));
    p.lay(mix(rgb(70, 52, 42), rgb(146, 112, 76), smooth(0.0f, 0.2f, e)),
          bluff * smooth(0.22f, 0.17f, ragged));
    p.lay(rgb(142, 122, 88), 0.75f * smooth(0.13f, 0.03f, e) * (1 - bluff));  // wet

    if (e > 0.03f) return;
    const float depth = -e - 0.35f * std::max(0.f, inner) + 0.10f * noise(x / 0.9f, y / 0.9f, 94, 2);
    Tone water = mix(rgb(142, 178, 146), rgb(74, 146, 152), smooth(0.02f, 0.34f, depth));
    water = mix(water, rgb(34, 96, 124), smooth(0.25f, 0.80f, depth));
    water = mix(water, rgb(24, 74, 108), smooth(0.70f, 1.25f, depth));
    // Strokes run with the current and curl a little.
    const float curl = 0.25f * noise(f.along / 2.5f, f.side, 95);
    const float stroke = f.own * noise(f.along / 2.1f, (f.side + curl) * 3.2f, 96, 2);
    water = water * (1 + 0.13f * stroke);
    water = mix(water, rgb(170, 214, 214),
                0.38f * f.own * smooth(0.46f, 0.80f, noise(f.along / 1.3f, (f.side + curl) * 6.5f, 97, 2)) *
                    smooth(0.1f, 0.4f, depth));
    // The left bank shades the water below it.
    water = mix(water, water * Tone{0.62f, 0.72f, 0.82f},
                0.7f * smooth(0.3f, -0.2f, -e - 0.25f) * smooth(0.1f, 0.7f, -right + 0.5f * -down));
    p.lay(water, smooth(0.03f, -0.02f, e));
    // Foam: a broken line along the banks, more where the current hits the outer side.
    const float line = std::abs(-e - 0.09f - 0.05f * noise(f.along * 1.2f, 0, 98));
    const float broken = noise(f.along * 0.9f, e * 2, 99, 2);
    p.lay(rgb(228, 240, 232),
          0.75f * smooth(0.05f, 0.01f, line) * smooth(0.15f - 0.7f * std::max(0.f, -inner), 0.45f, broken));
    const float wash = noise(f.along * 1.0f, (f.side + curl) * 5, 100, 2);
    p.lay(rgb(220, 238, 234),
          0.7f * std::max(0.f, -inner) * smooth(0.5f, 0.1f, -e) * smooth(0.1f, 0.5f, wash));
}

}  // namespace

void paint_lying(Tile& tile) {
    const Land& land = tile.land;
    const Reaches reaches(tile);
    for (int j = 0; j < tile.canvas.height; ++j)
        for (int i = 0; i < tile.canvas.width; ++i) {
            const float x = tile.x_of(i), y = tile.y_of(j);
            Paint& p = tile.canvas.at(i, j);
            if (land.at(x, y, Spot::SWAMP) > 0.04f) swamp(p, land.at(x, y), x, y);
            if (land.at(x, y, Spot::FROST) > 0.3f) snow(p, land.at(x, y), x, y);
            if (land.at(x, y, Spot::PATH) < 0.9f) path(p, land.at(x, y), x, y);
            if (land.at(x, y, Spot::SHORE) < 1.6f) river(p, land, reaches.at(x, y), x, y);
            if (const float inside = coast(tile.world, x, y); inside < 0.9f)
                beach(p, land.at(x, y), x, y, inside);
        }
}

float coast(const World& world, float x, float y) {
    const float edge = world.edge(x, y);
    return edge > 5 ? 5 : edge - 1.5f - 1.1f * noise(x / 7, y / 7, 74, 3);
}

}  // namespace paint
