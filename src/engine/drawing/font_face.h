#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H

#include <array>
#include <cmath>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/text.h"
#include "engine/drawing/sheet.h"
#include "engine/font.h"

/// A typeface as FreeType reads it, and its glyphs as they were last needed.
struct FontFace {
    /// The glyph of a character, perhaps from a fallback. Lengths are for size 1.
    struct Letter {
        FontFace* face;
        unsigned glyph;
        float advance;
    };

    /// A glyph drawn on a sheet: the corner of its picture lies at (left, top) from the pen, in pixels.
    struct Glyph {
        Sheet* sheet = nullptr;  ///< none when there is nothing to see
        int left = 0, top = 0, width = 0, height = 0;
        float u = 0, v = 0;
    };

    /// How a glyph is drawn: lengths in quarters of a pixel. `shift` moves it to the right, so that letters
    /// keep their distances.
    struct Shape {
        int size = 0, outline = 0, shift = 0;

        static Shape of(double pixels, double outline) {
            return {static_cast<int>(std::lround(pixels * 4)), static_cast<int>(std::lround(outline * 4))};
        }
    };

    static FontFace* of(Font font) { return font.face_; }
    static Font handle(FontFace* face) { return Font(face); }

    Letter letter(char32_t character);
    /// By how much two neighbours of the same face move together (negative) or apart.
    static float kerning(const Letter& left, const Letter& right);
    const Glyph& glyph(unsigned index, Shape shape);

    /// Forgets what nobody has seen for long when too many sizes have come together, between two frames. What
    /// was made of glyphs is out of date when `generation` has changed.
    static void make_room();
    static inline int generation = 0;

    std::string bytes;
    FT_Face face = nullptr;
    int number = 0;
    std::vector<Font> fallbacks;

    static constexpr std::size_t COMMON = 0x480;  ///< Latin, Greek and Cyrillic
    std::array<Letter, COMMON> common{};
    std::unordered_map<char32_t, Letter> rare;
    int raster_size = 0;

  private:
    Letter find(char32_t character);
};

/// Goes through a text letter by letter: `each(letter, place of its pen)`. The answer is the whole width. All
/// lengths are for size 1.
template <class Each>
float lay_out(Font font, std::string_view text, Each each) {
    FontFace* const face = FontFace::of(font);
    if (!face) return 0;
    float pen = 0;
    FontFace::Letter last{};
    for (std::size_t at = 0; at < text.size();) {
        const FontFace::Letter letter = face->letter(text::next(text, at));
        if (last.face) pen += FontFace::kerning(last, letter);
        each(letter, pen);
        pen += letter.advance;
        last = letter;
    }
    return pen;
}
