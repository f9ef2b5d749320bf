#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <utility>

#include "engine/box.h"
#include "engine/font.h"
#include "engine/material.h"
#include "engine/matrix.h"
#include "engine/texture.h"

struct ItemNode;

/// What the canvas shows: a tree of items, each with its recorded drawing. An item stays on the screen as it
/// was recorded, frame after frame, until it is cleared and recorded anew; moving, tinting or hiding it
/// records nothing.
///
/// Whoever holds the Item owns it: it goes when the Item goes, in any order with its parent and children.
/// Children without a parent are not shown until they get another.
///
///     Item badge(&layer);
///     badge.draw_circle({0, 0}, 17, BLACK);
///     badge.set_position({200, 80});
class Item {
  public:
    Item() : Item(nullptr) {}
    explicit Item(Item* parent);
    Item(Item&& other) noexcept : node_(std::exchange(other.node_, nullptr)) {}
    Item& operator=(Item&& other) noexcept {
        std::swap(node_, other.node_);
        return *this;
    }
    ~Item() { free_item(); }

    /// Takes it off the screen for good; a second call does nothing. Afterwards it is false, and only good to
    /// be replaced.
    void free_item();
    explicit operator bool() const { return node_ != nullptr; }

    // The tree: Children are drawn above their parent's own drawing, in the order of their index, then
    // of their coming.

    void set_parent(Item* parent);
    void set_order(int index);
    int order() const;
    /// Draws it behind its parent's own drawing.
    void set_behind(bool behind);
    /// Orders the children by the y of their positions, so that what stands lower covers what stands higher.
    void set_sorted_by_y(bool sorted);

    // Its place: scaled and turned around the pivot, then moved. A full matrix replaces all of it.

    void set_position(Vec2 position);
    void set_rotation(double angle);
    void set_scale(Vec2 scale);
    void set_scale(double scale) { set_scale({scale, scale}); }
    void set_pivot(Vec2 pivot);
    void set_matrix(const Matrix& matrix);

    Vec2 position() const;
    Vec2 scale() const;
    /// Where it lies in its parent, and in the world or layer that holds it all.
    Matrix matrix() const;
    Matrix matrix_to_root() const;

    // Its look.

    /// Multiplies it and everything below it; the other multiplies only its own drawing.
    void set_tint(const Colour& tint);
    void set_own_tint(const Colour& tint);
    Colour tint() const;

    /// Hides or shows it with everything below it.
    void set_visible(bool visible);
    bool visible() const;
    /// For whoever knows that nobody can see it where it is: it stays visible, but is not drawn until then.
    void leave_out(bool out);
    /// Whether it and all above it are visible and lead to the canvas.
    bool shown() const;
    /// The layers of visibility on which it stands, one bit each. It is drawn, with all below it, when the
    /// canvas shows one of them (`Canvas::set_mask`).
    void set_mask(std::uint32_t layers);

    void set_material(const Material& material);
    /// For it and everything below it; an item's own material comes first.
    void set_subtree_material(const Material& material);

    /// How its textures are read between and beyond their pixels. MIPMAPS also smooths what is drawn small.
    enum class Filter : std::uint8_t { NEAREST, LINEAR, MIPMAPS };
    void set_filter(Filter filter);
    /// Texture coordinates beyond 0 to 1 repeat the picture instead of drawing out its edge.
    void set_repeat(bool repeat);

    /// Shows it and everything below it only inside a rectangle of its coordinates.
    void set_clip(std::optional<Rect> area);

    // Its drawing. The order of the calls is the layering. Colours multiply textures; an absent texture
    // or font draws nothing. A width of -1 is one pixel, whatever the zoom. A rectangle whose right lies left
    // of its left, or its bottom above its top, mirrors the texture.

    /// Empties the drawing; the item keeps its place, order and look.
    void clear();

    void draw_line(Vec2 from, Vec2 to, const Colour& colour, double width = -1, bool antialiased = false);
    void draw_dashed_line(Vec2 from, Vec2 to, const Colour& colour, double width = -1, double dash = 2,
                          bool antialiased = false);
    void draw_polyline(std::span<const Vec2> points, const Colour& colour, double width = -1,
                       bool antialiased = false);
    /// Angles run clockwise from the right, in radians. The arc has `points` points.
    void draw_arc(Vec2 centre, double radius, double from, double to, int points, const Colour& colour,
                  double width = -1, bool antialiased = false);
    void draw_circle(Vec2 centre, double radius, const Colour& colour);
    /// The radius leads to the middle of the ring's width.
    void draw_ring(Vec2 centre, double radius, const Colour& colour, double width);

    void draw_rect(const Rect& rect, const Colour& colour);
    void draw_rect_outline(const Rect& rect, const Colour& colour, double width = -1);
    void draw_box(const Rect& rect, const Box& box);

    /// The outline may be concave, but not cross itself.
    void draw_colored_polygon(std::span<const Vec2> points, const Colour& colour);
    void draw_textured_polygon(std::span<const Vec2> points, std::span<const Vec2> uvs,
                               const Texture& texture, const Colour& modulate = WHITE);
    /// Every three points are a triangle.
    void draw_triangles(std::span<const Vec2> points, std::span<const Colour> colours);
    void draw_triangles(std::span<const Vec2> points, std::span<const Colour> colours,
                        std::span<const Vec2> uvs, const Texture& texture);

    /// Stretched over the rectangle, or with `tile` repeated across it in its own size.
    void draw_texture_rect(const Texture& texture, const Rect& rect, bool tile = false,
                           const Colour& modulate = WHITE);
    /// A part of the texture, given in its pixels.
    void draw_texture_part(const Texture& texture, const Rect& rect, const Rect& part,
                           const Colour& modulate = WHITE);
    /// The outer `margins` pixels of the texture keep their size, the rest stretches.
    void draw_nine_patch(const Texture& texture, const Rect& rect, const Sides& margins,
                         const Colour& modulate = WHITE);

    /// `position` is the left end of the baseline. With a width, the text is aligned in it and cut off at it.
    enum class Align : std::uint8_t { LEFT, CENTER, RIGHT };
    void draw_string(Font font, Vec2 position, std::string_view text, Align align = Align::LEFT,
                     double width = -1, double size = 16, const Colour& colour = WHITE);
    /// A stroke along the letters' outlines, `outline` wide: half of it shows around a text drawn above it.
    void draw_string_outline(Font font, Vec2 position, std::string_view text, Align align = Align::LEFT,
                             double width = -1, double size = 16, double outline = 1,
                             const Colour& colour = WHITE);

    /// For what is recorded after it, until the next one or `clear`.
    void draw_set_transform(Vec2 position, double rotation = 0, Vec2 scale = {1, 1});
    void draw_set_transform_matrix(const Matrix& matrix);

    // Drawing on demand.

    /// Before a frame in which the item is shown, and after `repaint` was asked for, it is cleared and
    /// `painter` records it anew. Setting one asks for the first time.
    void set_painter(std::function<void(Item&)> painter);
    void repaint();

  private:
    friend struct ItemNode;
    friend void run_painters();
    explicit Item(ItemNode& borrowed) : node_(&borrowed) {}

    ItemNode* node_ = nullptr;
};
