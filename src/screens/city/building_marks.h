#pragma once

#include "engine/button.h"
#include "engine/canvas.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "screens/city/news.h"
#include "screens/city/taps.h"

/// What floats over one building: a plaque with its name and level, a countdown, a bubble to tap, an arrow to
/// the next level, a warning.
class BuildingMarks {
  public:
    /// Marks of all buildings share these, from the lowest up.
    struct Layers {
        Control &signs, &timers, &warnings;
    };
    BuildingMarks(const city::Standing& building, const Layers& layers, Callback<void()> on_bubble);

    BuildingId key() const { return building_.key; }

    /// Around which point of the canvas its bubble sways; nothing while there is none.
    std::optional<Vec2> bubble_point() const {
        return bubble_->shown() ? std::optional(bubble_area_.center()) : std::nullopt;
    }

    /// Where its name is read.
    std::optional<Rect> name_place() const {
        return plaque_->shown() ? std::optional(plaque_area_) : std::nullopt;
    }

    /// Its plot lies beyond the upper edge: what hangs there would seem to belong to another building.
    bool above_screen(const Canvas& canvas) const;

    /// Where they stand now, and what they say. `t` is the city's own clock.
    void show(const BuildingNews& news, const GameState& game, const Canvas& canvas, double t, bool warns);

    /// The plaque gives way to the countdowns of other buildings, and to the bar at the bottom of the screen.
    void make_room(std::span<const BuildingMarks> all, const std::optional<Rect>& bottom_bar);

    /// Bubble and arrow give way to what the quest guide points at, and to its own arrow.
    void leave_to(const CityGuide& guide);

  private:
    /// Of the building, on the canvas.
    struct Points {
        Vec2 top, middle, front;
        Vec2 bob;  ///< by which bubble and arrow sway
    };
    Points points(const Canvas& canvas, double t) const;
    Vec2 middle() const;  ///< of the plot, in the world
    Vec2 front() const;

    void show_plaque(const BuildingNews& news, Race race, bool with_name, const Points& at);
    void show_timer(const BuildingNews& news, double now, const Points& at);
    void show_bubble(const BuildingNews& news, const Points& at);
    void show_arrow(const BuildingNews& news, const Points& at);
    void show_warning(const BuildingNews& news, bool warns, const Points& at);

    city::Standing building_;

    Panel* plaque_;
    Label* name_;
    Image* arrow_;
    ImageButton* bubble_;
    Image* bubble_icon_;
    Panel* timer_;
    Image* timer_icon_;
    Label* time_;
    ProgressBar* bar_;
    Panel* warning_;

    Rect plaque_area_, timer_area_, bubble_area_, arrow_area_;
};
