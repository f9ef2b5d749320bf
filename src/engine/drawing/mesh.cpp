/*
 * Turns a recording into a mesh: quads in the item's coordinates, grouped into runs that share a
 * texture. build_mesh resets the mesh and lets a MeshBuilder replay the commands in order; the add
 * overloads break their shapes into quads, and quad() puts each into the last run or a new one.
 * The current transform is shared state, set before a shape is added. A texture that is not ready
 * leaves only its outline in the bounds.
 */
#include "engine/drawing/mesh.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/font_face.h"
#include "engine/drawing/mesh_builder.h"
#include "engine/drawing/triangulate.h"

// Writes only the colour bytes, and the gain only when a part exceeds 1. Otherwise the gain stays
// as it was, so the corner should come in with its default of ONE.
void set_colour(Corner& corner, const Colour& c) {
    float k = 255;
    const float most = std::max({c.r, c.g, c.b});
    if (most > 1) {
        // Rounded up, so that the brightest part times k stays within 255. With a brightest part
        // of 2 the gain is 64 and k is 127.5: the 2 is stored as 255 and a 1 as 128. Beyond about
        // 7.97 the gain is at its limit, and the clamp below cuts off the rest.
        corner.gain = static_cast<std::uint8_t>(std::min(std::ceil(most * Corner::ONE), 255.0F));
        k = 255.0F * Corner::ONE / static_cast<float>(corner.gain);
    }
    const auto byte = [](float part) {
        return static_cast<std::uint8_t>(std::clamp(part + 0.5F, 0.0F, 255.0F));
    };
    corner.r = byte(c.r * k);
    corner.g = byte(c.g * k);
    corner.b = byte(c.b * k);
    corner.a = byte(c.a * 255);
}

// Converts the colour once and copies just its five fields, so places, uv and slots that are
// already set survive.
void set_colours(Corner* quad, const Colour& colour) {
    Corner one;
    set_colour(one, colour);
    for (int i = 0; i < 4; ++i) {
        quad[i].r = one.r;
        quad[i].g = one.g;
        quad[i].b = one.b;
        quad[i].a = one.a;
        quad[i].gain = one.gain;
    }
}

void build_mesh(const Recording& recording, Detail detail, Mesh& mesh) {
    mesh.corners.clear();
    mesh.runs.clear();
    mesh.scalable = true;
    mesh.incomplete = false;
    mesh.detail = detail.scale;
    // Noted before the build: should the generation change meanwhile, the mesh counts as outdated
    // when Frame::draw compares the two.
    mesh.glyphs = FontFace::generation;
    mesh.bounds = Area::nowhere();
    MeshBuilder(recording, detail, mesh).build();
    // Starts from what the builder itself took in, since shapes that were left out have no corners
    // to be measured by.
    Area bounds = mesh.bounds;
    for (const Corner& corner : mesh.corners) bounds.take_in(corner.place);
    mesh.bounds = bounds;
}

void MeshBuilder::build() {
    set_transform(Matrix());
    std::uint32_t current = 0;
    for (const Recording::Command& command : recording_.commands) {
        if (command.transform != current) {
            current = command.transform;
            // Transform n is stored at n - 1, because 0 stands for the identity that was set
            // before the loop.
            set_transform(recording_.transforms[current - 1]);
        }
        std::visit([this](const auto& shape) { add(shape); }, command.shape);
    }
}

// Besides the axes this derives how many pixels one unit of the shape covers, and the reverse. A
// matrix of scale 2 at a detail of 1.5 gives a scale_ of 3 and a pixel_ of a third. A collapsed
// matrix gets a pixel_ of 0 instead of a division by zero.
void MeshBuilder::set_transform(const Matrix& matrix) {
    x_ = Point(matrix.x);
    y_ = Point(matrix.y);
    origin_ = Point(matrix.origin);
    upright_ = matrix.upright() && matrix.x.x > 0 && matrix.x.x == matrix.y.y;
    scale_ = static_cast<float>(matrix.scale()) * detail_.scale;
    pixel_ = scale_ > 0 ? 1 / scale_ : 0;
}

// Only the last run is compared, since joining an earlier one would change the order of drawing.
// Discs do not separate runs; the flag is merged instead. The count is left to the caller.
Mesh::Run& MeshBuilder::run(const Mesh::Run& like) {
    if (!mesh_.runs.empty()) {
        Mesh::Run& last = mesh_.runs.back();
        if (last.texture == like.texture && last.glyphs == like.glyphs && last.repeats == like.repeats &&
            last.squeezed == like.squeezed && last.snaps == like.snaps && last.anchor == like.anchor) {
            last.discs |= like.discs;
            return last;
        }
    }
    Mesh::Run& added = mesh_.runs.emplace_back(like);
    added.first = static_cast<std::uint32_t>(mesh_.corners.size() / 4);
    return added;
}

// The run has to be found before the corners are added, because a new one takes its start from
// their present number. The pointer holds only until the next quad, which may move the corners in
// memory.
Corner* MeshBuilder::quad(const Mesh::Run& like, Point a, Point b, Point c, Point d) {
    ++run(like).count;
    const std::size_t first = mesh_.corners.size();
    mesh_.corners.resize(first + 4);
    Corner* const corners = &mesh_.corners[first];
    corners[0].place = placed(a);
    corners[1].place = placed(b);
    corners[2].place = placed(c);
    corners[3].place = placed(d);
    return corners;
}

void MeshBuilder::rectangle(const Mesh::Run& like, const Area& area, const Area& uv, const Colour& tint) {
    Corner* const corners = quad(like, {area.left, area.top}, {area.right, area.top},
                                 {area.right, area.bottom}, {area.left, area.bottom});
    set_colours(corners, tint);
    corners[0].uv = {uv.left, uv.top};
    corners[1].uv = {uv.right, uv.top};
    corners[2].uv = {uv.right, uv.bottom};
    corners[3].uv = {uv.left, uv.bottom};
    // Set for every rectangle, as the mesh does not know its material: Frame::draw_run clears both
    // again unless a material asks for a circle.
    corners[0].across = corners[3].across = corners[0].down = corners[1].down = -Corner::MOST;
    corners[1].across = corners[2].across = corners[2].down = corners[3].down = Corner::MOST;
}

// For a convex outline of at least one point. Each quad covers two triangles that meet at point 0:
// five points give 0 1 2 3 and 0 3 4 4, where the repeated corner leaves a single triangle.
void MeshBuilder::fan(std::span<const Point> outline, const Colour& fill) {
    const std::size_t last = outline.size() - 1;
    for (std::size_t i = 1; i < last; i += 2)
        set_colours(quad({}, outline[0], outline[i], outline[i + 1], outline[std::min(i + 2, last)]), fill);
}

// Joins two closed outlines whose points correspond, so outer needs as many as inner. Starting
// with the last point closes the ring, and the colour runs from one outline to the other.
void MeshBuilder::band(std::span<const Point> inner, std::span<const Point> outer, const Colour& in,
                       const Colour& out) {
    for (std::size_t i = 0, last = inner.size() - 1; i < inner.size(); last = i++) {
        Corner* const corners = quad({}, inner[last], inner[i], outer[i], outer[last]);
        set_colour(corners[0], in);
        set_colour(corners[1], in);
        set_colour(corners[2], out);
        set_colour(corners[3], out);
    }
}

TextureData* MeshBuilder::texture(std::uint32_t number, std::span<const Point> outline) {
    const Texture& texture = recording_.textures[number];
    if (texture) return TextureData::of(texture);
    // Makes Frame::draw build the mesh again, and keeps an empty one from counting as empty for
    // good. Any other state sets nothing here.
    mesh_.incomplete |= texture.state() == Texture::State::LOADING;
    leave_out(outline);
    return nullptr;
}

TextureData* MeshBuilder::texture(std::uint32_t number, const Area& area) {
    return texture(number, corners_of(area));
}

void MeshBuilder::leave_out(std::span<const Point> outline) {
    for (const Point p : outline) mesh_.bounds.take_in(placed(p));
}

void MeshBuilder::add(const Recording::Rectangle& shape) {
    rectangle({}, shape.area, {0, 0, 1, 1}, shape.colour);
}

void MeshBuilder::add(const Recording::Image& image) {
    using Use = Recording::Image::Use;
    TextureData* const data = texture(image.texture, image.area);
    if (!data) return;
    const float width = static_cast<float>(data->width), height = static_cast<float>(data->height);
    const Area& area = image.area;
    Area uv{0, 0, 1, 1};
    // Counts how often the picture fits: 100 units of a picture 32 wide end at 3.125. A mirrored
    // area still counts upwards.
    if (image.use == Use::TILED)
        uv = {0, 0, std::abs(area.right - area.left) / width, std::abs(area.bottom - area.top) / height};
    else if (image.use == Use::PART)
        uv = {image.part.left / width, image.part.top / height, image.part.right / width,
              image.part.bottom / height};
    rectangle({.texture = data, .repeats = image.use == Use::TILED}, area, uv, image.colour);
}

void MeshBuilder::add(const Recording::NinePatch& patch) {
    TextureData* const data = texture(patch.texture, patch.area);
    if (!data) return;
    /// The four cuts in one direction, on the screen and in the texture. A small place squeezes the margins.
    struct Cuts {
        float at[4], uv[4];

        Cuts(float from, float to, float before, float after, int pixels) {
            const float length = static_cast<float>(pixels);
            // Margins of 10 and 30 in a place 20 wide are halved: the cuts lie at 0, 5, 5 and 20,
            // and the empty middle is skipped below. The cuts in the texture stay, so the margins
            // shrink rather than lose their edges.
            const float squeeze = before + after > to - from ? (to - from) / (before + after) : 1;
            at[0] = from, at[1] = from + before * squeeze, at[2] = to - after * squeeze, at[3] = to;
            uv[0] = 0, uv[1] = before / length, uv[2] = 1 - after / length, uv[3] = 1;
        }
    };
    const Cuts x(patch.area.left, patch.area.right, patch.margins.left, patch.margins.right, data->width);
    const Cuts y(patch.area.top, patch.area.bottom, patch.margins.top, patch.margins.bottom, data->height);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            if (x.at[column] < x.at[column + 1] && y.at[row] < y.at[row + 1])
                rectangle({.texture = data, .squeezed = true},
                          {x.at[column], y.at[row], x.at[column + 1], y.at[row + 1]},
                          {x.uv[column], y.uv[row], x.uv[column + 1], y.uv[row + 1]}, patch.colour);
}

void MeshBuilder::add(const Recording::Polygon& polygon) {
    const auto points = std::span(recording_.points).subspan(polygon.points.first, polygon.points.count);
    TextureData* data = nullptr;
    if (polygon.texture != Recording::NO_TEXTURE && !(data = texture(polygon.texture, points))) return;
    const Point* const uvs = data ? &recording_.points[polygon.uvs.first] : nullptr;
    // Takes indices rather than points, so that each corner gets the uv belonging to its place.
    const auto piece = [&](std::size_t a, std::size_t b, std::size_t c, std::size_t d) {
        Corner* const corners = quad({.texture = data}, points[a], points[b], points[c], points[d]);
        set_colours(corners, polygon.colour);
        if (!uvs) return;
        corners[0].uv = uvs[a];
        corners[1].uv = uvs[b];
        corners[2].uv = uvs[c];
        corners[3].uv = uvs[d];
    };
    if (convex(points)) {
        for (std::size_t i = 1; i + 1 < points.size(); i += 2)
            piece(0, i, i + 1, std::min(i + 2, points.size() - 1));
    } else {
        // Refers to the same vector that the next line fills, so the loop sees the result.
        const std::vector<std::uint32_t>& triangles = scratch.triangles;
        triangulate(points, scratch.triangles);
        for (std::size_t i = 0; i < triangles.size(); i += 3)
            piece(triangles[i], triangles[i + 1], triangles[i + 2], triangles[i + 2]);
    }
    // Around a polygon that can be seen through, the soft edge would show where it meets its neighbour.
    if (!data && polygon.colour.a >= 1) soft_edge(points, polygon.colour);
}

void MeshBuilder::add(const Recording::Triangles& triangles) {
    const auto points = std::span(recording_.points).subspan(triangles.points.first, triangles.points.count);
    TextureData* data = nullptr;
    if (triangles.texture != Recording::NO_TEXTURE && !(data = texture(triangles.texture, points))) return;
    const Colour* const colours = &recording_.colours[triangles.colours];
    const Point* const uvs = data ? &recording_.points[triangles.uvs.first] : nullptr;
    // Points left over after the last full three are ignored: seven make two triangles.
    for (std::uint32_t i = 0; i + 2 < points.size(); i += 3) {
        Corner* const corners =
            quad({.texture = data}, points[i], points[i + 1], points[i + 2], points[i + 2]);
        for (std::uint32_t k = 0; k < 4; ++k) {
            // The fourth corner takes the third one's colour and uv, just as it repeats its place.
            const std::uint32_t from = i + std::min(k, 2U);
            set_colour(corners[k], colours[from]);
            if (uvs) corners[k].uv = uvs[from];
        }
    }
}
