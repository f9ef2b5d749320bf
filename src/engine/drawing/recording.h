#pragma once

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
    constexpr bool operator==(const Point&) const = default;
    constexpr float dot(Point o) const { return x * o.x + y * o.y; }
    constexpr float cross(Point o) const { return x * o.y - y * o.x; }
    float length() const { return std::sqrt(dot(*this)); }
};

struct Area {
    float left = 0, top = 0, right = 0, bottom = 0;

    Area() = default;
    constexpr Area(float l, float t, float r, float b) : left(l), top(t), right(r), bottom(b) {}
    constexpr explicit Area(const Rect& r)
        : Area(static_cast<float>(r.left), static_cast<float>(r.top), static_cast<float>(r.right),
               static_cast<float>(r.bottom)) {}
};

/// What an item was told to draw, in order. Clearing keeps the memory, since much is recorded anew each
/// frame.
struct Recording {
    /// Entries of one of the lists below.
    struct Part {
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
        float size, outline, width;
        Item::Align align;
        Colour colour;
    };
    using Shape =
        std::variant<Stroke, Disc, Rectangle, Image, NinePatch, BoxShape, Polygon, Triangles, Letters>;

    struct Command {
        std::uint32_t transform;  ///< how many were set before it: the last of them counts
        Shape shape;
    };

    static constexpr std::uint32_t NO_TEXTURE = ~0U;

    std::vector<Command> commands;
    std::vector<Matrix> transforms;
    std::vector<Texture> textures;
    std::vector<Point> points;  ///< places, and texture coordinates
    std::vector<Colour> colours;
    std::vector<Box> boxes;
    std::string letters;

    void add(const Shape& shape) {
        commands.push_back({static_cast<std::uint32_t>(transforms.size()), shape});
    }
    std::uint32_t add_texture(const Texture& texture) {
        if (textures.empty() || textures.back() != texture) textures.push_back(texture);
        return static_cast<std::uint32_t>(textures.size() - 1);
    }
    Part add_points(std::span<const Vec2> added) {
        const Part part{static_cast<std::uint32_t>(points.size()), static_cast<std::uint32_t>(added.size())};
        for (const Vec2 p : added) points.emplace_back(p);
        return part;
    }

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
