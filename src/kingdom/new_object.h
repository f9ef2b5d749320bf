#pragma once

#include "base/random.h"
#include "kingdom/map_object.h"

/// Objects as they come onto the map: alive and full. Whoever places one gives it an id and a cell.
namespace new_object {

MapObject camp(Id sub, int level);
/// A band of goblins, with a way of its own around its cell.
MapObject band(Random& random, int level);
MapObject mana(int level);
MapObject node(Resource resource, int level);
MapObject ruins(int level = 1);
MapObject boss(Id sub, int level);
/// A player's city. Its id follows from his.
MapObject city(Id uid, Race race);
/// The AI city at that place in its table. On shared maps its race follows from that place.
MapObject ai(std::size_t place);

}  // namespace new_object
