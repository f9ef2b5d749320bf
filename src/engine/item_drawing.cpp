/*
 * Turns drawing calls into commands in the item's recording; nothing is drawn here. Points,
 * colours, boxes and letters go into stores that the commands share, and a command refers to its
 * data by position there. Most calls pass through `record`, which creates the recording when
 * needed and marks the mesh as old. Calls that can show nothing, such as those with an absent
 * texture, mostly return before that and leave the item unchanged.
 */
#include <algorithm>
#include <cassert>
#include <numbers>

#include "engine/drawing/changes.h"
#include "engine/drawing/item_node.h"

namespace {

/// The item's recording, about to grow.
Recording& record(ItemNode* node) {
    // Must happen for every addition, or the item would go on showing the mesh built from the
    // shorter recording.
    node->mesh_is_old = true;
    node->touch();
    if (!node->recording) node->recording = std::make_unique<Recording>();
    return *node->recording;
}

// A texture that is still LOADING passes, so its command is recorded before the picture has been
// read.
bool absent(const Texture& texture) { return texture.state() == Texture::State::ABSENT; }

float single(double value) { return static_cast<float>(value); }

}  // namespace

void Item::clear() {
    if (!node_->recording) return;
    // Without commands there was nothing to see, so the node needs no touch. The recording itself
    // is kept for the next drawing.
    if (!node_->recording->commands.empty()) node_->touch();
    node_->recording->clear();
    node_->mesh_is_old = true;
}

void Item::draw_line(Vec2 from, Vec2 to, const Colour& colour, double width, bool antialiased) {
    const Vec2 points[] = {from, to};
    draw_polyline(points, colour, width, antialiased);
}

void Item::draw_dashed_line(Vec2 from, Vec2 to, const Colour& colour, double width, double dash,
                            bool antialiased) {
    const Vec2 points[] = {from, to};
    Recording& r = record(node_);
    // The dash length sets this apart from `draw_polyline`, which passes 0 for an unbroken line.
    r.add(Recording::Stroke{r.add_points(points), colour, single(width), single(dash), false, antialiased});
}

void Item::draw_polyline(std::span<const Vec2> points, const Colour& colour, double width, bool antialiased) {
    Recording& r = record(node_);
    r.add(Recording::Stroke{r.add_points(points), colour, single(width), 0, false, antialiased});
}

void Item::draw_arc(Vec2 centre, double radius, double from, double to, int points, const Colour& colour,
                    double width, bool antialiased) {
    std::vector<Vec2> line;
    // Dividing by one less than the number of points puts a point on both ends: 3 points from 0 to
    // 2 radians lie at 0, 1 and 2. For a single point, `max` prevents a division by zero and it
    // lies at `from`.
    for (int i = 0; i < points; ++i)
        line.push_back(centre + Vec2::at_angle(from + (to - from) * i / std::max(points - 1, 1)) * radius);
    draw_polyline(line, colour, width, antialiased);
}

void Item::draw_circle(Vec2 centre, double radius, const Colour& colour) {
    // An inner radius of 0 makes the disc full; `draw_ring` uses the same command with a hole.
    record(node_).add(Recording::Disc{Point(centre), single(radius), 0, colour});
}

void Item::draw_ring(Vec2 centre, double radius, const Colour& colour, double width) {
    record(node_).add(
        Recording::Disc{Point(centre), single(radius + width / 2), single(radius - width / 2), colour});
}

void Item::draw_rect(const Rect& rect, const Colour& colour) {
    record(node_).add(Recording::Rectangle{Area(rect), colour});
}

void Item::draw_rect_outline(const Rect& rect, const Colour& colour, double width) {
    const Vec2 corners[] = {
        {rect.left, rect.top}, {rect.right, rect.top}, {rect.right, rect.bottom}, {rect.left, rect.bottom}};
    Recording& r = record(node_);
    // Four corners are enough, since `true` closes the stroke from the last one back to the first.
    r.add(Recording::Stroke{r.add_points(corners), colour, single(width), 0, true, false});
}

void Item::draw_box(const Rect& rect, const Box& box) {
    Recording& r = record(node_);
    r.boxes.push_back(box);
    // The index is taken after the box was added, so the first box gets 0.
    r.add(Recording::BoxShape{Area(rect), static_cast<std::uint32_t>(r.boxes.size() - 1)});
}

void Item::draw_colored_polygon(std::span<const Vec2> points, const Colour& colour) {
    // Fewer than three corners enclose nothing.
    if (points.size() < 3) return;
    Recording& r = record(node_);
    r.add(Recording::Polygon{r.add_points(points), {}, Recording::NO_TEXTURE, colour});
}

void Item::draw_textured_polygon(std::span<const Vec2> points, std::span<const Vec2> uvs,
                                 const Texture& texture, const Colour& modulate) {
    // Each corner needs its own texture coordinate. The assertion is gone in builds with NDEBUG,
    // so callers have to see to it.
    assert(uvs.size() == points.size());
    if (points.size() < 3 || absent(texture)) return;
    Recording& r = record(node_);
    const Recording::Part places = r.add_points(points);
    // Texture coordinates go through `add_points` like the corners, and so get a part of their
    // own.
    r.add(Recording::Polygon{places, r.add_points(uvs), r.add_texture(texture), modulate});
}

void Item::draw_triangles(std::span<const Vec2> points, std::span<const Colour> colours) {
    assert(colours.size() == points.size());
    if (points.empty()) return;
    Recording& r = record(node_);
    // Has to be read before the colours are added: with 6 colours already there, the new ones
    // start at 6. Only the start is kept, as there are as many colours as points.
    const auto first = static_cast<std::uint32_t>(r.colours.size());
    r.colours.insert(r.colours.end(), colours.begin(), colours.end());
    r.add(Recording::Triangles{r.add_points(points), first, {}, Recording::NO_TEXTURE});
}

void Item::draw_triangles(std::span<const Vec2> points, std::span<const Colour> colours,
                          std::span<const Vec2> uvs, const Texture& texture) {
    assert(colours.size() == points.size() && uvs.size() == points.size());
    if (points.empty() || absent(texture)) return;
    Recording& r = record(node_);
    const auto first = static_cast<std::uint32_t>(r.colours.size());
    r.colours.insert(r.colours.end(), colours.begin(), colours.end());
    const Recording::Part places = r.add_points(points);
    r.add(Recording::Triangles{places, first, r.add_points(uvs), r.add_texture(texture)});
}

void Item::draw_texture_rect(const Texture& texture, const Rect& rect, bool tile, const Colour& modulate) {
    if (absent(texture)) return;
    using Image = Recording::Image;
    Recording& r = record(node_);
    // The empty area stands where `draw_texture_part` gives its part; the whole picture is used
    // here, tiled or not.
    r.add(Image{
        r.add_texture(texture), tile ? Image::Use::TILED : Image::Use::WHOLE, Area(rect), {}, modulate});
}

void Item::draw_texture_part(const Texture& texture, const Rect& rect, const Rect& part,
                             const Colour& modulate) {
    if (absent(texture)) return;
    Recording& r = record(node_);
    r.add(Recording::Image{r.add_texture(texture), Recording::Image::Use::PART, Area(rect), Area(part),
                           modulate});
}

void Item::draw_nine_patch(const Texture& texture, const Rect& rect, const Sides& margins,
                           const Colour& modulate) {
    if (absent(texture)) return;
    Recording& r = record(node_);
    // This Area holds four distances from the edges, not a rectangle: margins of 8 all round give
    // 8 four times.
    r.add(Recording::NinePatch{r.add_texture(texture), Area(rect),
                               Area(Rect{margins.left, margins.top, margins.right, margins.bottom}),
                               modulate});
}

void Item::draw_string(Font font, Vec2 position, std::string_view text, Align align, double width,
                       double size, const Colour& colour) {
    // Plain text takes the same way as outlined text, with an outline of 0.
    draw_string_outline(font, position, text, align, width, size, 0, colour);
}

void Item::draw_string_outline(Font font, Vec2 position, std::string_view text, Align align, double width,
                               double size, double outline, const Colour& colour) {
    if (!font || text.empty()) return;
    Recording& r = record(node_);
    // The start is read before the text is added, and the length counts bytes, not characters.
    // With 5 bytes stored, "abc" gets start 5 and length 3.
    const Recording::Part letters{static_cast<std::uint32_t>(r.letters.size()),
                                  static_cast<std::uint32_t>(text.size())};
    // Copies the text, so the caller's string may go right after the call.
    r.letters.append(text);
    r.add(Recording::Letters{font, letters, Point(position), single(size), single(outline), single(width),
                             align, colour});
}

void Item::draw_set_transform(Vec2 position, double rotation, Vec2 scale) {
    draw_set_transform_matrix(Matrix::placed(position, rotation, scale));
}

// The matrix is stored as given, not multiplied with the one before. It adds no command, but still
// touches the item through `record`.
void Item::draw_set_transform_matrix(const Matrix& matrix) { record(node_).transforms.push_back(matrix); }
