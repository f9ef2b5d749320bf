/*
 * Answers which land and tint a point of a ring map has, places the names of the lands, and paints
 * the tints as a picture. The picture grows in small pieces: rows of coarse samples with borders
 * shifted by noise, then their enlargement, then the blur. A pass counter and a line counter hold
 * the progress between calls, so that each call goes on where the last one stopped.
 */
#include "kingdom/lands.h"

#include <algorithm>

#include "base/clock.h"
#include "content/data.h"
#include "content/world.h"
#include "kingdom/ring_map.h"

namespace {

const RingTable& rings() { return data().world.rings; }

/// The table's row for the land of a race, if the point lies in one.
const Sector* sector_at(const Terrain& terrain, Vec2 p) {
    const Race race = terrain.zones.sector_of(p);
    const auto found = std::find_if(rings().sectors.begin(), rings().sectors.end(),
                                    [race](const Sector& sector) { return sector.race == race; });
    return race == Race::none || found == rings().sectors.end() ? nullptr : &*found;
}

}  // namespace

std::string_view lands::land_of(const Terrain& terrain, Vec2 p) {
    const Zone zone = terrain.zones.zone_of(p);
    if (zone == THRONE) return rings().land0;
    if (zone == RING_III) return rings().land3;
    const Sector* sector = sector_at(terrain, p);
    if (!sector) return {};
    return zone == RING_I ? sector->land1 : sector->land2;
}

std::vector<lands::Label> lands::land_names(int size) {
    const double scale = ring_map::scale(size);
    const auto [throne, venets, ridge] = ring_map::ring_r(rings(), size);
    // Names in the first ring stand halfway between the ridge and the map's edge, moved out a
    // little; those in the second stand halfway between its two radii.
    const double outer = (ridge + size / 2.0) / 2 + 6 * scale, inner = (venets + ridge) / 2;
    const Vec2 center = Vec2{0.5, 0.5} * size;
    std::vector<Label> labels;
    for (const Sector& sector : rings().sectors) {
        const Vec2 ray = Vec2::at_angle(math::to_radians((sector.a0 + sector.a1) / 2));
        labels.push_back({sector.land1, (center + ray * outer) / size});
        labels.push_back({sector.land2, (center + ray * inner) / size});
    }
    labels.push_back({rings().land3, (center - Vec2{0, (throne + venets) / 2}) / size});
    return labels;
}

Pixel lands::biome_tint(const Terrain& terrain, Vec2 p) {
    const auto pixel = [](Tint tint) {
        // The highest byte is red: 0x11223344 gives r = 0x11 and a = 0x44.
        const auto channel = [tint](int shift) { return static_cast<std::uint8_t>(tint.rgba >> shift); };
        return Pixel{channel(24), channel(16), channel(8), channel(0)};
    };
    const Zone zone = terrain.zones.zone_of(p);
    if (zone == THRONE) return pixel(rings().tint0);
    if (zone == RING_III) return pixel(rings().tint3);
    const Sector* sector = sector_at(terrain, p);
    if (!sector) return {};
    return pixel(zone == RING_I ? sector->tint1 : sector->tint2);
}

BiomeMask::BiomeMask(const Terrain& terrain, std::int64_t seed, int step)
    : terrain_(terrain), noise_{.seed = seed, .frequency = 0.035}, step_(step) {
    // With 1200 cells and a step of 2 the picture is 600 pixels wide and the samples 300, each for
    // 4 by 4 cells.
    const int side = terrain.size() / step;
    samples_ = Picture(side / 2, side / 2);
    picture_ = blurred_ = Picture(side, side);
}

const Picture* BiomeMask::work(double budget_ms) {
    const double end = clocks::steady() + budget_ms / 1000;
    while (!is_done()) {
        go_on();
        // The clock is read after a piece, so even a budget of 0 makes progress, and a call may
        // overrun by one piece.
        if (!is_done() && clocks::steady() >= end) return nullptr;
    }
    return &picture_;
}

void BiomeMask::go_on() {
    constexpr int STRIP = 8;
    if (pass_ < 0) {
        sample_row();
    } else {
        const int end = std::min(line_ + STRIP, picture_.height());
        while (line_ < end) blur_line(line_++);
        if (line_ < picture_.height()) return;
        // Swapping before the last line would mix finished lines with stale ones. After the last
        // pass picture_ holds the result, which is what work hands out.
        std::swap(picture_, blurred_);
        line_ = 0;
        ++pass_;
    }
}

void BiomeMask::sample_row() {
    for (int x = 0; x < samples_.width(); ++x) {
        const Vec2 p = Vec2{x + 0.5, line_ + 0.5} * (2 * step_);
        const Vec2 shift{noise_.at(p.x, p.y), noise_.at(p.x + 517, p.y - 311)};
        samples_.at(x, line_) = lands::biome_tint(terrain_, p + shift * rings().biome_warp);
    }
    if (++line_ < samples_.height()) return;
    const int side = picture_.width(), half = samples_.width();
    // Odd sides work too: with side 5 and half 2, pixels 0 to 2 take sample 0, and pixels 3 and 4
    // take sample 1.
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) picture_.at(x, y) = samples_.at(x * half / side, y * half / side);
    line_ = 0;
    pass_ = 0;
}

/// Each pixel becomes the mean of itself and its two neighbours on both sides, as far as there are any.
void BiomeMask::blur_line(int line) {
    constexpr int RADIUS = 2;
    const int size = picture_.width();
    const bool along_row = pass_ % 2 == 0;
    const auto at = [&](Picture& picture, int i) -> Pixel& {
        return along_row ? picture.at(i, line) : picture.at(line, i);
    };
    for (std::uint8_t Pixel::*channel : {&Pixel::r, &Pixel::g, &Pixel::b, &Pixel::a}) {
        int sum = 0, count = 0;
        // The sum slides along, so a wider radius would cost hardly more. Starting at -2 fills the
        // window before the first pixel is written.
        for (int i = -RADIUS; i < size; ++i) {
            if (i + RADIUS < size) sum += at(picture_, i + RADIUS).*channel, ++count;
            if (i > RADIUS) sum -= at(picture_, i - RADIUS - 1).*channel, --count;
            // Adding half the count rounds to the nearest: a sum of 10 over 4 pixels gives 24 / 8
            // = 3.
            if (i >= 0) at(blurred_, i).*channel = static_cast<std::uint8_t>((2 * sum + count) / (2 * count));
        }
    }
}
