/*
 * Turns encoded bytes into pictures, resizes pictures, and paints gradients and noise. Resizing
 * works out with taps() which old pixels make each new one, then sums them across and down; the
 * sums are weighted by alpha and become pixels at the very end. The painted pictures get their
 * colours from colour_at(), which holds the end colours beyond the stops. What decode() cannot
 * read is thrown as std::runtime_error, to which load() adds the path.
 */
#include "engine/pictures.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <memory>
#include <stdexcept>

#include "engine/assets.h"

namespace {

struct Free {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, Free>;

/// How much the pixels around a place between them weigh: `at` lies between the second and the third.
std::array<float, 4> cubic_weights(float at) {
    // The usual cubic convolution with A = -0.5. The four weights add up to 1: halfway, at 0.5,
    // they are -0.0625, 0.5625, 0.5625 and -0.0625.
    const auto weight = [](float distance) {
        constexpr float A = -0.5F;
        const float d = std::abs(distance);
        if (d <= 1) return ((A + 2) * d - (A + 3)) * d * d + 1;
        return ((A * d - 5 * A) * d + 8 * A) * d - 4 * A;
    };
    return {weight(1 + at), weight(at), weight(1 - at), weight(2 - at)};
}

std::array<float, 4> weights(pictures::Filter filter, float at) {
    switch (filter) {
        case pictures::Filter::NEAREST:
            return {0, at < 0.5F ? 1.0F : 0.0F, at < 0.5F ? 0.0F : 1.0F, 0};
        case pictures::Filter::BILINEAR:
            return {0, 1 - at, at, 0};
        case pictures::Filter::CUBIC:
            return cubic_weights(at);
    }
    return {};
}

/// For each pixel of a resized row: the first of the four old ones that make it, and their weights.
struct Tap {
    int first;
    std::array<float, 4> weights;
};

// Pixel centres are matched, hence the halves. From 4 pixels to 2, the first new one lies at 0.5 *
// 4 / 2 - 0.5 = 0.5, between the old pixels 0 and 1, so `first` is -1. The four pixels can thus
// lie partly outside the picture, and whoever reads them must clamp.
std::vector<Tap> taps(int from, int to, pictures::Filter filter) {
    std::vector<Tap> result(static_cast<std::size_t>(to));
    for (int i = 0; i < to; ++i) {
        const float place =
            (static_cast<float>(i) + 0.5F) * static_cast<float>(from) / static_cast<float>(to) - 0.5F;
        const float floor = std::floor(place);
        result[static_cast<std::size_t>(i)] = {static_cast<int>(floor) - 1, weights(filter, place - floor)};
    }
    return result;
}

/// Colours weigh as much as they show, so that transparent pixels don't stain their neighbours.
struct Sum {
    float r = 0, g = 0, b = 0, a = 0;

    void add(const Sum& o, float weight) {
        r += o.r * weight;
        g += o.g * weight;
        b += o.b * weight;
        a += o.a * weight;
    }
    // An opaque red and a transparent blue pixel, half each, give a = 127.5 and r = 32512.5, so
    // pixel() returns full red at alpha 128, without any blue.
    static Sum of(Pixel p) {
        const float a = p.a;
        return {static_cast<float>(p.r) * a, static_cast<float>(p.g) * a, static_cast<float>(p.b) * a, a};
    }
    Pixel pixel() const {
        // Keeps the divisions below from a zero; cubic weights, some of them negative, can even
        // bring the sum below it.
        if (a <= 0) return {};
        const auto byte = [](float part) {
            return static_cast<std::uint8_t>(std::clamp(part + 0.5F, 0.0F, 255.0F));
        };
        return {byte(r / a), byte(g / a), byte(b / a), byte(a)};
    }
};

template <class Colouring>
Picture painted(int width, int height, Colouring colour) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.at(x, y) = colour(Vec2{(x + 0.5) / width, (y + 0.5) / height}).pixel();
    return picture;
}

}  // namespace

Picture pictures::decode(std::string_view bytes) {
    if (bytes.substr(0, 4) == "\x89PNG") return Picture::from_png(bytes);
    [[maybe_unused]] static const int formats = IMG_Init(IMG_INIT_JPG | IMG_INIT_WEBP);
    SDL_RWops* const source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    // The 1 lets IMG_Load_RW close the source, whether or not it can read it.
    const Surface read(source ? IMG_Load_RW(source, 1) : nullptr);
    // RGBA32 means the bytes r, g, b, a in this order on any machine, which the copying below
    // relies on.
    const Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
    if (!surface) throw std::runtime_error(std::string("not a picture: ") + SDL_GetError());

    Picture picture(surface->w, surface->h);
    // Rows are copied one by one because SDL may pad them: the pitch can exceed the width times
    // the pixel size.
    for (int y = 0; y < surface->h; ++y)
        std::memcpy(&picture.at(0, y), static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch,
                    static_cast<std::size_t>(surface->w) * sizeof(Pixel));
    return picture;
}

Picture pictures::load(const std::string& path) {
    const auto bytes = assets::read(path);
    if (!bytes) throw std::runtime_error(path + ": no such asset");
    try {
        return decode(*bytes);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(path + ": " + error.what());
    }
}

Picture pictures::resized(const Picture& picture, int width, int height, Filter filter) {
    if (picture.empty() || width <= 0 || height <= 0) return {};
    const std::vector<Tap> across = taps(picture.width(), width, filter);
    const std::vector<Tap> down = taps(picture.height(), height, filter);

    // The first pass gives the new width by the old height. It stays in floats, so that rounding
    // happens once, after the second pass.
    std::vector<Sum> rows(static_cast<std::size_t>(width) * picture.height());
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < width; ++x) {
            const Tap& tap = across[static_cast<std::size_t>(x)];
            Sum& sum = rows[static_cast<std::size_t>(y) * width + x];
            for (int i = 0; i < 4; ++i)
                sum.add(Sum::of(picture.at(std::clamp(tap.first + i, 0, picture.width() - 1), y)),
                        tap.weights[static_cast<std::size_t>(i)]);
        }

    Picture result(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const Tap& tap = down[static_cast<std::size_t>(y)];
            Sum sum;
            for (int i = 0; i < 4; ++i) {
                const int row = std::clamp(tap.first + i, 0, picture.height() - 1);
                sum.add(rows[static_cast<std::size_t>(row) * width + x],
                        tap.weights[static_cast<std::size_t>(i)]);
            }
            result.at(x, y) = sum.pixel();
        }
    return result;
}

Colour pictures::colour_at(const Gradient& gradient, double at) {
    if (gradient.empty()) return CLEAR;
    const auto next =
        std::find_if(gradient.begin(), gradient.end(), [at](const Stop& s) { return s.at > at; });
    if (next == gradient.begin()) return next->colour;
    // This stop lies at or before `at` and the next one beyond it, so the divisor below is above
    // zero even when two stops share a place; such a pair makes a hard edge.
    const Stop& last = *(next - 1);
    if (next == gradient.end()) return last.colour;
    return last.colour.lerp(next->colour, static_cast<float>((at - last.at) / (next->at - last.at)));
}

Picture pictures::linear(int width, int height, const Gradient& gradient, Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    // The dot product measures how far a point has come along the way; how far it lies to the side
    // makes no difference.
    return painted(width, height,
                   [&](Vec2 p) { return colour_at(gradient, (p - from).dot(way) / way.length_squared()); });
}

Picture pictures::radial(int width, int height, const Gradient& gradient, Vec2 centre, Vec2 end) {
    const double radius = centre.distance(end);
    return painted(width, height, [&](Vec2 p) { return colour_at(gradient, p.distance(centre) / radius); });
}

Picture pictures::noise(int side, const Noise& noise, const Gradient& gradient) {
    std::vector<double> heights;
    heights.reserve(static_cast<std::size_t>(side) * side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) heights.push_back(noise.tiled(x, y, side));
    const auto [low, high] = std::minmax_element(heights.begin(), heights.end());
    // Flat noise would have a range of 0; the tiny least value keeps the division valid and gives
    // share 0 everywhere.
    const double base = *low, range = std::max(*high - *low, 1e-9);

    Picture picture(side, side);
    for (std::size_t i = 0; i < heights.size(); ++i)
        picture.data()[i] = colour_at(gradient, (heights[i] - base) / range).pixel();
    return picture;
}
