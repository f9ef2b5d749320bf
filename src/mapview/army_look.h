#pragma once

#include <string>

#include "content/kinds.h"
#include "engine/colour.h"
#include "game/march/others.h"
#include "mapview/land.h"

/// What the player reads and sees of an army on the map, whoever it belongs to.
struct ArmyLook {
    enum class Form : std::uint8_t { soldiers, scouts, cart };
    Form form = Form::soldiers;
    Race race = Race::none;
    Colour side;          ///< whose it is
    std::string plate;    ///< "" for none
    double strength = 1;  ///< what is left of it
    bool has_banner = true;
    int priority = 0;  ///< of its plate
};

/// `left` is what it still has to walk or to work, in seconds, for the selected ones.
ArmyLook army_look(const GameState& game, const March& march, double soldiers, bool is_selected);
ArmyLook army_look(const MapLand& land, const OtherMarch& march);

/// Whether another player's army means harm to this one.
bool is_hostile(const MapLand& land, const OtherMarch& march);
