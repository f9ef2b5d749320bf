#pragma once

#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <vector>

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

    static constexpr int WHOLE = 2;  ///< the level that shows the whole kingdom; 0 is the nearest one
    virtual int zoom_level() const { return 0; }
    /// 1 comes nearer, -1 goes back.
    virtual void step_zoom(int /*dir*/) {}
    virtual void set_zoom_level(int /*level*/) {}
    /// How large it is drawn, 1 being its own size.
    virtual double zoom() const { return 1; }
    Signal<int> zoom_level_changed;

    /// The player's city has come here from another cell.
    virtual void play_move(Vec2 /*from*/) {}

    /// Comes to a cell, with it in the middle.
    virtual void center_on(Vec2 /*cell*/) {}
    /// Where a cell is on the canvas, seen or not.
    virtual Vec2 to_canvas(Vec2 /*cell*/) const { return {}; }

    // The player's armies on it. The selected ones stand in the order in which they were chosen.

    virtual std::span<const Id> selection() const { return {}; }
    bool is_selected(Id march) const { return std::ranges::count(selection(), march) > 0; }
    virtual void select(std::vector<Id> /*marches*/) {}
    void deselect() { select({}); }
    /// Every army that could be sent somewhere, this one first.
    virtual void select_all_column(Id /*lead*/) {}
    /// Also when the same one has been chosen once more.
    Signal<> selection_changed;

    /// Where an army is seen on the canvas; nothing for one that isn't on the map.
    virtual std::optional<Vec2> march_vis(Id /*march*/) const { return {}; }
    /// The plate with the name of the first selected army, and those of all others.
    virtual std::optional<Rect> selected_plate() const { return {}; }
    virtual std::vector<Rect> plates() const { return {}; }
    /// Texts of the map are faint there, since something of the HUD stands above them. Holds for a frame.
    virtual void fade(const Rect& /*on_canvas*/) {}

    // An order that the finger draws from an army to its goal.

    struct Order {
        std::vector<Id> marches;
        bool from_home = false;    ///< a new army leaves the city
        bool from_column = false;  ///< it began outside the map
    };
    virtual std::optional<Order> order() const { return {}; }
    /// Begins one outside the map. False when this army takes none.
    virtual bool column_order_begin(Id /*march*/, Vec2 /*on_canvas*/) { return false; }
    virtual void column_order_move(Vec2 /*on_canvas*/) {}
    virtual void column_order_end() {}
    virtual void column_order_cancel() {}

    /// Whether a fight is seen on the map, or a former one that is shown again.
    virtual bool battle_on_screen() const { return false; }

    /// The former fight that the active map shows.
    struct Replay {
        Id report;
        std::string target;  ///< with whom it was fought
        int second = 0, last = 0;
    };
    virtual std::optional<Replay> replay() const { return {}; }
    /// Comes to the place of a fight that the player has a report of, and shows it from its beginning.
    virtual void play_replay(Id /*report*/) {}
    virtual void end_replay() {}
};
