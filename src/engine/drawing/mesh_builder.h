#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/drawing/mesh.h"

/// Makes the quads of one recording: `mesh_lines.cpp` those of lines, `mesh_boxes.cpp` those of what is
/// round, `mesh_text.cpp` those of text, `mesh.cpp` the rest.
class MeshBuilder {
  public:
    MeshBuilder(const Recording& recording, Detail detail, Mesh& mesh)
        : recording_(recording), detail_(detail), mesh_(mesh) {}

    void build();

  private:
    void set_transform(const Matrix& matrix);
    Point placed(Point p) const { return x_ * p.x + y_ * p.y + origin_; }

    /// Goes on with the last run when it draws the same way.
    Mesh::Run& run(const Mesh::Run& like);
    /// Four corners in order around the quad, still to be coloured.
    Corner* quad(const Mesh::Run& like, Point a, Point b, Point c, Point d);
    /// One with the texture coordinates of `uv`.
    void rectangle(const Mesh::Run& like, const Area& area, const Area& uv, const Colour& tint);
    /// The inside of a convex outline.
    void fan(std::span<const Point> outline, const Colour& fill);
    /// Between two closed outlines with equally many points.
    void band(std::span<const Point> inner, std::span<const Point> outer, const Colour& in,
              const Colour& out);
    /// How many straight pieces look like a part of a circle.
    int steps(float radius, float share) const;
    /// The texture, once it is there; until then, what it would fill is left out.
    TextureData* texture(std::uint32_t number, std::span<const Point> outline);
    TextureData* texture(std::uint32_t number, const Area& area);
    /// Something isn't to be seen now, but the mesh reaches as far as if it were.
    void leave_out(std::span<const Point> outline);

    void add(const Recording::Rectangle& shape);
    void add(const Recording::Image& image);
    void add(const Recording::NinePatch& patch);
    void add(const Recording::Polygon& polygon);
    void add(const Recording::Triangles& triangles);

    void add(const Recording::Stroke& stroke);
    void dashes(std::span<const Point> points, const Recording::Stroke& stroke, float width);
    void line(std::span<const Point> points, float width, const Recording::Stroke& stroke);
    /// Fades over one pixel outside a polygon.
    void soft_edge(std::span<const Point> polygon, const Colour& colour);
    bool set_line(std::span<const Point> points, bool closed);
    void fade_ends();
    void rail(float distance, bool closed, std::vector<Point>& result) const;
    void lengthwise(std::span<const Point> left, std::span<const Point> right, const Colour& on_left,
                    const Colour& on_right, bool closed);

    void add(const Recording::Disc& disc);
    void add(const Recording::BoxShape& shape);
    void outline(const Area& area, const Box::Corners& radii, float inset, float reach,
                 std::vector<Point>& result) const;
    void uneven_border(const Area& area, const Box& box);
    void shadow(const Area& area, const Box& box);

    void add(const Recording::Letters& text);

    /// Lists that are needed meanwhile; kept, since meshes are built in every frame.
    struct Scratch {
        std::vector<Point> line;
        std::vector<float> opacity;  ///< of the line's points
        std::vector<Point> inner, outer;
        std::vector<Colour> inner_colours, outer_colours;
        std::vector<std::uint32_t> triangles;
    };
    static inline Scratch scratch;

    const Recording& recording_;
    const Detail detail_;
    Mesh& mesh_;

    Point x_, y_, origin_;  ///< the transform of the command
    bool upright_ = true;   ///< and equally large in both directions
    float scale_ = 1;       ///< pixels for one unit of the command
    float pixel_ = 1;       ///< units of the command for one pixel
};

constexpr std::array<Point, 4> corners_of(const Area& a) {
    return {Point{a.left, a.top}, {a.right, a.top}, {a.right, a.bottom}, {a.left, a.bottom}};
}

void set_colour(Corner& corner, const Colour& colour);
void set_colours(Corner* quad, const Colour& colour);

constexpr Colour invisible(const Colour& colour) { return colour.with_alpha(0); }
