#pragma once

#include "kingdom/map_object.h"
#include "screens/shell/body.h"

/// For a site that the player's alliance holds: he sends soldiers there, and takes his own back.
std::unique_ptr<Row> garrison_buttons(Body& body, const MapObject& site, bool has_soldiers);

/// Calls the player's allies together against something.
std::unique_ptr<Button> rally_button(Body& body, Id target, const char* caption);

/// How many are chosen once a share of all is added: one at least, and never more than there are.
double more_soldiers(double chosen, double have, double share);
