#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/box.h"

/// What the program runs on. On a desktop, where much of it has no meaning, values can be set to try out how
/// a phone would look.
struct Device {
    std::string system;       ///< "Linux", "Android", …
    double density = 0;       ///< dots per inch; 0 where it is not known
    std::int64_t memory = 0;  ///< in bytes; 0 where it is not known
    int cores = 1;
    int utc_offset = 0;          ///< seconds by which its clock is ahead of Greenwich
    int refresh_rate = 0;        ///< of the display, in Hz; 0 where it is not known
    Sides safe_area;             ///< how far from each side of the screen content should stay, in pixels
    std::vector<Rect> cutouts;   ///< holes in the screen, in pixels
    double keyboard_height = 0;  ///< of the keyboard on the screen, in pixels

    /// Asks the display for another rate in Hz, and answers whether it obeys. Empty where nobody can ask it.
    std::function<bool(int)> set_refresh_rate;

    /// A phone or tablet.
    bool mobile() const { return system == "Android" || system == "iOS"; }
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

/// Tells the user something while there is no window of ours, and waits until he has read it.
void show_notice(const std::string& title, const std::string& text);
