#pragma once

#include "engine/control.h"

/// A picture scaled to its area. It asks for no size of its own: see `set_min_size`.
class Image : public Control {
  public:
    enum class Fit : std::uint8_t {
        INSIDE,  ///< whole, in its own proportions, in the middle
        COVER,   ///< over the whole area, in its own proportions; what reaches beyond is cut off
        STRETCH
    };

    Image() = default;
    explicit Image(Texture texture, Fit fit = Fit::INSIDE) : picture_(std::move(texture)), fit_(fit) {}

    void set_texture(Texture texture);
    const Texture& texture() const { return picture_; }
    /// Shows only a part of the picture, given in its pixels.
    void set_part(const Rect& part);

  protected:
    void draw(Item& item, Vec2 size) override;

  private:
    Task<> redraw_when_read();

    Texture picture_;
    Task<> reading_;
    Fit fit_ = Fit::INSIDE;
    std::optional<Rect> part_;
};
