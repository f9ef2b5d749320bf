#pragma once

#include <string>
#include <vector>

#include "engine/box.h"

/// What the program runs on. On a desktop, where much of it has no meaning, values can be set to try out how
/// a phone would look.
struct Device {
    std::string system;  ///< "Linux", "Android", …
    double density = 0;  ///< dots per inch; 0 where it is not known
    int memory = 0;      ///< in MB
    int cores = 1;
    Sides safe_area;             ///< how far from each side of the screen content should stay, in pixels
    std::vector<Rect> cutouts;   ///< holes in the screen, in pixels
    double keyboard_height = 0;  ///< of the keyboard on the screen, in pixels
};

Device& device();

namespace folders {

/// The program's own folder for what it keeps, with a "/" at its end. It is made when it is missing.
const std::string& data();

/// Where the user can put files for the program: on a phone a folder that others may write, else `data`.
const std::string& external();

}  // namespace folders

/// Opens an address in the browser; false when there is none.
bool open_address(const std::string& address);
