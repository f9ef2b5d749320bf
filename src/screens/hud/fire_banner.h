#pragma once

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "game/defence/wall.h"
#include "screens/shell/shell.h"

/// How long the city burns, or how long its wall holds out when that is less.
std::string fire_text(const WallView& wall, double lost_a_minute, bool online);

/// The city burns: a button on the map puts it out.
class FireBanner {
  public:
    FireBanner(Control& root, Shell& shell);

    /// `top`: what stands above it leaves room from there on.
    void update(const WallView& wall, double top);
    Control& box() const { return *banner_; }

    /// Puts the fire out; the wall's window does it here, too.
    void extinguish();
    /// The kingdom has still to answer.
    bool waits() const;

  private:
    Shell& shell_;
    Panel* banner_;
    Label *text_, *verb_, *cost_;
    Button* button_;
    double waits_until_ = -1e9;  ///< for the kingdom's answer
};
