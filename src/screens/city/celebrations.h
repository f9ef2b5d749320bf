#pragma once

#include <functional>
#include <string>

#include "content/ids.h"
#include "content/kinds.h"
#include "engine/control.h"

/// Short shows over the city: a building has risen, a resource was collected.
class CityCelebrations {
  public:
    explicit CityCelebrations(Control& layer);

    /// From left to right on the canvas.
    struct Room {
        double left, right;
    };
    /// `point` says where the building is on the canvas, frame by frame, and `room` where the text can be
    /// read.
    void celebrate(BuildingId key, std::string text, std::function<Vec2()> point, std::function<Room()> room);
    /// The building that celebrates now, or the last of several that do.
    BuildingId celebrating() const;

    /// An amount that rises from a point of the canvas.
    void show_gain(Resource resource, double amount, Vec2 from);

    void clear() { root_.clear(); }

  private:
    Control& root_;
    BuildingId last_;
    double until_ = 0;
};
