#pragma once

#include "engine/containers.h"
#include "engine/label.h"
#include "game/defence/alarms.h"
#include "screens/shell/shell.h"

/// What the banner says of the next attack.
struct Incoming {
    rules::Threat threat;
    double left = 0;  ///< seconds
};
/// Nothing while nobody comes. A raid of a computer is told before an army of others.
std::optional<Incoming> next_attack(const GameState& game, std::span<const OtherMarch* const> hostile);

/// Who comes for the city, and when. A tap offers what can be done about it.
class IncomingBanner {
  public:
    IncomingBanner(Control& root, Shell& shell);

    /// `top` is where it stands on the HUD.
    void update(std::span<const OtherMarch* const> hostile, bool hidden, double top);
    Control& box() const { return *banner_; }

  private:
    void ask();
    std::unique_ptr<Control> situation() const;
    void call_home(const std::vector<Id>& marches);
    void call_alliance(const std::string& head, const std::string& time);

    Shell& shell_;
    Panel* banner_;
    std::string attack_;  ///< all that is known of it
    Label *who_, *rest_, *time_;
};
