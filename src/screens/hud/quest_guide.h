#pragma once

#include "engine/control.h"
#include "screens/city/taps.h"
#include "screens/hud/guide_target.h"
#include "screens/shell/shell.h"

/// Leads the player through his tasks: an arrow over the place where the next one is done, and for the first
/// of them a word from his mentor.
class QuestGuide {
  public:
    /// It draws over `root`; `plaque` is where the task itself stands.
    QuestGuide(Control& root, Shell& shell, const Control& plaque);

    /// A game begins.
    void reset() { target_ = {}; }
    /// Once a frame.
    void update();

    void goto_quest(const QuestTask& task);
    void goto_building(BuildingId key, bool pin);

    /// For the city, whose taps and marks follow it.
    std::optional<CityGuide> in_city() const;
    /// The canvas point at which the arrow points; nothing while there is none.
    std::optional<Vec2> point() const { return at_; }
    /// Where the mentor's tip stands, while there is one.
    std::optional<Rect> tip_place() const;

    /// Over the whole HUD: for what flies across it.
    Control& overlay() { return area_; }

    /// While it answers true, the mentor says nothing.
    Callback<bool()> is_quiet;

  private:
    void choose();
    std::optional<Vec2> find_point();
    std::optional<Vec2> in_streets() const;
    std::optional<Vec2> on_map();
    bool shows_way(std::optional<Vec2> place) const;
    bool is_free(Vec2 place) const;
    std::optional<Rect> find_tip_place() const;
    std::string caption() const;
    void look_for_advice();
    void draw(Item& item) const;

    Shell& shell_;
    const Control& plaque_;
    Control& area_;

    GuideTarget target_;
    std::optional<Vec2> at_;
    bool at_plaque_ = false;  ///< which knows the way to the target, or has a reward
    bool changed_ = true;
    double next_look_ = 0;
    OrderedMap<Id, double> told_;  ///< when a tip was first given, by its task
    std::string tip_;              ///< that is given now
    std::optional<Rect> tip_box_;
    Connection state_changed_;
};
