/*
 * Decides whether the window needs a new frame, builds it from the item tree and renders it.
 * `draw` first compares change counts and the view, then the built frame with the one on the
 * screen, and renders only if both leave a difference or a redraw is forced. Snapshots and painted
 * items pass through the same renderer and the same `frame`, but end in a `Drawing` of their own.
 * They leave `last_frame` alone, so the next `draw` still compares with what the window shows.
 */
#include "engine/canvas.h"

#include <algorithm>
#include <cassert>

#include "engine/drawing/changes.h"
#include "engine/drawing/font_face.h"
#include "engine/drawing/frame.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/texture_loader.h"
#include "engine/frame_detail.h"
#include "engine/gpu_time.h"
#include "engine/work_time.h"

namespace {

constexpr int LOWEST_LAYER = 1, HIGHEST_LAYER = 100;

/// A texture to draw into.
class Drawing {
  public:
    Drawing(int width, int height) : sheet_(std::make_unique<Sheet>(Sheet::Kind::DRAWN, width, height)) {
        glGenFramebuffers(1, &frame_);
        glBindFramebuffer(GL_FRAMEBUFFER, frame_);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, sheet_->name, 0);
    }
    // The source is left with frame buffer 0, which GL ignores on deletion, so just the new owner
    // deletes the real one.
    Drawing(Drawing&& other) noexcept
        : sheet_(std::move(other.sheet_)), frame_(std::exchange(other.frame_, 0)) {}
    Drawing& operator=(Drawing&&) = delete;
    ~Drawing() { glDeleteFramebuffers(1, &frame_); }

    Renderer::Target target() const { return {frame_, sheet_->width, sheet_->height, true}; }

    // Gives the sheet away, so nothing else may be asked of this drawing afterwards; its frame
    // buffer still goes with it.
    Texture texture() { return TextureData::drawn(std::move(sheet_)); }

    Picture picture() const {
        Picture picture(sheet_->width, sheet_->height);
        glBindFramebuffer(GL_FRAMEBUFFER, frame_);
        glReadPixels(0, 0, sheet_->width, sheet_->height, GL_RGBA, GL_UNSIGNED_BYTE, picture.data());
        // Drawn colours are multiplied by their alpha.
        std::for_each_n(
            picture.data(), static_cast<std::size_t>(picture.width()) * picture.height(), [](Pixel& p) {
                // Alpha 0 would divide by zero and 255 changes nothing. Otherwise the division is
                // rounded: 64 at alpha 128 becomes (64 * 255 + 64) / 128 = 128.
                if (p.a == 0 || p.a == 255) return;
                for (std::uint8_t* part : {&p.r, &p.g, &p.b})
                    *part = static_cast<std::uint8_t>(std::min((*part * 255 + p.a / 2) / p.a, 255));
            });
        return picture;
    }

    /// Shows it in the window, as large as that is.
    void show(const Window& window) const {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        // The target's top and bottom are swapped because y grows upwards in a GL window: row 0 of
        // the sheet lands at the upper edge.
        glBlitFramebuffer(0, 0, sheet_->width, sheet_->height, 0, window.height(), window.width(), 0,
                          GL_COLOR_BUFFER_BIT, GL_LINEAR);
    }

    int width() const { return sheet_->width; }
    int height() const { return sheet_->height; }

  private:
    std::unique_ptr<Sheet> sheet_;
    GLuint frame_ = 0;
};

}  // namespace

struct Canvas::Parts {
    explicit Parts(Window& window) : window(window), world(&top) {
        ItemNode::of(top).root = ItemNode::Root::CANVAS;
        ItemNode::of(world).root = ItemNode::Root::WORLD;
    }

    /// What a frame of this scale shows.
    Frame::View view(double scale) const {
        // Pixels of the window per unit. A window of 2400 x 1080 has min(1.5, 1.2) = 1.2, so scale
        // 1 gives a frame of 2000 x 900 and scale 1.2 one of 2400 x 1080.
        const double in_window = std::min(window.width() / DESIGN.x, window.height() / DESIGN.y);
        return {.place = Matrix::placed({}, 0, {scale, scale}),
                .width = static_cast<int>(std::lround(window.width() * scale / in_window)),
                .height = static_cast<int>(std::lround(window.height() * scale / in_window)),
                .scale = scale,
                .mask = mask};
    }
    /// Brings everything up to date that draws itself.
    void prepare(const Matrix& camera_view) {
        texture_loader::collect();
        run_painters();
        world.set_matrix(camera_view);
        FontFace::make_room();
        TextureData::make_room();
    }
    /// What `frame` holds, on black.
    void render(const Renderer::Target& target) {
        const gpu_time::Lap lap;
        // Leads from the world to the target's pixels; the renderer gets the inverse, from a pixel
        // back to the world.
        const Matrix to_pixels = frame.view().place * world.matrix();
        renderer.draw(frame, target, {BLACK, time, to_pixels.inverse()});
    }

    Drawing shoot(const Matrix& camera_view);
    Drawing paint(const Item& item, int width, int height, const Matrix& place);

    Window& window;
    // `world` is built as a child of `top`, so `top` must be declared before it.
    Item top, world;
    std::optional<Camera> camera;
    std::uint32_t mask = ~0U;
    bool sharp = true;

    Renderer renderer;
    Frame frame, last_frame;  ///< the one that is being built, and the one that is seen
    std::optional<Drawing> small;
    Changes drawn;
    double time = 0;
    bool stale = true;
    Cost cost;
};

Canvas::Canvas(Window& window) : parts_(std::make_unique<Parts>(window)) {}
// Stands here because `unique_ptr` needs the complete `Parts` to delete it.
Canvas::~Canvas() = default;

double Canvas::scale() const {
    return std::min(parts_->window.width() / DESIGN.x, parts_->window.height() / DESIGN.y);
}

Vec2 Canvas::size() const {
    // The tighter side comes out at its `DESIGN` length and the other at least at its own: 2400 x
    // 1080 gives 2000 x 900.
    return Vec2{static_cast<double>(parts_->window.width()), static_cast<double>(parts_->window.height())} /
           scale();
}

Item& Canvas::world() { return parts_->world; }

Item Canvas::add_layer(int depth) {
    assert(depth >= LOWEST_LAYER && depth <= HIGHEST_LAYER);
    Item layer(&parts_->top);
    ItemNode::of(layer).root = ItemNode::Root::LAYER;
    layer.set_order(depth);
    return layer;
}

void Canvas::set_camera(const std::optional<Camera>& camera) {
    // Setting an equal camera again reports no change and so causes no work.
    if (parts_->camera == camera) return;
    parts_->camera = camera;
    changes.item();
}

const std::optional<Camera>& Canvas::camera() const { return parts_->camera; }

Matrix Canvas::view() const { return parts_->camera ? parts_->camera->view(size()) : Matrix(); }

void Canvas::set_mask(std::uint32_t layers) {
    parts_->mask = layers;
    changes.item();
}

void Canvas::set_sharp(bool sharp) {
    parts_->sharp = sharp;
    refresh();
}

void Canvas::refresh() { parts_->stale = true; }

bool Canvas::draw(double now) {
    Parts& p = *parts_;
    // Without an area `scale()` would be 0, and `size()` divides by it.
    if (p.window.width() == 0 || p.window.height() == 0) return false;
    Program::make_next();
    const double start = own_time();
    p.time = now;
    p.prepare(view());
    // Frames that are not sharp stop at scale 1 but are not enlarged in a smaller window: 1.2
    // becomes 1, while 0.8 stays.
    const double detail = std::min({scale(), p.sharp ? scale() : 1.0, most_frame_detail});
    const Frame::View seen = p.view(detail);
    const bool must = p.stale || p.last_frame.moves();
    // The cheap test, before anything is built. It has to follow `prepare`, so that changes made
    // there are counted too.
    if (!must && p.drawn.all == changes.all && p.last_frame.view() == seen) return false;

    // The counts are taken over even if the frame turns out equal below, so the next call can stop
    // at the cheap test.
    const Changes before = std::exchange(p.drawn, changes);
    p.frame.build(ItemNode::of(p.top), seen);
    // Something changed, but perhaps nothing that shows. A change counted as `unseen` forces
    // drawing even when both frames compare equal.
    if (!must && before.unseen == p.drawn.unseen && p.frame.same_as(p.last_frame)) return false;
    p.cost = {static_cast<int>(p.frame.batches().size()), p.frame.items(),
              static_cast<int>(p.frame.corners().size()), own_time() - start};

    // An exact comparison works, since `std::min` answers with one of its arguments unchanged. At
    // full detail the window is drawn to directly and the small drawing is freed.
    if (detail == scale()) {
        p.small.reset();
        p.render({0, seen.width, seen.height, false});
    } else {
        if (!p.small || p.small->width() != seen.width || p.small->height() != seen.height)
            p.small.emplace(seen.width, seen.height);
        p.render(p.small->target());
        p.small->show(p.window);
    }
    p.window.present();
    p.stale = false;
    // Only a presented frame becomes `last_frame`; the early returns above leave it as it was.
    std::swap(p.frame, p.last_frame);
    return true;
}

Drawing Canvas::Parts::shoot(const Matrix& camera_view) {
    prepare(camera_view);
    // Takes the window's full scale, whatever `draw` uses for sharpness or detail.
    const Frame::View seen = view(std::min(window.width() / DESIGN.x, window.height() / DESIGN.y));
    frame.build(ItemNode::of(top), seen);
    Drawing drawing(seen.width, seen.height);
    render(drawing.target());
    return drawing;
}

Drawing Canvas::Parts::paint(const Item& item, int width, int height, const Matrix& place) {
    // Builds from the given item alone, without `prepare` and without the camera; the background
    // is clear instead of black.
    frame.build(ItemNode::of(item),
                {.place = place, .width = width, .height = height, .scale = place.scale(), .mask = mask});
    Drawing drawing(width, height);
    renderer.draw(frame, drawing.target(), {CLEAR, time, place.inverse()});
    return drawing;
}

// The temporary drawing lives to the end of the statement, long enough for its sheet to be taken
// out.
Texture Canvas::snapshot() { return parts_->shoot(view()).texture(); }
Picture Canvas::picture() { return parts_->shoot(view()).picture(); }

Texture Canvas::paint(const Item& item, int width, int height, const Matrix& place) {
    return parts_->paint(item, width, height, place).texture();
}
Picture Canvas::paint_picture(const Item& item, int width, int height, const Matrix& place) {
    return parts_->paint(item, width, height, place).picture();
}

const Canvas::Cost& Canvas::cost() const { return parts_->cost; }
