#include "mapview/fog.h"

#include <algorithm>

#include "base/clock.h"
#include "base/smoothstep.h"
#include "mapview/trials.h"

namespace {

/// Larger maps get a picture of half the size.
constexpr int SHARP_SIDE = Kingdom::SIZE;
constexpr int NOISE_SIDE = 128;
constexpr Colour DARK{0.4F, 0.47F, 0.62F}, LIGHT{0.6F, 0.66F, 0.8F};
constexpr float ALPHA[] = {0.96F, 0.62F, 0.34F};  // by level
constexpr double CLEAR_WITHIN = 4, FOG_FROM = 5.5;
/// The picture goes on for so many chunks around the land.
constexpr int AROUND = 1;

constexpr std::size_t tile_place(int x, int y) {
    return static_cast<std::size_t>(y % NOISE_SIDE * NOISE_SIDE + x % NOISE_SIDE);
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
    return share == 0 ? 0 : math::smoothstep(0.42, 0.58, share + 0.24 * noise);
}

double fog_mask::over_sea(double distance, double noise) {
    constexpr double REACH = 6, UNEVEN = 0.2;  // in cells; and as a share of it
    return math::smoothstep(REACH, 0, distance * (1 + UNEVEN * noise));
}

MapFog::MapFog(const MapStage& stage) : land(stage.land), trials(stage.trials), item(&stage.layers.fog) {
    item.set_filter(Item::Filter::LINEAR);
    paint_all();  // while the player still waits for his land
}

void MapFog::update(const MapFrame& frame) {
    const Fog& fog = land.game.fog;
    if (fog.side() == 0 || fog.chunk() <= 0) return;
    if (fog.size() != painted.size() || fog.chunk() != painted.chunk())
        paint_all();
    else if (frame.is_new && (fog != painted || frame.fields != clear))
        paint_changes(frame.fields);
    item.set_tint(WHITE.with_alpha(ALPHA[frame.level]));
}

void MapFog::make_noise() {
    const Noise clouds{.seed = 5, .frequency = 0.11 / texels, .octaves = 3};
    noise.clear();
    colours.clear();
    for (int y = 0; y < NOISE_SIDE; ++y)
        for (int x = 0; x < NOISE_SIDE; ++x) {
            const auto n = static_cast<float>(clouds.tiled(x, y, NOISE_SIDE));
            noise.push_back(n);
            colours.push_back(DARK.lerp(LIGHT, n / 2 + 0.5F).pixel());
        }
}

void MapFog::paint_all() {
    const double start = clocks::steady();
    painted = land.game.fog;
    clear.clear();
    if (painted.side() == 0 || painted.chunk() <= 0) return;
    texels = land.kingdom.size() > SHARP_SIDE ? 0.5 : 1;
    make_noise();
    const int end = painted.side() + AROUND;
    mask = Texture(paint({-AROUND, -AROUND, end, end}));
    show();
    tell(true, start);
}

void MapFog::paint_changes(std::span<const Vec2> fields) {
    const double start = clocks::steady();
    const Fog before = std::exchange(painted, land.game.fog);
    const std::vector<Vec2> clear_before = std::exchange(clear, {fields.begin(), fields.end()});
    for (int place = 0; place < painted.size(); ++place)
        if (painted.is_open(place) != before.is_open(place)) paint_around(place);
    const auto paint_fields = [&](const std::vector<Vec2>& some, const std::vector<Vec2>& others) {
        for (const Vec2 field : some)
            if (std::ranges::find(others, field) == others.end()) paint_around(painted.place_of(field));
    };
    paint_fields(clear, clear_before);
    paint_fields(clear_before, clear);
    show();
    tell(false, start);
}

void MapFog::tell(bool all, double start) const {
    if (trials.fog_painted) trials.fog_painted(mask.width(), mask.height(), all, clocks::steady() - start);
}

int MapFog::texel(int chunk) const { return static_cast<int>((chunk + AROUND) * painted.chunk() * texels); }

/// A chunk reaches half into those beside it.
void MapFog::paint_around(int place) {
    const int column = place % painted.side(), row = place / painted.side();
    const Chunks around{column - 1, row - 1, column + 2, row + 2};
    mask.update(paint(around), texel(around.left), texel(around.top));
}

Picture MapFog::paint(const Chunks& chunks) const {
    const int last = painted.side() - 1;
    const int left = texel(chunks.left), top = texel(chunks.top);
    Picture part(texel(chunks.right) - left, texel(chunks.bottom) - top);
    for (int row = chunks.top; row < chunks.bottom; ++row)
        for (int column = chunks.left; column < chunks.right; ++column) {
            int hidden = 0;
            for (const int dy : {-1, 0, 1})
                for (const int dx : {-1, 0, 1})
                    hidden += !painted.is_open(std::clamp(row + dy, 0, last) * painted.side() +
                                               std::clamp(column + dx, 0, last));
            if (hidden == 0) continue;
            const bool is_land = std::min(column, row) >= 0 && std::max(column, row) < last;
            const bool is_even = is_land && hidden == 9 && clear.empty();
            for (int y = texel(row); y < texel(row + 1); ++y)
                for (int x = texel(column); x < texel(column + 1); ++x) {
                    Pixel pixel = colours[tile_place(x, y)];
                    if (!is_even) pixel.a = opacity(x, y);
                    part.at(x - left, y - top) = pixel;
                }
        }
    return part;
}

std::uint8_t MapFog::opacity(int x, int y) const {
    const double before = AROUND * painted.chunk(), size = land.kingdom.size();
    const Vec2 cell = Vec2{x + 0.5, y + 0.5} / texels - Vec2{before, before};
    const Vec2 on_land{std::clamp(cell.x, 0.0, size), std::clamp(cell.y, 0.0, size)};
    const float n = noise[tile_place(x, y)];
    double density =
        fog_mask::density(fog_mask::share(painted, cell), n) * fog_mask::over_sea(cell.distance(on_land), n);
    for (const Vec2 field : clear) density *= math::smoothstep(CLEAR_WITHIN, FOG_FROM, cell.distance(field));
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
    const double chunk = painted.chunk() * land.tile;
    for (int row = -AROUND; row < side + AROUND; row += FIELD)
        for (int column = -AROUND; column < side + AROUND; column += FIELD) {
            if (is_clear(column, row)) continue;
            const int right = std::min(column + FIELD, side + AROUND),
                      bottom = std::min(row + FIELD, side + AROUND);
            item.draw_texture_part(
                mask, {column * chunk, row * chunk, right * chunk, bottom * chunk},
                {1.0 * texel(column), 1.0 * texel(row), 1.0 * texel(right), 1.0 * texel(bottom)});
        }
}
