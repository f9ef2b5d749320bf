#pragma once

#include <memory>
#include <optional>

#include "engine/canvas.h"
#include "kit/gestures.h"
#include "mapview/host.h"
#include "mapview/kingdom_map.h"
#include "mapview/lens.h"
#include "mapview/painter.h"

/// The kingdom as the player sees it when he looks out of his city: camera and clock, and a painter for each
/// subject.
class MapView : public KingdomMap {
  public:
    MapView(Canvas& canvas, GameState& game, MapHost& host);

    bool exists() const override { return land.has_value(); }
    void setup() override;
    void resume() override;
    void set_active(bool on) override;
    void set_frozen(bool on) override;
    void set_fx_low(bool on) override { frame.fx_low = on; }
    void take(const InputEvent& event) override;

    int zoom_level() const override { return lens().level(own_camera.zoom); }
    void step_zoom(int dir) override;
    /// Gets there within a quarter of a second.
    void set_zoom_level(int level);

    void set_camera(const Camera& camera);
    const Camera& camera() const { return own_camera; }
    MapLens lens() const;
    void center_on(Vec2 cell);
    /// The same, held back at the edges of the land.
    void look_at_cell(Vec2 cell);

    Vec2 to_cell(Vec2 on_canvas) const;
    Vec2 to_canvas(Vec2 cell) const;
    /// What is seen, in cells.
    Rect seen_cells() const;

    /// The camera moved.
    Signal<> view_changed;

    /// The clock by which the drawing moves, in seconds.
    void set_clock(double seconds) { frame.t = seconds; }

  private:
    void show();
    void make_painters();
    void pass(double seconds);
    void move_camera(const Camera& camera);
    void go_on_zooming(double seconds);
    void reveal_marches();
    Rect view() const;

    Canvas& canvas;
    GameState& game;
    MapHost& host;

    Item root;
    std::optional<MapLand> land;
    std::vector<std::unique_ptr<MapPainter>> painters;  ///< the lowest first
    MapFrame frame;

    Camera own_camera;
    struct Zooming {
        double from = 0, to = 0, passed = 0;
    };
    std::optional<Zooming> zooming;
    Gestures gestures;
    bool is_active = false, is_frozen = false;
    Connection passed;
};
