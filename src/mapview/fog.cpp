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

MapFog::MapFog(const MapStage& stage) : land_(stage.land), trials_(stage.trials), item_(&stage.layers.fog) {
    item_.set_filter(Item::Filter::LINEAR);
    paint_all();  // while the player still waits for his land
}

void MapFog::update(const MapFrame& frame) {
    const Fog& fog = land_.game.fog;
    if (fog.side() == 0 || fog.chunk() <= 0) return;
    if (fog.size() != painted_.size() || fog.chunk() != painted_.chunk())
        paint_all();
    else if (frame.is_new && (fog != painted_ || frame.fields != clear_))
        paint_changes(frame.fields);
    item_.set_tint(WHITE.with_alpha(ALPHA[frame.level]));
}

void MapFog::make_noise() {
    const Noise clouds{.seed = 5, .frequency = 0.11 / texels_, .octaves = 3};
    noise_.clear();
    colours_.clear();
    for (int y = 0; y < NOISE_SIDE; ++y)
        for (int x = 0; x < NOISE_SIDE; ++x) {
            const auto n = static_cast<float>(clouds.tiled(x, y, NOISE_SIDE));
            noise_.push_back(n);
            colours_.push_back(DARK.lerp(LIGHT, n / 2 + 0.5F).pixel());
        }
}

void MapFog::paint_all() {
    const double start = clocks::steady();
    painted_ = land_.game.fog;
    clear_.clear();
    if (painted_.side() == 0 || painted_.chunk() <= 0) return;
    texels_ = land_.kingdom.size() > SHARP_SIDE ? 0.5 : 1;
    make_noise();
    const int end = painted_.side() + AROUND;
    mask_ = Texture(paint({-AROUND, -AROUND, end, end}));
    show();
    tell(true, start);
}

void MapFog::paint_changes(std::span<const Vec2> fields) {
    const double start = clocks::steady();
    const Fog before = std::exchange(painted_, land_.game.fog);
    const std::vector<Vec2> clear_before = std::exchange(clear_, {fields.begin(), fields.end()});
    for (int place = 0; place < painted_.size(); ++place)
        if (painted_.is_open(place) != before.is_open(place)) paint_around(place);
    const auto paint_fields = [&](const std::vector<Vec2>& some, const std::vector<Vec2>& others) {
        for (const Vec2 field : some)
            if (std::ranges::find(others, field) == others.end()) paint_around(painted_.place_of(field));
    };
    paint_fields(clear_, clear_before);
    paint_fields(clear_before, clear_);
    show();
    tell(false, start);
}

void MapFog::tell(bool all, double start) const {
    if (trials_.fog_painted)
        trials_.fog_painted(mask_.width(), mask_.height(), all, clocks::steady() - start);
}

int MapFog::texel(int chunk) const { return static_cast<int>((chunk + AROUND) * painted_.chunk() * texels_); }

/// A chunk reaches half into those beside it.
void MapFog::paint_around(int place) {
    const int column = place % painted_.side(), row = place / painted_.side();
    const Chunks around{column - 1, row - 1, column + 2, row + 2};
    mask_.update(paint(around), texel(around.left), texel(around.top));
}

Picture MapFog::paint(const Chunks& chunks) const {
    const int last = painted_.side() - 1;
    const int left = texel(chunks.left), top = texel(chunks.top);
    Picture part(texel(chunks.right) - left, texel(chunks.bottom) - top);
    for (int row = chunks.top; row < chunks.bottom; ++row)
        for (int column = chunks.left; column < chunks.right; ++column) {
            int hidden = 0;
            for (const int dy : {-1, 0, 1})
                for (const int dx : {-1, 0, 1})
                    hidden += !painted_.is_open(std::clamp(row + dy, 0, last) * painted_.side() +
                                                std::clamp(column + dx, 0, last));
            if (hidden == 0) continue;
            const bool is_land = std::min(column, row) >= 0 && std::max(column, row) < last;
            const bool is_even = is_land && hidden == 9 && clear_.empty();
            for (int y = texel(row); y < texel(row + 1); ++y)
                for (int x = texel(column); x < texel(column + 1); ++x) {
                    Pixel pixel = colours_[tile_place(x, y)];
                    if (!is_even) pixel.a = opacity(x, y);
                    part.at(x - left, y - top) = pixel;
                }
        }
    return part;
}

std::uint8_t MapFog::opacity(int x, int y) const {
    const double before = AROUND * painted_.chunk(), size = land_.kingdom.size();
    const Vec2 cell = Vec2{x + 0.5, y + 0.5} / texels_ - Vec2{before, before};
    const Vec2 on_land{std::clamp(cell.x, 0.0, size), std::clamp(cell.y, 0.0, size)};
    const float n = noise_[tile_place(x, y)];
    double density =
        fog_mask::density(fog_mask::share(painted_, cell), n) * fog_mask::over_sea(cell.distance(on_land), n);
    for (const Vec2 field : clear_) density *= math::smoothstep(CLEAR_WITHIN, FOG_FROM, cell.distance(field));
    return static_cast<std::uint8_t>(255 * density);
}

/// Only where there is fog: all else would be painted for nothing.
void MapFog::show() {
    constexpr int FIELD = 8;  // chunks
    item_.clear();
    const int side = painted_.side();
    const auto is_clear = [&](int column, int row) {
        for (int y = std::max(row - 1, 0); y <= std::min(row + FIELD, side - 1); ++y)
            for (int x = std::max(column - 1, 0); x <= std::min(column + FIELD, side - 1); ++x)
                if (!painted_.is_open(y * side + x)) return false;
        return true;
    };
    const double chunk = painted_.chunk() * land_.tile;
    for (int row = -AROUND; row < side + AROUND; row += FIELD)
        for (int column = -AROUND; column < side + AROUND; column += FIELD) {
            if (is_clear(column, row)) continue;
            const int right = std::min(column + FIELD, side + AROUND),
                      bottom = std::min(row + FIELD, side + AROUND);
            item_.draw_texture_part(
                mask_, {column * chunk, row * chunk, right * chunk, bottom * chunk},
                {1.0 * texel(column), 1.0 * texel(row), 1.0 * texel(right), 1.0 * texel(bottom)});
        }
}
