#pragma once

#include <string>

#include "engine/colour.h"
#include "engine/texture.h"
#include "game/state.h"
#include "kingdom/map_object.h"

/// How an object of the map looks to the player at a moment.
struct ObjectLook {
    Texture picture;  ///< without one it is a dark red disc
    double size = 0;
    Colour tint = WHITE;
    std::optional<Colour> ground;  ///< under a city: whose it is
    bool is_above_fog = false;     ///< everybody knows of it, but this player has not been there

    bool operator==(const ObjectLook&) const = default;
};

/// Nothing when the player doesn't see it.
std::optional<ObjectLook> object_look(const GameState& game, const MapObject& object, double now);

/// Its picture at its best; absent for gates.
Texture object_picture(const MapObject& object, double now);

/// The name under it, "" for none.
std::string object_label(const MapObject& object);

/// A burning city is this bright.
constexpr float FIRE_DARK = 0.85F;
/// A city after a lost fight at its wall.
bool city_burns(const MapObject& city, double now);
/// A fort of an alliance that was hit, or is badly damaged.
bool fort_burns(const MapObject& fort, double now);
