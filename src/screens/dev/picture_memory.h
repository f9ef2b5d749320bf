#pragma once

#include <cstddef>
#include <map>
#include <string>

#include "screens/dev/stage.h"

namespace dev {

/// What pictures took on the graphics chip in the moment in which they took most.
struct PictureMemory {
    std::size_t bytes = 0;
    std::string moment;                         ///< the window, or the zoom of the map
    std::map<std::string, std::size_t> groups;  ///< the assets by their folder, and what has none
};

/// The city of a people, with its windows opened one after another.
PictureMemory city_memory(Stage& stage, Race race);
/// He goes out to the map after that, and looks at it from near to far.
PictureMemory map_memory(Stage& stage);
/// The same for the painted ground of a large kingdom, where most stands.
PictureMemory painted_memory(Stage& stage);

}  // namespace dev
