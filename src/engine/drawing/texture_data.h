#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/sheet.h"
#include "engine/texture.h"

/// What the copies of a texture share. Its pixels wait in memory until it is drawn for the first time.
struct TextureData {
    /// A picture made ready to be drawn, which any thread may do.
    struct Ready {
        Picture pixels;                     ///< colours multiplied by their alpha
        std::vector<std::uint8_t> opacity;  ///< empty when all is opaque
    };
    static Ready prepare(Picture picture);

    /// A place on a sheet: where the picture's corner lies, and how large it is, as shares of the sheet.
    struct Place {
        Sheet* sheet = nullptr;
        float u = 0, v = 0, width = 1, height = 1;
        bool operator==(const Place&) const = default;
    };

    static TextureData* of(const Texture& texture) { return texture.data; }
    static Texture handle(TextureData* data) { return Texture(data); }
    /// A texture that was drawn by the canvas.
    static Texture drawn(std::unique_ptr<Sheet> sheet);

    void take(Ready ready);
    /// Brings it to the graphics chip when it isn't there. What repeats needs a sheet of its own; one frame
    /// may show it both ways, so that it then lies on both.
    const Place& place(bool alone) { return !alone && shared ? on_shared : found_place(alone); }
    ~TextureData() { leave_shared_sheet(); }

    int users = 0;
    Texture::State state = Texture::State::LOADING;
    int width = 0, height = 0;
    std::vector<std::uint8_t> opacity;

  private:
    friend class Texture;

    const Place& found_place(bool alone);
    void to_shared_sheet();
    void leave_shared_sheet();
    void to_own_sheet();

    Picture waiting;
    std::shared_ptr<Sheet> shared;
    Shelves::Place cell;  ///< on the shared sheet, with its border
    std::unique_ptr<Sheet> own;
    Place on_shared, on_own;
};
