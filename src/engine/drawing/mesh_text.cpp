/*
 * Turns a run of letters into one textured quad for each glyph that can be seen. It first chooses
 * the size in which glyphs are made, either exactly that of the screen or one of a few fixed ones,
 * and from it `unit`, the length of a glyph's pixel in the text's own units. `lay_out` then hands
 * over the letters, whose places are multiples of the text size.
 */
#include <algorithm>
#include <cmath>

#include "engine/drawing/font_face.h"
#include "engine/drawing/mesh_builder.h"

namespace {

constexpr double LARGEST_GLYPHS = 192;
constexpr double SMALL_GLYPHS = 24;

}  // namespace

void MeshBuilder::add(const Recording::Letters& text) {
    mesh_.scalable = false;
    const auto letters = std::string_view(recording_.letters).substr(text.text.first, text.text.count);
    float start = 0;
    if (text.width >= 0 && text.align != Item::Align::LEFT) {
        const float room = text.width - static_cast<float>(text.font.width(letters, text.size));
        // Text wider than its room starts at the left whatever its alignment.
        start = std::max(room, 0.0F) * (text.align == Item::Align::RIGHT ? 1 : 0.5F);
    }

    // On the screen a pixel of a glyph is a pixel there. In the world, glyphs are made in few sizes and
    // scaled.
    double pixels = text.size * scale_;
    const bool exact = !detail_.zooms && pixels <= LARGEST_GLYPHS;
    // Takes the next larger size; as the search stops before the last one, that one serves for
    // everything above.
    if (!exact)
        pixels = *std::lower_bound(std::begin(Font::WORLD_SIZES), std::end(Font::WORLD_SIZES) - 1, pixels);
    if (pixels < 1) {
        const float width = static_cast<float>(text.font.width(letters, text.size));
        const Point& at = text.position;
        return leave_out(corners_of({at.x, at.y - text.size, at.x + width, at.y + text.size}));
    }
    const float unit = exact ? pixel_ : text.size / static_cast<float>(pixels);
    double outline = text.outline / unit;
    // Whole outlines keep the number of shapes small, and at least 1 keeps a thin one from
    // vanishing: 0.3 becomes 1, 2.6 becomes 3.
    if (!exact && outline > 0) outline = std::max(std::round(outline), 1.0);
    FontFace::Shape shape = FontFace::Shape::of(pixels, outline);

    const Point pen = text.position + Point{start, 0};
    const bool snaps = exact && upright_;
    Mesh::Run like{.snaps = snaps, .anchor = snaps ? placed(pen) : Point()};
    lay_out(text.font, letters, [&](const FontFace::Letter& letter, float at) {
        // A letter that would end beyond the width is left out whole, with one glyph pixel to
        // spare for rounding.
        if (text.width >= 0 && start + (at + letter.advance) * text.size > text.width + unit) return;
        float left = at * text.size / unit;
        if (snaps) {
            // Letters stand on whole pixels; a part of one is drawn into the glyph, more finely in small
            // text.
            const int step = pixels < SMALL_GLYPHS ? 1 : 2;
            // At 5.3 small text gets 21 quarters, so pixel 5 and shift 1; larger text gets 22, so
            // pixel 5 and shift 2. Left of 0, -1 becomes pixel -1 and shift 3.
            const int quarters = static_cast<int>(std::lround(left * 4 / static_cast<float>(step))) * step;
            shape.shift = quarters & 3;
            left = static_cast<float>(quarters >> 2);
        }
        const FontFace::Glyph& glyph = letter.face->glyph(letter.glyph, shape);
        if (!glyph.sheet) return;
        like.glyphs = glyph.sheet;
        const float width = static_cast<float>(glyph.width), height = static_cast<float>(glyph.height);
        const Point corner =
            pen + Point{left + static_cast<float>(glyph.left), static_cast<float>(glyph.top)} * unit;
        rectangle(
            like, {corner.x, corner.y, corner.x + width * unit, corner.y + height * unit},
            {glyph.u, glyph.v, glyph.u + width / Sheet::GLYPH_SIDE, glyph.v + height / Sheet::GLYPH_SIDE},
            text.colour);
    });
}
