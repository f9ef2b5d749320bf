#include "paint/etc2.h"

namespace paint::etc2 {

namespace {

constexpr int PIXELS = SIDE * SIDE;
constexpr int WORST = 1 << 30;

struct Rgb {
    int r = 0, g = 0, b = 0;
    Rgb operator+(Rgb o) const { return {r + o.r, g + o.g, b + o.b}; }
    Rgb operator-(Rgb o) const { return {r - o.r, g - o.g, b - o.b}; }
    bool operator==(const Rgb&) const = default;
    int sum() const { return r + g + b; }
    /// Errors count more where they change the hue: on smooth ground the blocks' edges would show.
    int squared() const { return r * r + g * g + b * b + 2 * ((r - g) * (r - g) + (b - g) * (b - g)); }
};
constexpr int clamped(int v) { return v < 0 ? 0 : v > 255 ? 255 : v; }
Rgb clamped(Rgb c) { return {clamped(c.r), clamped(c.g), clamped(c.b)}; }
Rgb shifted(Rgb c, int by) { return {c.r + by, c.g + by, c.b + by}; }

template <class Change>
Rgb each(Rgb c, Change change) {
    return {change(c.r), change(c.g), change(c.b)};
}

/// The nearest value that so many bits can hold, and what the chip makes of it.
constexpr int narrow(int v, int bits) {
    const int most = (1 << bits) - 1;
    return (clamped(v) * most + 127) / 255;
}
constexpr int widen(int v, int bits) { return v << (8 - bits) | v >> (2 * bits - 8); }

/// A way to write a block, and how far it is off.
struct Written {
    int error = WORST;
    std::uint64_t bits = 0;
    void better(const Written& other) {
        if (other.error < error) *this = other;
    }
};

using Pixels = std::array<Rgb, PIXELS>;

std::uint64_t picks_of(const std::array<std::uint8_t, PIXELS>& picks) {
    std::uint64_t bits = 0;
    for (int i = 0; i < PIXELS; ++i)
        bits |= static_cast<std::uint64_t>(picks[i] >> 1) << (16 + i) |
                static_cast<std::uint64_t>(picks[i] & 1) << i;
    return bits;
}

// ---- halves: each has one colour, made lighter or darker for each pixel ---------------------------------

constexpr int STEPS[8][4] = {{2, 8, -2, -8},       {5, 17, -5, -17},    {9, 29, -9, -29},
                             {13, 42, -13, -42},   {18, 60, -18, -60},  {24, 80, -24, -80},
                             {33, 106, -33, -106}, {47, 183, -47, -183}};

struct Half {
    int error = WORST;
    Rgb colour;  ///< in 4 or 5 bits
    int table = 0;
    std::array<std::uint8_t, PIXELS / 2> picks{};
};

using HalfPixels = std::array<Rgb, PIXELS / 2>;

/// The best table and picks around a colour. A shade that leaves the range of a channel is taken as if it did
/// not, so only what is near to the best counts: `halves` measures it exactly.
Half fit(const HalfPixels& pixels, int bits) {
    Rgb mean;
    for (const Rgb p : pixels) mean = mean + p;
    Rgb colour = each(mean, [&](int v) { return narrow((v + 4) / 8, bits); });
    Half best;
    for (int round = 0; round < 3; ++round) {
        const Rgb base = each(colour, [&](int v) { return widen(v, bits); });
        std::array<int, PIXELS / 2> brighter, size;
        int own = 0;
        for (std::size_t i = 0; i < pixels.size(); ++i) {
            const Rgb off = pixels[i] - base;
            own += off.squared();
            brighter[i] = off.sum();
            size[i] = std::abs(brighter[i]);
        }
        int table = -1;
        for (int t = 0; t < 8; ++t) {
            const int little = STEPS[t][0], much = STEPS[t][1];
            int error = own;
            for (const int s : size)
                error += std::min(3 * little * little - 2 * little * s, 3 * much * much - 2 * much * s);
            if (error < best.error) best.error = error, table = t;
        }
        if (table < 0) break;
        best.colour = colour, best.table = table;
        // What the colour would have to be for these picks to fit best.
        const int little = STEPS[table][0], much = STEPS[table][1];
        int shift = 0;
        for (std::size_t i = 0; i < pixels.size(); ++i) {
            const int step = 2 * size[i] > 3 * (little + much) ? much : little;
            shift += brighter[i] < 0 ? -step : step;
        }
        const Rgb next = each(mean, [&](int v) { return narrow(v < shift ? 0 : (v - shift + 4) / 8, bits); });
        if (next == colour) break;
        colour = next;
    }
    return best;
}

constexpr std::uint64_t put(int v, int at) { return static_cast<std::uint64_t>(v) << at; }

/// The first 32 bits of a block in two halves: their colours and tables.
std::uint32_t halves(const Pixels& pixels, int flip) {
    std::array<HalfPixels, 2> parts;
    std::array<std::size_t, 2> counts{};
    for (int i = 0; i < PIXELS; ++i) {
        const int part = flip ? (i % SIDE) / 2 : i / SIDE / 2;
        parts[part][counts[part]++] = pixels[i];
    }
    // Two colours near each other have 5 bits, others 4.
    Half a = fit(parts[0], 5), b = fit(parts[1], 5);
    const Rgb d = b.colour - a.colour;
    const bool is_near = std::max({-1 - d.r, -1 - d.g, -1 - d.b, d.r, d.g, d.b}) <= 3;
    std::uint64_t bits = put(is_near, 33);
    if (is_near)
        bits |= put(a.colour.r, 59) | put(d.r & 7, 56) | put(a.colour.g, 51) | put(d.g & 7, 48) |
                put(a.colour.b, 43) | put(d.b & 7, 40);
    else {
        a = fit(parts[0], 4), b = fit(parts[1], 4);
        bits |= put(a.colour.r, 60) | put(b.colour.r, 56) | put(a.colour.g, 52) | put(b.colour.g, 48) |
                put(a.colour.b, 44) | put(b.colour.b, 40);
    }
    return static_cast<std::uint32_t>((bits | put(a.table, 37) | put(b.table, 34) | put(flip, 32)) >> 32);
}

/// What the first word of a block in halves tells.
struct HalvesRead {
    std::array<Rgb, 2> colours;
    std::array<int, 2> tables;
    int flip;
    bool is_sound;  ///< otherwise it tells something else

    explicit HalvesRead(std::uint32_t head) {
        const auto field = [head](int at, int bits) {
            return static_cast<int>(head >> at & ((1u << bits) - 1));
        };
        tables = {field(5, 3), field(2, 3)}, flip = field(0, 1), is_sound = true;
        if (field(1, 1)) {
            const auto change = [&](int at) { return (field(at, 3) ^ 4) - 4; };
            const Rgb first{field(27, 5), field(19, 5), field(11, 5)};
            const Rgb second = first + Rgb{change(24), change(16), change(8)};
            is_sound = ((second.r | second.g | second.b) & ~31) == 0;
            colours = {first, second};
            for (Rgb& c : colours) c = each(c, [](int v) { return widen(v & 31, 5); });
        } else {
            colours = {Rgb{field(28, 4), field(20, 4), field(12, 4)},
                       Rgb{field(24, 4), field(16, 4), field(8, 4)}};
            for (Rgb& c : colours) c = each(c, [](int v) { return widen(v, 4); });
        }
    }
};

/// How far each pixel is off with each of its four shades.
using Offs = std::array<std::array<int, PIXELS>, 4>;

Offs offs_of(const Pixels& pixels, std::uint32_t head) {
    const HalvesRead halves(head);
    std::array<std::array<Rgb, 4>, 2> shades;
    for (std::size_t half = 0; half < 2; ++half)
        for (std::size_t k = 0; k < 4; ++k)
            shades[half][k] = clamped(shifted(halves.colours[half], STEPS[halves.tables[half]][k]));
    Offs offs;
    for (std::size_t k = 0; k < 4; ++k)
        for (int i = 0; i < PIXELS; ++i)
            offs[k][i] = (pixels[i] - shades[halves.flip ? (i % SIDE) / 2 : i / SIDE / 2][k]).squared();
    return offs;
}

// ---- planes: colours that change evenly -----------------------------------------------------------------

/// The other three ways are told by sums that leave the range of 5 bits. `high` and `low` are two bits each
/// of a number whose field is to do so.
std::uint64_t beyond(int high, int low, int at) {
    const int field = high + low < 4 ? high << 3 | 4 | low : 7 << 5 | high << 3 | low;
    return static_cast<std::uint64_t>(field) << at;
}
/// Four bits of a field that must not leave the range, with the three bits of its change.
std::uint64_t within(int four, int three, int at) {
    const int change = three < 4 ? three : three - 8;
    return static_cast<std::uint64_t>((four + change < 0 ? 1 << 7 : 0) | four << 3 | three) << at;
}

Written plane(const Pixels& pixels) {
    // Least squares over a square of 4 by 4: x and y run from -3 to 3 in steps of 2.
    struct Corners {
        int o, h, v;
    };
    int error = 0;
    const auto solve = [&](auto channel, int bits) {
        int sum = 0, across = 0, down = 0;
        for (int i = 0; i < PIXELS; ++i) {
            const int v = channel(pixels[i]);
            sum += v, across += v * (2 * (i / SIDE) - 3), down += v * (2 * (i % SIDE) - 3);
        }
        // In 80ths: the middle is sum / 16, a step of one pixel across / 40.
        const auto value = [&](int x2, int y2) {
            const int v = 5 * sum + across * x2 + down * y2;
            return narrow(v < 0 ? 0 : (v + 40) / 80, bits);
        };
        const Corners c{value(-3, -3), value(5, -3), value(-3, 5)};
        const int o = widen(c.o, bits), h = widen(c.h, bits), v = widen(c.v, bits);
        for (int i = 0; i < PIXELS; ++i) {
            const int x = i / SIDE, y = i % SIDE;
            const int off = clamped((x * (h - o) + y * (v - o) + 4 * o + 2) >> 2) - channel(pixels[i]);
            error += off * off;
        }
        return c;
    };
    const Corners r = solve([](Rgb c) { return c.r; }, 6), g = solve([](Rgb c) { return c.g; }, 7),
                  b = solve([](Rgb c) { return c.b; }, 6);
    return {error, within(r.o >> 2, (r.o & 3) << 1 | g.o >> 6, 56) |
                       within(g.o >> 2 & 15, (g.o & 3) << 1 | b.o >> 5, 48) |
                       beyond(b.o >> 3 & 3, b.o >> 1 & 3, 40) | put(b.o & 1, 39) | put(r.h >> 1, 34) |
                       put(1, 33) | put(r.h & 1, 32) | put(g.h, 25) | put(b.h, 19) | put(r.v, 13) |
                       put(g.v, 6) | put(b.v, 0)};
}

// ---- pairs: two colours anywhere in the block, where something stands before something else --------------

constexpr int REACH[8] = {3, 6, 11, 16, 23, 32, 41, 64};

/// Parts the pixels into two groups, each around its own colour.
std::array<Rgb, 2> part(const Pixels& pixels) {
    std::array<Rgb, 2> means{pixels[0], pixels[0]};
    int farthest = -1;
    for (const Rgb& from : {pixels[0], pixels[5], pixels[10], pixels[15]})
        for (const Rgb& p : pixels)
            if (const int d = (p - from).squared(); d > farthest) farthest = d, means = {from, p};
    for (int round = 0; round < 3; ++round) {
        std::array<Rgb, 2> sums{};
        std::array<int, 2> counts{};
        for (const Rgb& p : pixels) {
            const int n = (p - means[1]).squared() < (p - means[0]).squared();
            sums[n] = sums[n] + p, ++counts[n];
        }
        for (int n = 0; n < 2; ++n)
            if (counts[n]) means[n] = each(sums[n], [&](int v) { return (v + counts[n] / 2) / counts[n]; });
    }
    return means;
}

int pick(const Pixels& pixels, const std::array<Rgb, 4>& paints, int limit,
         std::array<std::uint8_t, PIXELS>& picks) {
    int error = 0;
    for (int i = 0; i < PIXELS && error < limit; ++i) {
        int least = WORST;
        for (int k = 0; k < 4; ++k)
            if (const int off = (pixels[i] - paints[k]).squared(); off < least)
                least = off, picks[i] = static_cast<std::uint8_t>(k);
        error += least;
    }
    return error;
}

Written pairs(const Pixels& pixels) {
    const std::array<Rgb, 2> means = part(pixels);
    std::array<Rgb, 2> narrowed, colours;
    for (int n = 0; n < 2; ++n) {
        narrowed[n] = each(means[n], [](int v) { return narrow(v, 4); });
        colours[n] = each(narrowed[n], [](int v) { return widen(v, 4); });
    }
    Written best;
    std::array<std::uint8_t, PIXELS> picks{};
    for (int far = 0; far < 8; ++far) {
        // One colour alone, the other in three shades.
        for (int alone = 0; alone < 2; ++alone) {
            const Rgb one = narrowed[alone], other = narrowed[1 - alone], middle = colours[1 - alone];
            const int error = pick(pixels,
                                   {colours[alone], clamped(shifted(middle, REACH[far])), middle,
                                    clamped(shifted(middle, -REACH[far]))},
                                   best.error, picks);
            if (error < best.error)
                best = {error, beyond(one.r >> 2, one.r & 3, 56) | put(one.g, 52) | put(one.b, 48) |
                                   put(other.r, 44) | put(other.g, 40) | put(other.b, 36) |
                                   put(far >> 1, 34) | put(1, 33) | put(far & 1, 32) | picks_of(picks)};
        }
        // Both in two shades. Their order tells the last bit of the distance.
        const auto number = [](Rgb c) { return c.r << 8 | c.g << 4 | c.b; };
        const bool greater_first = far & 1;
        const int first = (number(narrowed[0]) >= number(narrowed[1])) == greater_first ? 0 : 1;
        const Rgb a = narrowed[first], b = narrowed[1 - first];
        if ((number(a) >= number(b)) != greater_first) continue;  // two equal ones have but one order
        const int error =
            pick(pixels,
                 {clamped(shifted(colours[first], REACH[far])), clamped(shifted(colours[first], -REACH[far])),
                  clamped(shifted(colours[1 - first], REACH[far])),
                  clamped(shifted(colours[1 - first], -REACH[far]))},
                 best.error, picks);
        if (error < best.error)
            best = {error, within(a.r, a.g >> 1, 56) | beyond((a.g & 1) << 1 | a.b >> 3, a.b >> 1 & 3, 48) |
                               put(a.b & 1, 47) | put(b.r, 43) | put(b.g, 39) | put(b.b, 35) |
                               put(far >> 2, 34) | put(1, 33) | put(far >> 1 & 1, 32) | picks_of(picks)};
    }
    return best;
}

// ---- opacity --------------------------------------------------------------------------------------------

constexpr int SLOPES[16][8] = {
    {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
    {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
    {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
    {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
    {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
    {-3, -5, -7, -9, 2, 4, 6, 8}};

}  // namespace

/// What words add to a file, in bits. Known ones also pack well.
constexpr int NEW_WORD = 30, KNOWN_WORD = 7, NEW_OPACITY = 50, KNOWN_OPACITY = 6;

/// How large an error a bit is worth, at `most` where a block is full of life: errors are seen where little
/// else is.
int worth(int most, int life, int full_life, int least) {
    return std::max(least, most * std::min(life, full_life) / full_life);
}

/// How much happens in a block. An even slope counts for nothing: on it every step is seen.
int life_in(const Pixels& pixels) {
    Rgb sum, across, down;  // positions run from -3 to 3 in steps of 2
    for (int i = 0; i < PIXELS; ++i) {
        const int x = 2 * (i / SIDE) - 3, y = 2 * (i % SIDE) - 3;
        sum = sum + pixels[i];
        across = across + each(pixels[i], [x](int v) { return x * v; });
        down = down + each(pixels[i], [y](int v) { return y * v; });
    }
    const Rgb mean = each(sum, [](int v) { return (v + PIXELS / 2) / PIXELS; });
    int life = 0;
    for (const Rgb p : pixels) life += (p - mean).squared();
    constexpr int SQUARES = 80;  // the sum of all positions' squares
    return std::max(0, life - (across.squared() + down.squared()) / SQUARES);
}

std::uint64_t Packer::pack_colours(const Block& block) {
    if (block == last_block_) return last_bits_;
    last_block_ = block;
    Pixels pixels;
    for (int i = 0; i < PIXELS; ++i) pixels[i] = {block[i].r, block[i].g, block[i].b};

    const int life = life_in(pixels);
    // Ways and shadows lie thinly over calm ground, where steps would be seen.
    const auto is_thin = [](const Pixel& p) { return p.a > 8 && p.a < 240; };
    const bool lies_thinly = std::ranges::count_if(block, is_thin) > PIXELS / 3;
    const int bit = worth(500, life, lies_thinly ? 64000 : 8000, 4), new_word = bit * NEW_WORD,
              known_word = bit * KNOWN_WORD;
    // The two best heads with picks of their own, then with those that are known.
    struct Head {
        int error = WORST;  ///< with its price, but without that of the picks
        std::uint32_t bits = 0;
        Offs offs;
    };
    std::array<Head, 2> heads;
    Written best;
    const auto try_head = [&](std::uint32_t bits, int price) {
        const Offs offs = offs_of(pixels, bits);
        int error = price;
        Bytes picks{};
        for (int i = 0; i < PIXELS; ++i) {
            int least = offs[0][i];
            for (int k = 1; k < 4; ++k)
                if (offs[k][i] < least) least = offs[k][i], picks[i] = static_cast<std::uint8_t>(k);
            error += least;
        }
        best.better({error + new_word, static_cast<std::uint64_t>(bits) << 32 | picks_of(picks)});
        if (error < heads[0].error)
            heads[1] = heads[0], heads[0] = {error, bits, offs};
        else if (error < heads[1].error)
            heads[1] = {error, bits, offs};
    };
    for (int flip = 0; flip < 2; ++flip) {
        const std::uint32_t bits = halves(pixels, flip);
        try_head(bits, heads_.find(bits) < heads_.COUNT ? known_word : new_word);
    }
    for (const std::size_t place : similar(block))
        if (halves_[place].is_usable) try_head(heads_[place], known_word);
    for (const Head& head : heads)
        for (std::size_t n = 0; n < picks_.COUNT; ++n) {
            int error = head.error + known_word;
            for (int i = 0; i < PIXELS; ++i) error += head.offs[pixel_picks_[n][i]][i];
            best.better({error, static_cast<std::uint64_t>(head.bits) << 32 | picks_[n]});
        }
    if (best.error > 2 * new_word) {
        Written other = plane(pixels);
        if (best.error > 2 * new_word + 400) other.better(pairs(pixels));
        other.error += 2 * new_word;
        best.better(other);
    }
    remember(best.bits);
    return last_bits_ = best.bits;
}

/// The known heads whose colours are nearest to a block's.
std::array<std::size_t, 4> Packer::similar(const Block& block) const {
    std::array<std::array<int, 6>, 2> means{};
    for (int i = 0; i < PIXELS; ++i)
        for (int flip = 0; flip < 2; ++flip) {
            const std::size_t half = flip ? (i % SIDE) / 2 : i / SIDE / 2;
            auto& mean = means[flip];
            mean[3 * half] += block[i].r, mean[3 * half + 1] += block[i].g, mean[3 * half + 2] += block[i].b;
        }
    for (auto& mean : means)
        for (int& v : mean) v /= PIXELS / 2;
    std::array<std::size_t, 4> places{};
    std::array<int, 4> offs;
    offs.fill(WORST);
    for (std::size_t n = 0; n < halves_.size(); ++n) {
        if (!halves_[n].is_usable) continue;
        int off = 0;
        for (std::size_t i = 0; i < 6; ++i) {
            const int d = halves_[n].channels[i] - means[halves_[n].is_upper][i];
            off += d * d;
        }
        if (off >= offs.back()) continue;
        std::size_t at = offs.size() - 1;
        for (; at > 0 && offs[at - 1] > off; --at) offs[at] = offs[at - 1], places[at] = places[at - 1];
        offs[at] = off, places[at] = n;
    }
    return places;
}

void Packer::remember(std::uint64_t colours) {
    const auto head = static_cast<std::uint32_t>(colours >> 32), picks = static_cast<std::uint32_t>(colours);
    if (heads_.find(head) == heads_.COUNT) {
        const HalvesRead read(head);
        const auto& [a, b] = read.colours;
        halves_[heads_.add(head)] = {{a.r, a.g, a.b, b.r, b.g, b.b}, read.flip == 1, read.is_sound};
    }
    if (picks_.find(picks) == picks_.COUNT) {
        Bytes& each = pixel_picks_[picks_.add(picks)];
        for (int i = 0; i < PIXELS; ++i)
            each[i] = static_cast<std::uint8_t>((picks >> (16 + i) & 1) << 1 | (picks >> i & 1));
    }
}

std::uint64_t Packer::pack_opacity(const Block& block) {
    int low = 255, high = 0;
    for (const Pixel& p : block) low = std::min<int>(low, p.a), high = std::max<int>(high, p.a);
    const auto written = [&](std::uint64_t bits) {
        if (opacities_.find(bits) == opacities_.COUNT) {
            Bytes& pixels = opacity_pixels_[opacities_.add(bits)];
            const int* const slope = SLOPES[bits >> 48 & 15];
            const int base = static_cast<int>(bits >> 56), times = static_cast<int>(bits >> 52 & 15);
            for (int i = 0; i < PIXELS; ++i)
                pixels[i] =
                    static_cast<std::uint8_t>(clamped(base + slope[bits >> (45 - 3 * i) & 7] * times));
        }
        return bits;
    };
    if (low == high) return written(static_cast<std::uint64_t>(low) << 56);  // times nothing
    constexpr int COUNTS = 8;                                                // as much as errors of colour
    int least = WORST;
    std::uint64_t best = 0;
    const bool is_soft = std::ranges::count_if(block, [&](const Pixel& p) {
                             return p.a > low + 8 && p.a < high - 8;
                         }) > PIXELS / 3;
    const int bit = worth(2000, (high - low) * (high - low), is_soft ? 32000 : 8000, 15);
    for (std::size_t n = 0; n < opacities_.COUNT; ++n) {
        int error = bit * KNOWN_OPACITY;
        for (int i = 0; i < PIXELS; ++i) {
            const int off = opacity_pixels_[n][i] - block[i].a;
            error += COUNTS * off * off;
        }
        if (error < least) least = error, best = opacities_[n];
    }
    for (int table = 0; table < 16; ++table) {
        const int* const slope = SLOPES[table];
        const int reach = slope[7] - slope[3], fit = (high - low) / reach;
        for (int times = std::max(1, fit); times <= std::min(15, fit + 1); ++times) {
            const int base = clamped(low - slope[3] * times + (high - low - reach * times) / 2);
            int error = bit * NEW_OPACITY;
            std::uint64_t bits = 0;
            for (int i = 0; i < PIXELS && error < least; ++i) {
                int nearest = WORST, pick = 0;
                for (int k = 0; k < 8; ++k) {
                    const int off = clamped(base + slope[k] * times) - block[i].a;
                    if (off * off < nearest) nearest = off * off, pick = k;
                }
                error += COUNTS * nearest;
                bits |= static_cast<std::uint64_t>(pick) << (45 - 3 * i);
            }
            if (error < least)
                least = error, best = static_cast<std::uint64_t>(base) << 56 |
                                      static_cast<std::uint64_t>(times) << 52 |
                                      static_cast<std::uint64_t>(table) << 48 | bits;
        }
    }
    return written(best);
}

std::string Packer::pack(const Picture& picture, bool has_opacity) {
    std::string bytes;
    const int columns = (picture.width() + SIDE - 1) / SIDE, rows = (picture.height() + SIDE - 1) / SIDE;
    const auto write = [&](std::uint64_t block) {
        for (int shift = 56; shift >= 0; shift -= 8) bytes += static_cast<char>(block >> shift);
    };
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            Block block;
            for (int i = 0; i < PIXELS; ++i)
                block[i] = picture.at(std::min(column * SIDE + i / SIDE, picture.width() - 1),
                                      std::min(row * SIDE + i % SIDE, picture.height() - 1));
            if (has_opacity) write(pack_opacity(block));
            write(pack_colours(block));
        }
    return bytes;
}

}  // namespace paint::etc2
