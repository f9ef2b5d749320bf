#pragma once

#include "kingdom/map_object.h"
#include "screens/shell/body.h"

/// The page about something that stands on the map, while it is filled.
struct ObjectPage {
    Body& body;
    const MapObject& object;
    Column& lines;  ///< beside its picture
    bool is_card = false;

    GameState& game() const { return body.game; }
    Label& say(std::string text, const Colour& colour = UI::CREAM) const;
    void add_army(const Army& army, Race race = Race::none) const;
};

/// What a new army can do there, and the button for it.
struct ObjectOrder {
    MarchKind kind{};
    std::string caption;
};

/// What the player reads about it. Nothing where no army of his can go.
std::optional<ObjectOrder> tell_object(const ObjectPage& page);

// Those of them that alliances hold.
void tell_gate(const ObjectPage& page);
void tell_holy(const ObjectPage& page);
void tell_fort(const ObjectPage& page);
std::optional<ObjectOrder> tell_flag(const ObjectPage& page);
std::optional<ObjectOrder> tell_shrine(const ObjectPage& page);
