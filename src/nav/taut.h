#pragma once

#include "nav/cells.h"

/// Pulls a way tight, as one pulls a string by its ends: what is left are straight legs between the few
/// corners that it has to go around. No leg of the way may touch a closed cell; then none does afterwards.
void pull_taut(const Cells& closed, std::vector<Vec2>& way);
