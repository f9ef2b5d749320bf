#include "paint/rock.h"

#include "paint/sprites.h"

namespace paint {

namespace {

constexpr int MARGIN = Land::MARGIN;

/// Towards a shadow that something of that height throws.
struct Ray {
    int x, y;  ///< fine pixels
    float up;
};
std::vector<Ray> rays(int fine) {
    std::vector<Ray> rays;
    for (float k = 0.12f; k < 3.6f; k *= 1.32f)
        rays.push_back({static_cast<int>(SHADOW_RIGHT * k * static_cast<float>(fine)),
                        static_cast<int>(SHADOW_DOWN * k * static_cast<float>(fine)), k});
    return rays;
}

/// Whether something of that height, `dx` and `dy` from a summit, has a rib there: they run down and fork.
float rib(float dx, float dy, float d, float seed_x, float seed_y, int seed) {
    return 1 - 2 * std::abs(noise(dx / d * 1.2f + seed_x, dy / d * 1.2f + seed_y, seed, 2));
}

}  // namespace

Rock::Rock(Tile& tile) : tile_(tile), fine_(tile.px * TIMES) {
    const Rect area = tile.area().grown(MARGIN);
    for (const WaterLine& ridge : tile.world.kingdom.terrain().ridges())
        for (const Bridge& b : ridge.bridges)
            if (area.contains(b.p)) passes_.push_back(b);
    constexpr double SPURS = 12;  // they reach so far from where they begin
    for (const WaterLine& ridge : tile.world.rock) find_summits(ridge, area.grown(SPURS));
    sort_summits();
}

/// A ridge is a row of summits, no two alike, with lower ones on its flanks. It swells to a massif and sinks
/// to a saddle, and its crest wanders.
void Rock::find_summits(const WaterLine& ridge, const Rect& area) {
    constexpr double STEP = 2.3;
    double along = 0, next = 0;
    int number = 0;
    for (std::size_t i = 1; i < ridge.points.size(); ++i) {
        const Vec2 a = ridge.points[i - 1], b = ridge.points[i], way = (b - a).normalised();
        for (; next < along + a.distance(b); next += STEP, ++number) {
            const Vec2 p = a + way * (next - along);
            if (!area.contains(p)) continue;
            const auto luck = [&](int n) { return chance(number, n, 140); };
            const auto add = [&](double aside, double shift, float height, float radius, int n) {
                const Vec2 at = p + way.normal() * aside + way * shift;
                summits_.push_back(
                    {static_cast<float>(at.x), static_cast<float>(at.y), height, radius, 10 * number + n});
            };
            const float far = static_cast<float>(next);
            const float swell = smooth(-0.45f, 0.55f, noise(far / 17, 0.5f, 143, 2));
            const double wander = 1.1 * noise(far / 9, 0.5f, 144, 2);
            const float height =
                1.0f + 1.2f * luck(0) + 1.2f * swell + (number % 3 == 0 ? 0.5f + 1.8f * luck(1) * swell : 0);
            add(wander + 0.9 * (luck(2) - 0.5), 1.6 * (luck(3) - 0.5), height, 2.3f + 0.62f * height, 0);
            for (int side = -1; side <= 1; side += 2)
                if (luck(5 + side) < 0.35f + 0.5f * swell)
                    add(side * (1.9 + (1.6 + 1.6 * swell) * luck(8 + side)), 2 * (luck(11 + side) - 0.5),
                        0.6f + (0.7f + 0.9f * swell) * luck(14 + side), 1.3f + 1.2f * luck(17 + side),
                        2 + side);
            // Where nobody walks, spurs and lower peaks spread into the woods; elsewhere they are left out.
            for (int side = -1; side <= 1; side += 2) {
                if (luck(21 + side) > 0.10f + 0.55f * swell) continue;
                const float lean = luck(24 + side) - 0.5f;
                for (int n = 0; n < 3; ++n) {
                    const float out = static_cast<float>(n);
                    add(side * (2.6 + 1.9 * n), 1.8 * lean * n,
                        (1.5f + 1.3f * swell) * (1 - 0.22f * out) + 0.7f * luck(27 + n + 3 * side),
                        2.9f - 0.3f * out, 5 + n + (side > 0 ? 0 : 3));
                }
            }
        }
        along += a.distance(b);
    }
}

void Rock::sort_summits() {
    const int count = (tile_.side + 2 * MARGIN) / 2;
    near_ = Grid<std::vector<std::uint16_t>>(count, count);
    for (std::size_t n = 0; n < summits_.size(); ++n)
        for (int y = 0; y < count; ++y)
            for (int x = 0; x < count; ++x)
                if (quick::length(static_cast<float>(tile_.left - MARGIN + 2 * x + 1) - summits_[n].x,
                                  static_cast<float>(tile_.top - MARGIN + 2 * y + 1) - summits_[n].y) <
                    summits_[n].radius + 1.5f)
                    near_.at(x, y).push_back(static_cast<std::uint16_t>(n));
}

float Rock::height_at(float x, float y) const {
    const float wall = tile_.land.at(x, y, Spot::RIDGE), field = tile_.land.at(x, y, Spot::ROCKS);
    float h = wall < 9 ? ridge_height(x, y, wall) : 0;
    if (field > 0.2f)
        h = std::max(h, smooth(0.25f, 0.8f, field) * outcrop(x, y) *
                            smooth(0.2f, 1.2f, tile_.land.at(x, y, Spot::SHORE)));
    return std::max(0.f, h - 0.10f);
}

float Rock::ridge_height(float x, float y, float wall) const {
    // It spreads where nobody can walk, and stays narrow beside open land.
    const float cover = tile_.land.at(x, y, Spot::WOOD) + tile_.land.at(x, y, Spot::ROCKS);
    const float crest =
        tile_.land.at(x + 1.5f * noise(x / 5, y / 5, 145, 2), y + 1.5f * noise(x / 5, y / 5, 147, 2),
                      Spot::RIDGE);  // it winds within that band
    float room =
        std::max(smooth(2.5f, 1.7f, wall) * smooth(2.3f, 1.3f, crest), 0.9f * smooth(0.45f, 0.95f, cover));
    room *= smooth(0.8f, 3.2f, tile_.land.at(x, y, Spot::SHORE));
    for (const Bridge& pass : passes_)
        room *= smooth(1.5f, 3.4f, static_cast<float>(pass.p.distance({x, y})));
    if (room <= 0) return 0;

    const float wx = x + 0.45f * noise(x / 1.6f, y / 1.6f, 110, 2),
                wy = y + 0.45f * noise(x / 1.6f, y / 1.6f, 112, 2);
    const float fold = 1 - 2 * std::abs(noise(wx / 2.1f, wy / 2.1f, 114, 2));
    float h = 0;
    for (const std::uint16_t n :
         near_.near(static_cast<int>((x - static_cast<float>(tile_.left - MARGIN)) / 2),
                    static_cast<int>((y - static_cast<float>(tile_.top - MARGIN)) / 2))) {
        const Summit& top = summits_[n];
        const float dx = wx - top.x, dy = wy - top.y, d = quick::length(dx, dy) + 0.001f,
                    fall = 1 - d / top.radius;
        if (fall <= 0 || top.height * fall < h * 0.7f) continue;
        const float ribs = rib(dx, dy, d, 9.7f * static_cast<float>(top.seed), 0.4f * d, 141);
        h = std::max(h, top.height * quick::power(fall, 1.25f) *
                            (0.88f + (0.22f * ribs + 0.20f * fold) * smooth(0.f, 0.35f, 1 - fall)));
    }
    h = 0.85f * h + smooth(3.1f, 0.6f, crest + 0.5f * fold) * (0.75f + 0.25f * fold);  // one body below all
    const float crag = 1 - 2 * std::abs(noise(wx / 0.62f, wy / 0.62f, 115, 2));
    h += 0.11f * crag * smooth(0.3f, 1.2f, h);
    h += 0.035f * quick::sin(11 * h + 4 * noise(x / 2, y / 2, 117)) * smooth(0.8f, 1.6f, h);  // strata
    return h * room;
}

/// Crags of any size in groups, with gaps between them.
float Rock::outcrop(float x, float y) const {
    constexpr float STEP = 1.7f;
    const float wx = x + 0.30f * noise(x / 0.9f, y / 0.9f, 116, 2),
                wy = y + 0.30f * noise(x / 0.9f, y / 0.9f, 119, 2);
    const int cx = whole(wx / STEP), cy = whole(wy / STEP);
    float h = 0;
    for (int b = cy - 1; b <= cy + 1; ++b)
        for (int a = cx - 1; a <= cx + 1; ++a) {
            const float u = static_cast<float>(a), v = static_cast<float>(b), luck = chance(a, b, 152);
            const float height = (0.25f + 2.1f * luck * luck) *
                                 smooth(-0.45f, 0.35f, noise(u / 3.1f + 0.5f, v / 2.3f + 0.5f, 118));
            if (height < 0.5f) continue;  // it would lie there like a starfish
            const float dx = wx - (u + chance(a, b, 153)) * STEP, dy = wy - (v + chance(a, b, 154)) * STEP,
                        d = quick::length(dx, dy) + 0.001f, fall = 1 - d / (0.65f + 0.55f * height);
            if (fall <= 0 || 1.2f * height < h) continue;
            h = std::max(h, height * std::min(1.f, 1.25f * quick::power(fall, 0.8f)) *
                                (0.92f + 0.14f * rib(dx, dy, d, 9.7f * u, 3.3f * v + 0.5f * d, 155) *
                                             smooth(0.f, 0.35f, 1 - fall)));
        }
    return h;
}

/// Whether there is rock in a cell.
bool Rock::can_rise(int x, int y) const {
    const float u = static_cast<float>(x), v = static_cast<float>(y);
    if (tile_.land.at(u + 0.5f, v + 0.5f, Spot::RIDGE) < 9.8f) return true;
    for (int n = 0; n < 25; ++n)
        if (tile_.land.at(u + 0.25f * static_cast<float>(n % 5), v + 0.25f * static_cast<float>(n / 5),
                          Spot::ROCKS) > 0.2f)
            return true;
    return false;
}

void Rock::raise() {
    const int w = tile_.side * fine_, rows = (tile_.side + BELOW) * fine_;
    // Rock to the left and above throws its shadow into the tile. Most cells have none.
    Grid<float> high(w + 2 * EDGE * fine_, UP * fine_ + rows + EDGE * fine_);
    Grid<std::uint8_t> near_rock(high.width / fine_, high.height / fine_);
    bool is_any = false;
    for (int v = 0; v < near_rock.height; ++v)
        for (int u = 0; u < near_rock.width; ++u) {
            const int x = tile_.left + u - EDGE, y = tile_.top + v - UP;
            if (!can_rise(x, y)) continue;
            is_any = true;
            for (int j = 0; j < fine_; ++j)
                for (int i = 0; i < fine_; ++i)
                    high.at(u * fine_ + i, v * fine_ + j) =
                        height_at(static_cast<float>(x) + cells(i), static_cast<float>(y) + cells(j));
            for (int b = v; b <= std::min(v + 2, near_rock.height - 1); ++b)
                for (int a = u; a <= std::min(u + 3, near_rock.width - 1); ++a) near_rock.at(a, b) = 1;
        }
    if (!is_any) return;
    chisel(high);

    const auto shaded = [&high, rays = rays(fine_)](int i, int j, float base) {
        float dark = 0;
        for (const Ray& ray : rays) {
            const float over = high.near(i - ray.x, j - ray.y) - base - ray.up;
            if (over > -0.02f) dark = std::max(dark, smooth(-0.02f, 0.16f + 0.05f * ray.up, over));
        }
        return dark;
    };
    for (int j = 0; j < tile_.shade.height; ++j)
        for (int i = 0; i < tile_.shade.width; ++i)
            if (near_rock.at(i / tile_.px + EDGE, j / tile_.px + UP))
                tile_.shade.at(i, j) = shaded(EDGE * fine_ + i * TIMES, UP * fine_ + j * TIMES, 0.02f);

    // From the front to the back: each point is lifted by its height, and what is before it covers it.
    Canvas big(w, tile_.side * fine_);
    Grid<float> feet(w, tile_.side * fine_, Tile::NOTHING);
    std::vector<float> above(static_cast<std::size_t>(w), static_cast<float>(rows));  // all below is painted
    for (int j = rows - 1; j >= 0; --j)
        for (int i = 0; i < w; ++i) {
            float& edge = above[static_cast<std::size_t>(i)];
            const int u = i + EDGE * fine_, v = j + UP * fine_;
            const float h = high.at(u, v), screen = static_cast<float>(j) - h * static_cast<float>(fine_);
            if (screen >= edge) continue;
            const int from = std::max(0, static_cast<int>(std::ceil(screen))),
                      to = std::min(static_cast<int>(std::ceil(edge)), big.height);
            edge = screen;
            if (h <= 0.005f || from >= to) continue;
            const Paint paint = colour(high, u, v, h, shaded(u, v, h));
            for (int y = from; y < to; ++y) big.at(i, y) = paint, feet.at(i, y) = cells(j);
        }
    seen_ = shrink(big, TIMES);
    for (int j = 0; j < seen_.height; ++j)
        for (int i = 0; i < seen_.width; ++i)
            if (seen_.at(i, j).a > 0.5f) tile_.foot.at(i, j) = feet.at(i * TIMES, j * TIMES);
}

void Rock::lay() {
    for (std::size_t n = 0; n < seen_.cells.size(); ++n)
        if (seen_.cells[n].a > 0) tile_.canvas.cells[n].lay(seen_.cells[n]);
}

/// Rock breaks in flat faces: each piece takes the slope at its middle.
void Rock::chisel(Grid<float>& high) const {
    constexpr int PIECE = 15, D = 5;  // fine pixels
    const Grid<float> soft = high;
    const int x0 = (tile_.left - EDGE) * fine_,
              y0 = (tile_.top - UP) * fine_;  // pieces go on in the next tile
    for (int j = 0; j < high.height; ++j)
        for (int i = 0; i < high.width; ++i) {
            const float h = soft.at(i, j);
            if (h < 0.25f) continue;
            const int u = x0 + i, v = y0 + j, cx = u / PIECE, cy = v / PIECE;
            float nearest = 1e9f;
            int px = 0, py = 0;
            for (int b = cy - 1; b <= cy + 1; ++b)
                for (int a = cx - 1; a <= cx + 1; ++a) {
                    const int x = static_cast<int>((static_cast<float>(a) + chance(a, b, 150)) * PIECE),
                              y = static_cast<int>((static_cast<float>(b) + chance(a, b, 151)) * PIECE);
                    const float dx = static_cast<float>(x - u), dy = static_cast<float>(y - v),
                                d = dx * dx + 0.5f * dy * dy;  // tall pieces
                    if (d < nearest) nearest = d, px = x - x0, py = y - y0;
                }
            const float dx = (soft.near(px + D, py) - soft.near(px - D, py)) / (2 * D),
                        dy = (soft.near(px, py + D) - soft.near(px, py - D)) / (2 * D);
            const float flat =
                soft.near(px, py) + dx * static_cast<float>(i - px) + dy * static_cast<float>(j - py);
            high.at(i, j) = std::max(0.f, mix(h, flat, 0.85f * smooth(0.25f, 0.8f, h)));
        }
}

Paint Rock::colour(const Grid<float>& high, int i, int j, float h, float dark) const {
    constexpr int D = 2;
    const float step = static_cast<float>(fine_) / (2 * D),
                dx = (high.near(i + D, j) - high.near(i - D, j)) * step,
                dy = (high.near(i, j + D) - high.near(i, j - D)) * step;
    const float size = std::sqrt(dx * dx + dy * dy + 1), up = 1 / size;
    const float x = static_cast<float>(tile_.left - EDGE) + cells(i),
                y = static_cast<float>(tile_.top - UP) + cells(j);
    float light = (0.86f * dx - 0.02f * dy + 0.54f) / size;  // from the left and above
    light = mix(light, std::min(light, 0.02f), 0.7f * dark);
    const float layer = noise(x / 2, h * 3.5f + 0.4f * noise(x, y, 121), 120, 2);  // strata
    const float value = std::clamp(0.27f + 0.68f * light + 0.06f * layer, 0.f, 1.f);
    constexpr Ramp STONE{rgb(58, 60, 92), rgb(104, 98, 114), rgb(176, 158, 138), rgb(238, 224, 194)};
    const Spot s = tile_.land.at(x, y);
    // Rock takes some colour from the soil: dark in the ash, red in the gullies.
    Tone c = STONE.at(value) * mix(Tone{1, 1, 1}, s.tone(Spot::SOIL) * 1.9f, 0.22f);
    // Grass and moss climb where it is gentle, snow lies on what is high.
    const float green = smooth(0.34f, 0.58f, up + 0.25f * noise(x * 1.5f, y * 1.5f, 122, 2)) *
                        smooth(1.9f, 0.9f, h + 0.3f * noise(x, y, 125)) *
                        (1 - 0.75f * smooth(0.1f, 0.5f, s[Spot::ROCKS]));
    c = mix(c, lit(mix(s.tone(Spot::LUSH), s.tone(Spot::SUN), 0.35f), 1.6f * (light - 0.55f)), 0.85f * green);
    const float snow =
        smooth(2.9f, 3.3f, h + 0.6f * noise(x * 1.3f, y * 1.3f, 123)) * smooth(0.12f, 0.35f, up);
    c = mix(c, mix(rgb(158, 176, 212), rgb(252, 252, 248), smooth(0.2f, 0.6f, light)), snow);
    // It grows out of the ground: no edge where it is low.
    const float alpha = smooth(0.0f, 0.22f, h + 0.08f * noise(x * 3, y * 3, 124));
    return {c * alpha, alpha};
}

}  // namespace paint
