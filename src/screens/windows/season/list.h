#pragma once

#include "screens/shell/window_layer.h"

/// The parts of the window "События королевства".
enum class EventsTab : std::uint8_t { last, calendar, expedition };

namespace window {

/// A day of the newcomer's path; 0 is the present one.
inline constexpr WindowKind<int> rookie{"rookie"};
inline constexpr WindowKind<EventsTab> events{"events"};

inline constexpr WindowKind<> alliance{"alliance"};

}  // namespace window
