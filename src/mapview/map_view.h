#pragma once

#include <memory>
#include <optional>

#include "base/task.h"
#include "engine/canvas.h"
#include "kit/gestures.h"
#include "mapview/badges.h"
#include "mapview/drag_order.h"
#include "mapview/fights.h"
#include "mapview/home.h"
#include "mapview/host.h"
#include "mapview/kingdom_map.h"
#include "mapview/labels.h"
#include "mapview/land_paint.h"
#include "mapview/lens.h"
#include "mapview/paint_progress.h"
#include "mapview/soil.h"
#include "mapview/taps.h"
#include "mapview/tree_cover.h"
#include "mapview/trials.h"

/// The kingdom as the player sees it when he looks out of his city: camera and clock, and a painter for each
/// subject.
class MapView : public KingdomMap {
  public:
    MapView(Canvas& canvas, GameState& game, MapHost& host);

    /// Begins to make the pictures that it needs from the first moment on.
    static void read_ahead();

    bool exists() const override { return land_.has_value(); }
    void setup() override;
    void resume() override;
    /// Draws all of it anew, for whoever has changed how it looks.
    void renew();
    void set_active(bool on) override;
    void set_frozen(bool on) override;
    void set_fx_low(bool on) override { frame_.fx_low = on; }
    bool fx_low() const { return frame_.fx_low; }
    void take(const InputEvent& event) override;

    int zoom_level() const override { return lens().level(own_camera_.zoom); }
    void step_zoom(int dir) override;
    /// Gets there within a quarter of a second.
    void set_zoom_level(int level) override;
    double zoom() const override { return own_camera_.zoom; }

    void set_camera(const Camera& camera);
    const Camera& camera() const { return own_camera_; }
    MapLens lens() const;
    void center_on(Vec2 cell) override;
    /// The same, held back at the edges of the land.
    void look_at_cell(Vec2 cell);

    Vec2 to_cell(Vec2 on_canvas) const;
    Vec2 to_canvas(Vec2 cell) const override;
    /// What is seen, in cells.
    Rect seen_cells() const;

    std::span<const Id> selection() const override { return chosen_; }
    void select(std::vector<Id> marches) override;
    void select_all_column(Id lead) override;
    /// Those that are seen, this one first.
    void select_all_in_sight(Id lead);

    std::optional<Vec2> march_vis(Id march) const override;
    std::optional<Rect> selected_plate() const override;
    std::vector<Rect> plates() const override;
    void fade(const Rect& on_canvas) override { next_faded_ = on_canvas; }

    std::optional<Order> order() const override;
    bool column_order_begin(Id march, Vec2 on_canvas) override;
    void column_order_move(Vec2 on_canvas) override;
    void column_order_end() override;
    void column_order_cancel() override;

    /// What fingers go by. Only with a land.
    MapSight sight() const { return {*land_, armies_, host_, own_camera_.zoom, zoom_level() == WHOLE}; }

    /// The player's city has come here from another cell: he sees it leave and land.
    void play_move(Vec2 from) override;

    bool battle_on_screen() const override { return is_active_ && fights_ && fights_->is_seen(); }
    std::optional<Replay> replay() const override;
    void play_replay(Id report) override;
    void end_replay() override;

    /// The camera moved.
    Signal<> view_changed;

    /// Null before the player has entered one.
    const MapLand* shown_land() const { return land_ ? &*land_ : nullptr; }
    /// The colours of its lands, over all of it; absent until they are painted.
    Texture land_tints() const { return soil_ ? soil_->tints() : Texture(); }

    MapTrials& trials() { return all_trials_; }
    const MapTrials& trials() const { return all_trials_; }
    std::size_t count_badges() const { return badges_ ? badges_->count() : 0; }

    /// What the ground has on it, if it is painted. Only with a land.
    const LandPaint& ground_paint() const { return *paint_; }
    /// Brings that of large kingdoms; null where there is none.
    PaintCache* ground_server() const { return host_.painted_land(); }

    /// The clock by which the drawing moves, in seconds.
    void set_clock(double seconds) { frame_.t = seconds; }

  private:
    void show();
    void make_painters();
    void pass(double seconds);
    void move_camera(const Camera& camera);
    void enter_level(int level);
    void go_on_zooming(double seconds);
    Task<> follow_move();
    void reveal_marches();
    void watch_fingers();
    void forget_fingers();
    void forget_lost_marches();
    void look_for_news();
    void look_for_fights();
    void tremble(double seconds);
    Rect view() const;
    Rect to_world(const Rect& on_canvas) const;

    Canvas& canvas_;
    GameState& game_;
    MapHost& host_;

    MapTrials all_trials_;
    MapLayers layers_;
    std::optional<MapLand> land_;
    std::optional<ShownObjects> objects_;
    std::optional<LandPaint> paint_;
    std::optional<TreeCover> trees_;
    PaintProgress paint_progress_;
    FramePlaces places_;
    std::optional<MapBadges> badges_;
    std::optional<MapLabels> labels_;
    std::vector<std::unique_ptr<MapPainter>> painters_;
    const MapSoil* soil_ = nullptr;  ///< one of them
    CityMove city_move_;
    Task<> following_;
    MapFrame frame_;
    ShownCity shown_city_;
    std::uint64_t objects_place_ = 0;  ///< in the list of their changes
    int last_fog_ = 0;
    std::int64_t last_second_ = 0;
    Vec2 last_size_;
    std::uint64_t last_world_ = 0;
    MapFights* fights_ = nullptr;
    bool trembles_ = false;
    bool has_moved_ = true;  ///< the camera did, or the screen has another size

    Camera own_camera_;
    struct Zooming {
        double from = 0, to = 0, passed = 0;
    };
    std::optional<Zooming> zooming_;
    Gestures gestures_;
    MapArmies armies_;
    std::vector<Id> chosen_;
    DragOrder drawn_;
    MapTaps taps_;
    double plates_at_ = 0;     ///< on the map's clock
    Rect faded_, next_faded_;  ///< on the canvas
    bool is_active_ = false, is_frozen_ = false;
    Connection passed_, changed_;
};
