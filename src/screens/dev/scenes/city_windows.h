#pragma once

#include <span>
#include <string_view>

#include "screens/dev/stage.h"

namespace dev {

/// A state of one of the city's windows, and how one gets there in a grown town.
struct CityWindow {
    std::string_view name;
    void (*open)(Player&);
};
std::span<const CityWindow> city_windows();

/// The town for them.
Player& grown_town(Stage& stage, Race race);

}  // namespace dev
