#include "mapview/fog.h"

#include <algorithm>

namespace {

/// Larger maps get a picture of half the size.
constexpr int SHARP_SIDE = Kingdom::SIZE;
constexpr int NOISE_SIDE = 128;
constexpr Colour DARK{0.4F, 0.47F, 0.62F}, LIGHT{0.6F, 0.66F, 0.8F};
constexpr float ALPHA[] = {0.96F, 0.62F, 0.34F};  // by level
constexpr double CLEAR_WITHIN = 4, FOG_FROM = 5.5;

constexpr double smoothstep(double from, double to, double v) {
    const double t = math::clamp((v - from) / (to - from), 0, 1);
    return t * t * (3 - 2 * t);
}

}  // namespace

double fog_mask::share(const Fog& fog, Vec2 cell) {
    const int last = fog.side() - 1;
    struct Between {
        int low, high;
        double k;
    };
    const auto between = [&](double at) {
        const double in_chunks = at / fog.chunk() - 0.5, low = std::floor(in_chunks);
        const int place = static_cast<int>(low);
        return Between{std::clamp(place, 0, last), std::clamp(place + 1, 0, last), in_chunks - low};
    };
    const Between x = between(cell.x), y = between(cell.y);
    const auto hidden = [&](int column, int row) {
        return fog.is_open(row * fog.side() + column) ? 0.0 : 1.0;
    };
    return math::lerp(math::lerp(hidden(x.low, y.low), hidden(x.high, y.low), x.k),
                      math::lerp(hidden(x.low, y.high), hidden(x.high, y.high), x.k), y.k);
}

double fog_mask::density(double share, double noise) {
    return share == 0 ? 0 : smoothstep(0.42, 0.58, share + 0.24 * noise);
}

MapFog::MapFog(const MapStage& stage) : land(stage.land), item(&stage.layers.fog) {
    item.set_filter(Item::Filter::LINEAR);
}

void MapFog::set_clear_spots(std::vector<Vec2> spots) { clear_spots = std::move(spots); }

void MapFog::update(const MapFrame& frame) {
    const Fog& fog = land.game.fog;
    if (fog.side() == 0 || fog.chunk() <= 0) return;
    if (fog.size() != painted.size() || fog.chunk() != painted.chunk())
        paint_all();
    else if (frame.is_new && (fog != painted || clear_spots != painted_spots))
        paint_changes();
    item.set_tint(WHITE.with_alpha(ALPHA[frame.level]));
}

void MapFog::make_noise() {
    const Noise clouds{.seed = 5, .frequency = 0.11 / texels, .octaves = 3};
    noise.resize(std::size_t{NOISE_SIDE} * NOISE_SIDE);
    for (int y = 0; y < NOISE_SIDE; ++y)
        for (int x = 0; x < NOISE_SIDE; ++x)
            noise[static_cast<std::size_t>(y * NOISE_SIDE + x)] =
                static_cast<float>(clouds.tiled(x, y, NOISE_SIDE));
}

void MapFog::paint_all() {
    painted = land.game.fog;
    painted_spots = clear_spots;
    const int cells = painted.side() * painted.chunk();
    texels = land.kingdom.size() > SHARP_SIDE ? 0.5 : 1;
    make_noise();
    const int side = static_cast<int>(cells * texels);
    picture = Picture(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const float n = noise[static_cast<std::size_t>(y % NOISE_SIDE * NOISE_SIDE + x % NOISE_SIDE)];
            picture.at(x, y) = DARK.lerp(LIGHT, n / 2 + 0.5F).with_alpha(0).pixel();
        }
    for (int row = 0; row < painted.side(); ++row)
        for (int column = 0; column < painted.side(); ++column) paint(column, row);
    mask = Texture(picture);
    show();
}

void MapFog::paint_changes() {
    const Fog before = std::exchange(painted, land.game.fog);
    const std::vector<Vec2> spots_before = std::exchange(painted_spots, clear_spots);
    const int side = painted.side();
    for (int place = 0; place < painted.size(); ++place)
        if (painted.is_open(place) != before.is_open(place)) paint_around(place % side, place / side);
    const auto paint_spots = [&](const std::vector<Vec2>& some, const std::vector<Vec2>& others) {
        for (const Vec2 spot : some)
            if (std::ranges::find(others, spot) == others.end())
                paint_around(static_cast<int>(spot.x) / painted.chunk(),
                             static_cast<int>(spot.y) / painted.chunk());
    };
    paint_spots(painted_spots, spots_before);
    paint_spots(spots_before, painted_spots);
    show();
}

/// A chunk reaches half into those beside it.
void MapFog::paint_around(int column, int row) {
    const int last = painted.side() - 1;
    const int left = std::max(column - 1, 0), top = std::max(row - 1, 0);
    const int right = std::min(column + 1, last), bottom = std::min(row + 1, last);
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x) paint(x, y);
    const auto texel = [&](int chunks) { return static_cast<int>(chunks * painted.chunk() * texels); };
    const int x = texel(left), y = texel(top);
    if (x >= texel(right + 1) || y >= texel(bottom + 1)) return;
    mask.update(picture.part(x, y, texel(right + 1) - x, texel(bottom + 1) - y), x, y);
}

void MapFog::paint(int column, int row) {
    const int last = painted.side() - 1;
    int hidden = 0;
    for (const int dy : {-1, 0, 1})
        for (const int dx : {-1, 0, 1})
            hidden += !painted.is_open(std::clamp(row + dy, 0, last) * painted.side() +
                                       std::clamp(column + dx, 0, last));
    const bool is_even = hidden == 0 || (hidden == 9 && painted_spots.empty());
    const auto texel = [&](int chunks) { return static_cast<int>(chunks * painted.chunk() * texels); };
    for (int y = texel(row); y < texel(row + 1); ++y)
        for (int x = texel(column); x < texel(column + 1); ++x)
            picture.at(x, y).a = is_even ? (hidden == 0 ? 0 : 255) : opacity(x, y);
}

std::uint8_t MapFog::opacity(int x, int y) const {
    const Vec2 cell = Vec2{x + 0.5, y + 0.5} / texels;
    const float n = noise[static_cast<std::size_t>(y % NOISE_SIDE * NOISE_SIDE + x % NOISE_SIDE)];
    double density = fog_mask::density(fog_mask::share(painted, cell), n);
    for (const Vec2 spot : painted_spots)
        density *= smoothstep(CLEAR_WITHIN, FOG_FROM, (Vec2{1.0 * x, 1.0 * y} / texels).distance(spot));
    return static_cast<std::uint8_t>(255 * density);
}

/// Only where there is fog: all else would be painted for nothing.
void MapFog::show() {
    constexpr int FIELD = 8;  // chunks
    item.clear();
    const int side = painted.side();
    const auto is_clear = [&](int column, int row) {
        for (int y = std::max(row - 1, 0); y <= std::min(row + FIELD, side - 1); ++y)
            for (int x = std::max(column - 1, 0); x <= std::min(column + FIELD, side - 1); ++x)
                if (!painted.is_open(y * side + x)) return false;
        return true;
    };
    for (int row = 0; row < side; row += FIELD)
        for (int column = 0; column < side; column += FIELD) {
            if (is_clear(column, row)) continue;
            const Rect cells{1.0 * column * painted.chunk(), 1.0 * row * painted.chunk(),
                             1.0 * std::min(column + FIELD, side) * painted.chunk(),
                             1.0 * std::min(row + FIELD, side) * painted.chunk()};
            const auto times = [&](double k) {
                return Rect{cells.left * k, cells.top * k, cells.right * k, cells.bottom * k};
            };
            item.draw_texture_part(mask, times(land.tile), times(texels));
        }
}
