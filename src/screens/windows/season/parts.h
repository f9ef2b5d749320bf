#pragma once

#include <memory>
#include <string>

#include "engine/button.h"
#include "game/season/events.h"
#include "screens/shell/body.h"

// What the season's windows are made of.

/// How a round button of a path looks.
enum class StageLook : std::uint8_t { blue, green, gold, grey };
std::unique_ptr<Button> ring_stage(std::string text, StageLook look);

// The tabs of the window of events.

std::unique_ptr<Control> calendar_tab(Body& body);
std::unique_ptr<Control> expedition_tab(Body& body);
std::unique_ptr<Control> arena_tab(Body& body);
// What these tell, the kingdom says again every few seconds. They are filled anew when it has changed. Null
// until the kingdom has said anything.
std::unique_ptr<Control> event_tab(Body& body);
std::unique_ptr<Control> pass_tab(Body& body);
std::unique_ptr<Control> war_tab(Body& body);
