#pragma once

#include <string>
#include <vector>

#include "engine/containers.h"
#include "game/march/march.h"
#include "screens/hud/command_button.h"
#include "screens/hud/ring_layout.h"
#include "screens/shell/shell.h"

/// Which orders suit an army.
enum class RingKind : std::uint8_t { fight, stay, back, march };
RingKind ring_kind(MarchPhase phase);

/// The buttons beside the selected army on the map, which command all that are selected. And the hint while
/// the finger draws an order.
class ActionRing {
  public:
    ActionRing(Control& layer, Shell& shell);

    /// Once a frame.
    void update();

    /// An army that was only just sent needs no buttons until it is selected again.
    void mute(Id march) { muted_ = march; }
    bool is_muted(Id march) const { return muted_ == march; }

  private:
    const March* selected() const;
    void fill(const March& march);
    void add(const std::string& caption, const Colour& colour, CommandSign sign, Callback<void()> action);
    std::optional<ring_layout::Place> find_place(const March& march);
    std::vector<Rect> taken() const;
    void show(const std::optional<ring_layout::Place>& place);

    Shell& shell_;
    Control &tail_, &backing_, &ring_, &hint_;
    std::string signature_;
    std::vector<Id> commanded_;
    std::vector<Control*> boxes_;
    Id muted_;
    ring_layout::Memory memory_;
    std::pair<Vec2, Vec2> tail_ends_;
    Connection changed_;
};
