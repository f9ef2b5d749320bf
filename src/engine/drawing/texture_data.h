#pragma once

#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/drawing/sheet.h"
#include "engine/texture.h"

/// What the copies of a texture share. Its pixels wait in memory until it is drawn for the first time.
struct TextureData {
    /// A picture made ready to be drawn, which any thread may do.
    struct Ready {
        int width = 0, height = 0;
        Picture pixels;                     ///< colours multiplied by their alpha; smaller where few are kept
        std::vector<std::uint8_t> opacity;  ///< empty when all is opaque
        std::optional<ChipPicture> packed;  ///< instead of pixels
    };
    /// The same from the bytes of a file, or from an asset. What cannot be read throws `std::runtime_error`.
    static Ready read(std::string_view file, double detail);
    static Ready load(const std::string& asset, double detail);
    static Ready prepare(Picture picture, double detail = 1);

    /// A place on a sheet: where the picture's corner lies, and how large it is, as shares of the sheet.
    struct Place {
        Sheet* sheet = nullptr;
        float u = 0, v = 0, width = 1, height = 1;
        bool operator==(const Place&) const = default;
    };

    static TextureData* of(const Texture& texture) { return texture.data_; }
    static Texture handle(TextureData* data) { return Texture(data); }
    /// A texture that was drawn by the canvas.
    static Texture drawn(std::unique_ptr<Sheet> sheet);

    TextureData() { everyone().insert(this); }
    TextureData(const TextureData&) = delete;
    TextureData& operator=(const TextureData&) = delete;
    ~TextureData();

    /// Those that there are now.
    static const std::unordered_set<TextureData*>& all() { return everyone(); }
    /// What it takes of each sheet on which it lies.
    std::array<std::pair<const Sheet*, std::size_t>, 2> shares() const;

    void take(Ready ready);
    /// A packed picture is only there once all of it has come to the graphics chip. This goes on with it
    /// until that time; true when nothing is left to do.
    bool is_packed() const { return packed_.has_value(); }
    bool arrive(double until = std::numeric_limits<double>::infinity());
    /// Brings it to the graphics chip when it isn't there. What repeats needs a sheet of its own; one frame
    /// may show it both ways, so that it then lies on both.
    const Place& place(bool alone) {
        last_frame_ = frame;
        return !alone && shared_ ? on_shared_ : found_place(alone);
    }
    /// It is as if it had been seen; false when it is no longer there.
    bool keep() {
        last_frame_ = frame;
        return shared_ || own_ || !waiting_.empty();
    }
    /// Takes those from the graphics chip that nobody has seen for longest, until the others take no more
    /// than `limit`. They come back when they are drawn. To be called between two frames.
    static void make_room();
    static inline std::size_t limit = 0;    ///< in bytes; 0 for none
    static inline std::uint64_t frame = 0;  ///< the number of the one that was built last

    int users = 0;
    Texture::State state = Texture::State::LOADING;
    int width = 0, height = 0;
    bool has_all_pixels() const { return columns_ == width && rows_ == height; }
    std::vector<std::uint8_t> opacity;
    std::string asset;  ///< empty for what the program made
    double detail = 1;  ///< with which it was read

  private:
    friend class Texture;

    static std::unordered_set<TextureData*>& everyone();
    const Place& found_place(bool alone);
    void read_again();
    void to_shared_sheet();
    void leave_shared_sheet();
    void to_own_sheet();

    std::uint64_t last_frame_ = 0;  ///< that needed it
    int columns_ = 0, rows_ = 0;    ///< of its pixels on the graphics chip
    Picture waiting_;
    std::optional<ChipPicture> packed_;  ///< on its way to the graphics chip
    std::shared_ptr<Sheet> shared_;
    Shelves::Place cell_;  ///< on the shared sheet, with its border
    std::unique_ptr<Sheet> own_;
    Place on_shared_, on_own_;
};
