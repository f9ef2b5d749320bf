#include "game/fog.h"

#include <algorithm>
#include <cmath>

#include "base/base64.h"
#include "base/bytes.h"
#include "base/log.h"

namespace {

constexpr int MOST_CHUNKS = 1 << 20;
constexpr int WIDEST_CHUNK = 64;

/// A stored side sets the length of loops. One that no grid ever had counts as unknown.
int known_chunk(int chunk) { return chunk > 0 && chunk <= WIDEST_CHUNK ? chunk : 0; }

std::size_t bytes_for(int chunks) { return static_cast<std::size_t>(chunks + 7) / 8; }

int root_of(int size) { return static_cast<int>(std::lround(std::sqrt(size))); }

/// Grids from before they knew the side of their chunks.
int old_chunk(int side) {
    if (side == 30 || side == 150) return 8;
    return side == 75 ? 16 : 0;
}

/// Any JSON value as a chunk: seen where it is a number or flag that is not 0.
bool read_chunk(json::Reader& in, bool& open) {
    double number = 0;
    switch (in.kind()) {
        case json::Reader::Kind::flag:
            return in.flag(open);
        case json::Reader::Kind::number:
            if (!in.real(number)) return false;
            open = std::trunc(number) != 0;
            return true;
        default:
            open = false;
            return in.skip();
    }
}

}  // namespace

Fog::Fog(int side, int chunk) : bits_(bytes_for(side * side)), size_(side * side), chunk_(chunk) {}

int Fog::side() const {
    const int side = root_of(size_);
    return side * side == size_ ? side : 0;
}

int Fog::place_of(Vec2 point) const {
    const int n = side();
    const auto along = [&](double at) {
        return math::clamp(math::to_int(std::floor(at / chunk_)), 0, n - 1);
    };
    return along(point.y) * n + along(point.x);
}

bool Fog::open(int place) {
    if (is_open(place)) return false;
    bits_[byte_of(place)] |= static_cast<std::uint8_t>(1 << place % 8);
    return true;
}

bool Fog::reveal(Vec2 point, double radius) {
    const int n = side();
    const double reach = radius + 0.6 * chunk_;
    const auto first = [&](double at) {
        return std::max(0, math::to_int(std::floor((at - reach) / chunk_)));
    };
    const auto last = [&](double at) {
        return std::min(n - 1, math::to_int(std::ceil((at + reach) / chunk_)));
    };
    bool any = false;
    for (int row = first(point.y); row <= last(point.y); ++row)
        for (int column = first(point.x); column <= last(point.x); ++column) {
            const Vec2 center = Vec2{column + 0.5, row + 0.5} * chunk_;
            if (center.distance(point) <= reach) any |= open(row * n + column);
        }
    return any;
}

bool Fog::fit(int new_side, int new_chunk) {
    const int new_size = new_side * new_side;
    // A packed grid that came without its count was taken for the next multiple of eight.
    const bool uncounted = side() == 0 && bits_.size() == bytes_for(new_size);
    if (size_ == new_size || uncounted) {
        resize(new_size);
        chunk_ = new_chunk;
        return true;
    }
    const Fog old = std::exchange(*this, Fog(new_side, new_chunk));
    if (old.empty()) return true;
    const int old_side = old.side();
    const int old_c = old.chunk_ > 0 ? old.chunk_ : old_chunk(old_side);
    if (old_side == 0 || old_c == 0) return false;

    const auto open_at = [&](int column, int row) {
        if (column < new_side && row < new_side) open(row * new_side + column);
    };
    // The first new chunk whose centre lies at or behind a place.
    const auto first_behind = [&](int place) {
        return std::max(0, static_cast<int>(std::ceil(static_cast<double>(place) / new_chunk - 0.5)));
    };
    for (int i = 0; i < old.size_; ++i) {
        if (!old.is_open(i)) continue;
        const int column = i % old_side, row = i / old_side;
        open_at((2 * column + 1) * old_c / (2 * new_chunk), (2 * row + 1) * old_c / (2 * new_chunk));
        for (int y = first_behind(row * old_c); y < first_behind((row + 1) * old_c); ++y)
            for (int x = first_behind(column * old_c); x < first_behind((column + 1) * old_c); ++x)
                open_at(x, y);
    }
    return true;
}

std::string Fog::pack() const { return base64::encode(bytes::of(bits_)); }

Fog Fog::unpack(std::string_view packed, int size, int chunk) {
    Fog fog;
    if (const auto decoded = base64::decode(packed)) {
        const auto numbers = bytes::numbers(*decoded);
        fog.bits_.assign(numbers.begin(), numbers.end());
    }
    fog.resize(size < 0 ? static_cast<int>(std::min<std::size_t>(fog.bits_.size() * 8, MOST_CHUNKS)) : size);
    fog.chunk_ = known_chunk(chunk);
    return fog;
}

void Fog::resize(int size) {
    size_ = std::clamp(size, 0, MOST_CHUNKS);
    bits_.resize(bytes_for(size_));
    if (size_ % 8 != 0) bits_.back() &= static_cast<std::uint8_t>((1 << size_ % 8) - 1);
}

void Fog::write_json(json::Writer& out) const {
    std::vector<int> chunks(static_cast<std::size_t>(size_));
    for (int i = 0; i < size_; ++i) chunks[static_cast<std::size_t>(i)] = is_open(i);
    json::write(out, chunks);
}

bool Fog::read_json(json::Reader& in) {
    *this = {};
    if (in.kind() == json::Reader::Kind::text) {
        std::string_view text;
        if (!in.text(text)) return false;
        if (!text.starts_with('[')) return true;
        logs::warning("туман сохранён текстом");
        if (json::parse(std::string(text), *this)) *this = {};
        return true;
    }
    if (in.kind() != json::Reader::Kind::list) return in.skip();
    std::vector<bool> chunks;
    const bool good = in.list([&] {
        bool open = false;
        if (!read_chunk(in, open)) return false;
        chunks.push_back(open);
        return true;
    });
    resize(static_cast<int>(std::min<std::size_t>(chunks.size(), MOST_CHUNKS)));
    for (int i = 0; i < size_; ++i)
        if (chunks[static_cast<std::size_t>(i)]) open(i);
    return good;
}

bool Fog::read_key(json::Reader& in, std::string_view key) {
    const json::Reader::Kind kind = in.kind();
    if (key == "fogb" && kind == json::Reader::Kind::text) {
        std::string_view packed;
        if (!in.text(packed)) return false;
        *this = unpack(packed, empty() ? -1 : size_, chunk_);
        return true;
    }
    if (key == "fogn" && kind == json::Reader::Kind::number) {
        int count = 0;
        if (!json::read(in, count)) return false;
        resize(count);
        return true;
    }
    if (key == "fogc") {
        if (!json::read(in, chunk_)) return false;
        chunk_ = known_chunk(chunk_);
        return true;
    }
    const bool nothing_seen = std::ranges::all_of(bits_, [](std::uint8_t byte) { return byte == 0; });
    if (key != "fog" || !nothing_seen) return in.skip();
    const int chunk = chunk_;
    if (!read_json(in)) return false;
    chunk_ = chunk;
    return true;
}
