#pragma once

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "game/defence/wall.h"
#include "screens/shell/shell.h"

/// "02:05": minutes and seconds, a started second counting as whole.
std::string mmss(double seconds);

/// How long the city burns, or how long its wall holds out when that is less.
std::string fire_text(const WallView& wall, double lost_a_minute, bool online);

/// The city burns: a button on the map puts it out.
class FireBanner {
  public:
    FireBanner(Control& root, Shell& shell);

    /// `top`: what stands above it leaves room from there on.
    void update(const WallView& wall, double top);
    Control& box() const { return *banner; }

  private:
    void extinguish();

    Shell& shell;
    Panel* banner;
    Label *text, *verb, *cost;
    Button* button;
    double waits_until = -1e9;  ///< for the kingdom's answer
};
