#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "base/geometry.h"
#include "base/picture.h"

struct TextureData;

/// A picture that can be drawn. Copies share it, and it goes with the last of them; an absent one draws
/// nothing. Small pictures are laid together on shared sheets, so that many of them are drawn at once.
class Texture {
  public:
    enum class State { ABSENT, LOADING, READY };
    enum class When { NOW, LATER };  ///< LATER: read in the background; drawn as soon as it is there

    Texture() = default;
    explicit Texture(const Picture& picture);

    /// From an asset (PNG, JPEG, WebP, or a `ChipPicture`). Absent when there is none; a broken one is logged
    /// and absent.
    static Texture load(const std::string& path, When when = When::NOW);
    /// From the bytes of such a file.
    static Texture decode(std::string bytes, When when = When::NOW);

    Texture(const Texture& other);
    Texture(Texture&& other) noexcept : data_(std::exchange(other.data_, nullptr)) {}
    Texture& operator=(Texture other) noexcept {
        std::swap(data_, other.data_);
        return *this;
    }
    ~Texture();

    State state() const;
    /// Reads it to its end when that is still going on in the background.
    const Texture& wait() const;
    /// Brings it to the graphics chip, so that its first frame doesn't wait.
    void prepare() const;
    /// Whether anything is still being read in the background.
    static bool any_loading();
    /// Whether frames still bring to the graphics chip what was read: a little in each, so that none of them
    /// takes long. A screen that begins with many pictures waits for that, too.
    static bool any_arriving();
    /// Whether there is a picture now.
    explicit operator bool() const { return state() == State::READY; }
    /// The same picture, not only an equal one.
    bool operator==(const Texture&) const = default;

    /// In pixels; 0 until it is there.
    int width() const;
    int height() const;
    Vec2 size() const { return {static_cast<double>(width()), static_cast<double>(height())}; }

    /// How opaque a pixel is, from 0 to 255; 0 outside. What was drawn by the canvas counts as opaque.
    std::uint8_t opacity(int x, int y) const;

    /// Lays `part` over the place from (x, y) on, without a new texture.
    void update(const Picture& part, int x = 0, int y = 0);

  private:
    friend struct TextureData;
    explicit Texture(TextureData* held);

    TextureData* data_ = nullptr;
};
