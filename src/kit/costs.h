#pragma once

#include <memory>
#include <string>

#include "content/kinds.h"
#include "engine/containers.h"
#include "engine/image.h"
#include "kit/palette.h"

namespace UI {

/// What something costs, and which part of it the player's `stock` lacks.
std::unique_ptr<Row> cost_row(const Resources& cost, const Resources& stock, double size = 22);

std::unique_ptr<Row> res_chip(Resource res, std::string text, double size = 22, const Colour& color = CREAM);

std::unique_ptr<Image> troop_icon(TroopType type, double size = 40);

}  // namespace UI
