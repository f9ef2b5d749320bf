#pragma once

#include "kingdom/map_object.h"
#include "protocol/alliance.h"
#include "screens/shell/body.h"

/// What a player can do with the garrison of a site: its holders send soldiers there, and he takes his own
/// back, whoever holds it now.
struct GarrisonOrders {
    bool reinforce = false, take_back = false;
};
std::unique_ptr<Row> garrison_buttons(Body& body, const MapObject& site, GarrisonOrders orders);

/// That of the player's alliance, as far as the kingdom tells of it on every map.
MapObject fort_of(const AllianceView& alliance);

/// Calls the player's allies together against something.
std::unique_ptr<Button> rally_button(Body& body, Id target, const char* caption);

/// How many are chosen once a share of all is added: one at least, and never more than there are.
double more_soldiers(double chosen, double have, double share);
