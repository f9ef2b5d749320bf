#pragma once

#include <string>
#include <string_view>
#include <vector>

struct FontFace;

/// A typeface, kept for the life of the program. Sizes are in the units of whatever is drawn; the glyphs are
/// always made for the pixels that they cover, so that text is crisp at every zoom.
class Font {
  public:
    /// Absent: as wide as nothing, and draws nothing.
    Font() = default;

    /// From an asset; the same path gives the same font. Absent, and logged, when it cannot be read.
    static Font load(const std::string& path);

    /// Fonts that are asked in turn for signs that this one lacks. Fonts may fall back on each other.
    void set_fallbacks(std::vector<Font> fonts) const;

    /// How far letters reach above and below their baseline, and from one baseline to the next.
    double ascent(double size) const;
    double descent(double size) const;
    double line_height(double size) const;
    double width(std::string_view text, double size) const;

    /// What moves under a camera comes in many zooms; it is drawn from glyphs of these sizes, in pixels.
    static constexpr int WORLD_SIZES[] = {12, 16, 20, 24, 32, 40, 48, 64, 96, 128, 192};

    /// Makes the glyphs ahead, at a size and outline in screen pixels, so that their first frame doesn't
    /// wait.
    void prepare(std::string_view text, double pixels, double outline = 0) const;

    explicit operator bool() const { return face_ != nullptr; }
    bool operator==(const Font&) const = default;

  private:
    friend struct FontFace;
    explicit Font(FontFace* loaded) : face_(loaded) {}

    FontFace* face_ = nullptr;
};
