#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/camera.h"
#include "engine/item.h"
#include "engine/window.h"

/// Everything that is seen: the world under the camera, and above it layers that stand still on the screen.
/// It is `DESIGN` units large and grows to one side with the screen's shape. There is one at a time.
class Canvas {
  public:
    static constexpr Vec2 DESIGN{1600, 900};

    explicit Canvas(Window& window);
    ~Canvas();

    /// In units, and how many pixels of the screen one unit covers.
    Vec2 size() const;
    double scale() const;

    /// Holds what the camera looks at.
    Item& world();
    /// A layer above those of lower depth (1 to 100), and above older ones of the same depth. Its owner adds
    /// items to it, and takes all of it away by freeing it.
    Item add_layer(int depth);

    /// Without a camera, world and canvas share their coordinates.
    void set_camera(const std::optional<Camera>& camera);
    const std::optional<Camera>& camera() const;
    /// From the world to the canvas, as the next frame will show it.
    Matrix view() const;
    Vec2 to_world(Vec2 on_canvas) const { return view().inverse() * on_canvas; }
    Vec2 to_canvas(Vec2 in_world) const { return view() * in_world; }

    /// The layers of visibility that are drawn (`Item::set_mask`); at first all.
    void set_mask(std::uint32_t layers);
    /// Sharp frames have all pixels of the screen; others are drawn at `DESIGN` size and enlarged, which a
    /// weak phone does faster.
    void set_sharp(bool sharp);

    /// Draws a frame and presents it. When it would look like the last one nothing is drawn, and the answer
    /// is false. `now` is the time that materials see, in seconds.
    bool draw(double now);
    /// Draws the next frame even if nothing changed: the window was covered, say.
    void refresh();

    /// What the canvas shows now, in the screen's pixels: to draw it elsewhere, or to keep it as a file.
    Texture snapshot();
    Picture picture();
    /// Draws an item tree, which may belong to no parent, into a picture. `place` leads from the item's
    /// parent to the picture's pixels.
    Texture paint(const Item& item, int width, int height, const Matrix& place = {});
    Picture paint_picture(const Item& item, int width, int height, const Matrix& place = {});

    /// What the last frame took.
    struct Cost {
        int draw_calls = 0;
        int items = 0, corners = 0;
        double own_seconds = 0;  ///< of the processor, until the first drawing call
    };
    const Cost& cost() const;

  private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};
