#pragma once

#include <optional>
#include <string>

#include "base/id.h"
#include "base/signal.h"
#include "engine/input.h"

/// What the screens ask of the kingdom's map. These answers are those of a client without one: nothing is
/// selected, replayed or fought, and nothing leads there.
class KingdomMap {
  public:
    virtual ~KingdomMap() = default;

    /// Whether there is a map to look at.
    virtual bool exists() const { return false; }

    /// The player has entered a kingdom: the map shows it, with his city in the middle. After a lost
    /// connection he goes on where he was, with the marches selected that are still under way.
    virtual void setup() {}
    virtual void resume() {}

    /// Only the active map is drawn and does its work.
    virtual void set_active(bool /*on*/) {}
    /// While a still picture stands in its place, the map is neither drawn nor at work.
    virtual void set_frozen(bool /*on*/) {}
    /// Less fire and smoke, for weak devices.
    virtual void set_fx_low(bool /*on*/) {}
    /// Input that no control has taken.
    virtual void take(const InputEvent&) {}

    /// 0 is the nearest one, 2 the whole kingdom.
    virtual int zoom_level() const { return 0; }
    /// 1 comes nearer, -1 goes back.
    virtual void step_zoom(int /*dir*/) {}
    Signal<int> zoom_level_changed;

    /// The player's city has come here from another cell.
    virtual void play_move(Vec2 /*from*/) {}

    virtual void deselect() {}

    /// Whether a fight is seen on the map, or a former one that is shown again.
    virtual bool battle_on_screen() const { return false; }

    /// The former fight that the active map shows.
    struct Replay {
        Id report;
        std::string target;  ///< with whom it was fought
        int second = 0, last = 0;
    };
    virtual std::optional<Replay> replay() const { return {}; }
    virtual void end_replay() {}
};
