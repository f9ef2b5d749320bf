#pragma once

#include "engine/label.h"
#include "game/state.h"

/// What the player has of each resource, in the upper left corner.
class ResourceStrip {
  public:
    explicit ResourceStrip(Control& layer);

    void refresh(const GameState& game);
    Control& row() { return *strip; }

  private:
    Control* strip;
    ByKind<Resource, Label*> amounts;
};
