#pragma once

#include <memory>
#include <optional>

#include "content/effects.h"
#include "engine/control.h"

/// Shows whom a card reaches: the hero is blue, his enemies are red.
std::unique_ptr<Control> scheme(const std::optional<Aim>& aim, Vec2 size);
