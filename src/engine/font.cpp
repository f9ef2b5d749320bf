#include "engine/font.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "base/log.h"
#include "engine/assets.h"
#include "engine/drawing/changes.h"
#include "engine/drawing/font_face.h"

#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace {

FT_Library freetype() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

/// All glyphs that were drawn, of all fonts, sizes and outlines.
class GlyphStore {
  public:
    static constexpr std::size_t MOST_SHEETS = 16;

    FontFace::Glyph* find(std::uint64_t key) {
        const auto found = glyphs_.find(key);
        return found == glyphs_.end() ? nullptr : &found->second;
    }

    FontFace::Glyph& add(std::uint64_t key, FontFace::Glyph glyph, const FT_Bitmap& bitmap) {
        glyph.width = static_cast<int>(bitmap.width) + 2;
        glyph.height = static_cast<int>(bitmap.rows) + 2;
        --glyph.left;
        --glyph.top;
        if (bitmap.width > 0 && bitmap.rows > 0) {
            const auto [sheet, place] = take(glyph.width, glyph.height);
            if (sheet) {
                cell_.assign(static_cast<std::size_t>(glyph.width) * glyph.height, 0);
                for (unsigned row = 0; row < bitmap.rows; ++row)
                    std::copy_n(bitmap.buffer + static_cast<std::ptrdiff_t>(row) * bitmap.pitch, bitmap.width,
                                &cell_[(row + 1) * static_cast<std::size_t>(glyph.width) + 1]);
                sheet->write(place.x, place.y, glyph.width, glyph.height, cell_.data());
                glyph.sheet = sheet;
                glyph.u = static_cast<float>(place.x) / Sheet::GLYPH_SIDE;
                glyph.v = static_cast<float>(place.y) / Sheet::GLYPH_SIDE;
            }
        }
        return glyphs_.insert_or_assign(key, glyph).first->second;
    }

    bool full() const { return sheets_.size() > MOST_SHEETS; }

    /// Forgets the half that was not drawn for longest.
    void make_room() {
        std::sort(sheets_.begin(), sheets_.end(),
                  [](const auto& a, const auto& b) { return a->last_use() > b->last_use(); });
        sheets_.resize(MOST_SHEETS / 2);
        std::erase_if(glyphs_, [this](const auto& entry) {
            const Sheet* const sheet = entry.second.sheet;
            return sheet && std::none_of(sheets_.begin(), sheets_.end(),
                                         [sheet](const auto& kept) { return kept.get() == sheet; });
        });
    }

  private:
    std::pair<Sheet*, Shelves::Place> take(int width, int height) {
        for (const auto& sheet : sheets_)
            if (const auto place = sheet->shelves.take(width, height)) return {sheet.get(), *place};
        if (std::max(width, height) > Sheet::GLYPH_SIDE) return {};
        auto& added = sheets_.emplace_back(
            std::make_unique<Sheet>(Sheet::Kind::GLYPHS, Sheet::GLYPH_SIDE, Sheet::GLYPH_SIDE));
        return {added.get(), *added->shelves.take(width, height)};
    }

    std::unordered_map<std::uint64_t, FontFace::Glyph> glyphs_;
    std::vector<std::unique_ptr<Sheet>> sheets_;
    std::vector<std::uint8_t> cell_;
};

GlyphStore& store() {
    static GlyphStore one;
    return one;
}

}  // namespace

FontFace::Letter FontFace::letter(char32_t character) {
    if (character < COMMON) {
        Letter& known = common[character];
        if (!known.face) known = find(character);
        return known;
    }
    const auto known = rare.find(character);
    return known != rare.end() ? known->second : rare.emplace(character, find(character)).first->second;
}

FontFace::Letter FontFace::find(char32_t character) {
    FontFace* owner = this;
    unsigned index = FT_Get_Char_Index(face, character);
    for (std::size_t i = 0; index == 0 && i < fallbacks.size(); ++i) {
        owner = of(fallbacks[i]);
        index = FT_Get_Char_Index(owner->face, character);
    }
    if (index == 0) owner = this;
    FT_Fixed advance = 0;
    FT_Get_Advance(owner->face, index, FT_LOAD_NO_SCALE, &advance);
    return {owner, index, static_cast<float>(advance) / static_cast<float>(owner->face->units_per_EM)};
}

float FontFace::kerning(const Letter& left, const Letter& right) {
    if (left.face != right.face || !FT_HAS_KERNING(left.face->face)) return 0;
    FT_Vector way{};
    FT_Get_Kerning(left.face->face, left.glyph, right.glyph, FT_KERNING_UNSCALED, &way);
    return static_cast<float>(way.x) / static_cast<float>(left.face->face->units_per_EM);
}

const FontFace::Glyph& FontFace::glyph(unsigned index, Shape shape) {
    const std::uint64_t key =
        static_cast<std::uint64_t>(number) << 58 | static_cast<std::uint64_t>(index) << 42 |
        static_cast<std::uint64_t>(shape.size) << 24 | static_cast<std::uint64_t>(shape.outline) << 4 |
        static_cast<std::uint64_t>(shape.shift);
    if (const Glyph* known = store().find(key)) return *known;

    if (raster_size != shape.size) FT_Set_Char_Size(face, 0, shape.size * 16, 72, 72);
    raster_size = shape.size;
    FT_Glyph drawn = nullptr;
    if (FT_Load_Glyph(face, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(face->glyph, &drawn) != 0)
        return store().add(key, {}, {});
    if (shape.outline > 0) {
        FT_Stroker pen = nullptr;
        FT_Stroker_New(freetype(), &pen);
        FT_Stroker_Set(pen, shape.outline * 8, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_Stroke(&drawn, pen, 1);
        FT_Stroker_Done(pen);
    }
    FT_Vector shift{shape.shift * 16, 0};
    const bool visible = FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, &shift, 1) == 0;
    const auto* const bitmap = reinterpret_cast<const FT_BitmapGlyphRec*>(drawn);
    const Glyph& added = visible
                             ? store().add(key, {.left = bitmap->left, .top = -bitmap->top}, bitmap->bitmap)
                             : store().add(key, {}, {});
    FT_Done_Glyph(drawn);
    return added;
}

void FontFace::make_room() {
    if (!store().full()) return;
    store().make_room();
    ++generation;
    changes.pixels();
}

Font Font::load(const std::string& path) {
    static std::map<std::string, std::unique_ptr<FontFace>> faces;
    const auto [entry, added] = faces.try_emplace(path);
    if (!added) return Font(entry->second.get());

    auto bytes = assets::read(path);
    auto face = std::make_unique<FontFace>();
    face->bytes = bytes ? std::move(*bytes) : std::string();
    face->number = static_cast<int>(faces.size());
    if (FT_New_Memory_Face(freetype(), reinterpret_cast<const FT_Byte*>(face->bytes.data()),
                           static_cast<FT_Long>(face->bytes.size()), 0, &face->face) != 0) {
        logs::warning("{}: no font", path);
        return {};
    }
    entry->second = std::move(face);
    return Font(entry->second.get());
}

void Font::set_fallbacks(std::vector<Font> fonts) const {
    if (!face_) return;
    std::erase(fonts, Font());
    face_->fallbacks = std::move(fonts);
    face_->common = {};
    face_->rare.clear();
}

double Font::ascent(double size) const {
    return face_ ? size * face_->face->ascender / face_->face->units_per_EM : 0;
}

double Font::descent(double size) const {
    return face_ ? -size * face_->face->descender / face_->face->units_per_EM : 0;
}

double Font::line_height(double size) const {
    return face_ ? size * face_->face->height / face_->face->units_per_EM : 0;
}

double Font::width(std::string_view text, double size) const {
    return size * lay_out(*this, text, [](const FontFace::Letter&, float) {});
}

void Font::prepare(std::string_view text, double pixels, double outline) const {
    const FontFace::Shape shape = FontFace::Shape::of(pixels, outline);
    lay_out(*this, text,
            [&](const FontFace::Letter& letter, float) { letter.face->glyph(letter.glyph, shape); });
}
