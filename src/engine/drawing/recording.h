/*
 * Holds the drawing commands of an item, and the small types for places and areas that they are
 * made of. Points, colours, boxes, textures and letters lie in shared lists, and a command refers
 * to them by index or range. Such entries are therefore added first and the shape that names them
 * afterwards. A transform applies to the commands added after it, until the next one.
 * `MeshBuilder` later reads the lists without changing them.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "engine/item.h"

struct Point {
    float x = 0, y = 0;

    Point() = default;
    constexpr Point(float x, float y) : x(x), y(y) {}
    constexpr explicit Point(Vec2 p) : x(static_cast<float>(p.x)), y(static_cast<float>(p.y)) {}
    constexpr Point operator+(Point o) const { return {x + o.x, y + o.y}; }
    constexpr Point operator-(Point o) const { return {x - o.x, y - o.y}; }
    constexpr Point operator*(float k) const { return {x * k, y * k}; }
    // Compares exactly, without tolerance; `set_line` drops only points that are equal in this
    // sense.
    constexpr bool operator==(const Point&) const = default;
    constexpr float dot(Point o) const { return x * o.x + y * o.y; }
    // Positive when the turn from this to the other goes from x towards y: (1, 0) and (0, 1) give
    // 1.
    constexpr float cross(Point o) const { return x * o.y - y * o.x; }
    float length() const { return std::sqrt(dot(*this)); }
};

// Sides are kept as given. One whose left is beyond its right, or top beyond its bottom, counts as
// empty; one without width or height doesn't.
struct Area {
    float left = 0, top = 0, right = 0, bottom = 0;

    Area() = default;
    constexpr Area(float l, float t, float r, float b) : left(l), top(t), right(r), bottom(b) {}
    constexpr explicit Area(const Rect& r)
        : Area(static_cast<float>(r.left), static_cast<float>(r.top), static_cast<float>(r.right),
               static_cast<float>(r.bottom)) {}

    // Large but finite, so that sums and differences still work: the middle of `everywhere` is 0,
    // where real infinities would give no number.
    static constexpr float ENDLESS = 1e30F;
    static constexpr Area everywhere() { return {-ENDLESS, -ENDLESS, ENDLESS, ENDLESS}; }
    // The start for collecting with `take_in`: its sides are reversed, so the first area taken in
    // replaces all four.
    static constexpr Area nowhere() { return {ENDLESS, ENDLESS, -ENDLESS, -ENDLESS}; }

    constexpr bool empty() const { return left > right || top > bottom; }
    constexpr bool contains(const Area& o) const {
        return o.left >= left && o.top >= top && o.right <= right && o.bottom <= bottom;
    }
    // Areas that only touch at an edge meet as well.
    constexpr bool meets(const Area& o) const {
        return o.right >= left && o.left <= right && o.bottom >= top && o.top <= bottom;
    }
    // Areas that lie apart give a reversed one, which is `empty`: 0 to 2 and 5 to 7 give a left of
    // 5 and a right of 2.
    constexpr Area common(const Area& o) const {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right),
                std::min(bottom, o.bottom)};
    }
    constexpr Area grown(float by) const { return {left - by, top - by, right + by, bottom + by}; }
    constexpr void take_in(const Area& o) {
        left = std::min(left, o.left);
        top = std::min(top, o.top);
        right = std::max(right, o.right);
        bottom = std::max(bottom, o.bottom);
    }
    constexpr void take_in(Point p) { take_in({p.x, p.y, p.x, p.y}); }
};

/// A matrix in single precision, for many points.
struct Placing {
    explicit Placing(const Matrix& m) : x(m.x), y(m.y), origin(m.origin) {}
    Point operator*(Point p) const { return x * p.x + y * p.y + origin; }
    /// The smallest area around a placed one.
    Area around(const Area& area) const {
        // Moves the middle and adds up how far both half sides reach along each axis, which spares
        // placing four corners. A square with sides of 2, turned by 45 degrees, reaches 0.71 +
        // 0.71 = 1.41 to each side.
        const Point middle = *this * Point{(area.left + area.right) / 2, (area.top + area.bottom) / 2};
        const float width = (area.right - area.left) / 2, height = (area.bottom - area.top) / 2;
        const float across = std::abs(x.x) * width + std::abs(y.x) * height;
        const float down = std::abs(x.y) * width + std::abs(y.y) * height;
        return {middle.x - across, middle.y - down, middle.x + across, middle.y + down};
    }

    Point x, y, origin;
};

/// What an item was told to draw, in order. Clearing keeps the memory, since much is recorded anew each
/// frame.
struct Recording {
    /// Entries of one of the lists below.
    struct Part {
        // Indices and not pointers, since the lists move in memory as they grow.
        std::uint32_t first, count;
    };

    struct Stroke {
        Part points;
        Colour colour;
        float width;  ///< below 0: one pixel
        float dash;   ///< 0: unbroken
        bool closed, smooth;
    };
    struct Disc {
        Point centre;
        float radius, hole;  ///< without a hole it is filled
        Colour colour;
    };
    struct Rectangle {
        Area area;
        Colour colour;
    };
    struct Image {
        enum class Use : std::uint8_t { WHOLE, TILED, PART };
        std::uint32_t texture;
        Use use;
        Area area, part;
        Colour colour;
    };
    struct NinePatch {
        std::uint32_t texture;
        Area area, margins;
        Colour colour;
    };
    struct BoxShape {
        Area area;
        // An index into `boxes`. A variant is as large as its largest member, so a whole box in
        // here could make every command larger.
        std::uint32_t box;
    };
    struct Polygon {
        Part points;
        Part uvs;  ///< none without a texture
        std::uint32_t texture;
        Colour colour;
    };
    struct Triangles {
        Part points;
        std::uint32_t colours;
        Part uvs;  ///< none without a texture
        std::uint32_t texture;
    };
    struct Letters {
        Font font;
        Part text;
        Point position;
        // A width below 0 sets no limit, and the alignment is then ignored.
        float size, outline, width;
        Item::Align align;
        Colour colour;
    };
    using Shape =
        std::variant<Stroke, Disc, Rectangle, Image, NinePatch, BoxShape, Polygon, Triangles, Letters>;

    struct Command {
        template <class S>
        Command(std::size_t transform, const S& shape)
            : transform(static_cast<std::uint32_t>(transform)), shape(shape) {}

        // With two transforms set, this is 2 and means `transforms[1]`; 0 means that none was set
        // yet.
        std::uint32_t transform;  ///< how many were set before it: the last of them counts
        Shape shape;
    };

    // The highest number, far beyond what `add_texture` returns in practice.
    static constexpr std::uint32_t NO_TEXTURE = ~0U;

    std::vector<Command> commands;
    std::vector<Matrix> transforms;
    std::vector<Texture> textures;
    std::vector<Point> points;  ///< places, and texture coordinates
    std::vector<Colour> colours;
    std::vector<Box> boxes;
    std::string letters;

    template <class S>
    void add(const S& shape) {
        commands.emplace_back(transforms.size(), shape);
    }
    std::uint32_t add_texture(const Texture& texture) {
        // Compares only with the last one, which is cheap and catches repeated use in a row: A, A,
        // B, A get the numbers 0, 0, 1, 2.
        if (textures.empty() || textures.back() != texture) textures.push_back(texture);
        return static_cast<std::uint32_t>(textures.size() - 1);
    }
    Part add_points(std::span<const Vec2> added) {
        // The start has to be noted before the points are added. An empty span gives a part with a
        // count of 0.
        const Part part{static_cast<std::uint32_t>(points.size()), static_cast<std::uint32_t>(added.size())};
        for (const Vec2 p : added) points.emplace_back(p);
        return part;
    }

    // All lists are emptied together, since commands left behind would point at entries that are
    // gone. Indices and parts from before are void afterwards.
    void clear() {
        commands.clear();
        transforms.clear();
        textures.clear();
        points.clear();
        colours.clear();
        boxes.clear();
        letters.clear();
    }
};
