#pragma once

#include <optional>

#include "kit/gestures.h"
#include "kit/sound.h"
#include "screens/city/celebrations.h"
#include "screens/city/chimneys.h"
#include "screens/city/fire.h"
#include "screens/city/ground.h"
#include "screens/city/host.h"
#include "screens/city/life.h"
#include "screens/city/marks.h"
#include "screens/city/scenery.h"

/// The player's city as he sees it: buildings on their plots within the wall, and the life between them. It
/// moves under his fingers, and a tap on a building opens it.
class CityView {
  public:
    CityView(Canvas& canvas, Controls& controls, GameState& game, Sound& sound, CityHost& host);
    ~CityView() { overlay_.remove(); }

    /// Lays the city out for the player's race. Nothing stays of a former one.
    void setup();
    void set_active(bool on);
    bool active() const { return is_active_; }
    /// While a still picture stands in its place, the city is neither drawn nor at work.
    void set_frozen(bool on);

    /// To be called after every change of the player's state.
    void refresh();

    /// A building has reached a level.
    void celebrate(BuildingId key, int level);
    /// Whether this building celebrates, or any.
    bool celebrating(BuildingId key = {}) const;

    /// Input that no control has taken.
    void take(const InputEvent& event);
    void set_camera(const Camera& camera);
    const Camera& camera() const { return own_camera_; }

    /// Switches parts of the drawing off, to see what they cost.
    void apply_cut(const std::vector<std::string>& parts);

    /// Where the middle of a building is on the canvas now.
    Vec2 on_canvas(BuildingId key) const;
    /// Where the quest guide points at it; nothing for a building that has no place here.
    std::optional<Vec2> guide_point(BuildingId key) const;
    /// The middle of the bubble with what it has stored, while there is one.
    std::optional<Vec2> bubble_point(BuildingId key) const { return marks_.bubble_point(key); }
    /// The plaque with its name, while there is one.
    std::optional<Rect> name_place(BuildingId key) const { return marks_.name_place(key); }
    /// Glides to a building.
    void go_to(BuildingId key);
    /// Every building, the gate as "wall" first.
    const std::vector<city::Standing>& buildings() const { return standings_; }

  private:
    struct Placed {
        BuildingId key;
        CitySprite sprite;
        std::optional<Particles> smoke;
    };

    /// On its way to a building.
    struct Glide {
        Vec2 from, to;
        double passed = 0;  ///< seconds
    };

    void show();
    void glide(double seconds);
    void put_gate();
    void put_buildings();
    void pass(double seconds);
    void draw_ground();
    void draw_effects();
    void tap(Vec2 on_canvas);
    CityCelebrations::Room between_lists() const;
    const CitySprite* sprite_of(BuildingId key) const;

    Canvas& canvas_;
    GameState& game_;
    Sound& sound_;
    CityHost& host_;

    Item root_;
    CityGround ground_{root_};
    CityLayers layers_{root_};
    CityLife life_{layers_.life};
    CitySites sites_{layers_.sorted};
    CityFire fire_{layers_};
    Item light_;  ///< laid over the whole screen
    Control& overlay_;
    CityMarks marks_;
    CityCelebrations celebrations_;

    CityPlan plan_;
    std::optional<CityScenery> scenery_;
    std::vector<Placed> sprites_;
    std::vector<city::Standing> standings_;

    Camera own_camera_;
    std::optional<Glide> gliding_;
    Gestures gestures_;
    CityCut cut_;
    bool is_active_ = false, is_frozen_ = false;
    double t_anim_ = 0;  ///< the city's own clock
    Connection passed_, collected_, resized_;
};
