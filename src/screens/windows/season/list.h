#pragma once

#include "screens/shell/window_layer.h"

/// The parts of the window "События королевства".
enum class EventsTab : std::uint8_t { last, calendar, expedition, event, pass, war, arena };

void rookie_window(Body& body, int day);
void events_window(Body& body, EventsTab tab);

namespace window {

/// A day of the newcomer's path; 0 is the present one.
inline constexpr WindowKind rookie{"rookie", &rookie_window};
inline constexpr WindowKind events{"events", &events_window};

}  // namespace window
