#pragma once

#include "engine/controls.h"
#include "engine/label.h"
#include "mapview/kingdom_map.h"
#include "screens/shell/shell.h"

/// Says that the map shows a former fight, and leads out of it.
class ReplayBar {
  public:
    ReplayBar(Controls& controls, Shell& shell, KingdomMap& map);
    ~ReplayBar() { layer_.remove(); }

  private:
    void pass();

    Shell& shell_;
    KingdomMap& map_;
    Control& layer_;
    Label* text_;
};
