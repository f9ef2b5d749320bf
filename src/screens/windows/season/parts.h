#pragma once

#include <memory>
#include <string>

#include "engine/button.h"
#include "screens/shell/body.h"

// What the season's windows are made of.

/// How a round button of a path looks.
enum class StageLook : std::uint8_t { blue, green, gold, grey };
std::unique_ptr<Button> ring_stage(std::string text, StageLook look);

std::unique_ptr<Control> calendar_tab(Body& body);
std::unique_ptr<Control> expedition_tab(Body& body);
