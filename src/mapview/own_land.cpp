#include "mapview/own_land.h"

#include "content/game.h"
#include "mapview/colours.h"

MapOwnLand::MapOwnLand(const MapStage& stage, const std::vector<Id>& chosen, const DragOrder& drawn)
    : stage_(stage), chosen_(chosen), drawn_(drawn), ring_(&stage.layers.marches) {
    constexpr int DASHES = 48;
    constexpr double DASH = 0.55;
    const double radius = data().game.territory_radius * stage.land.tile, step = math::TAU / DASHES;
    const Colour colour = race_colour(stage.land.game.race).with_alpha(0.6F);
    for (int i = 0; i < DASHES; ++i) ring_.draw_arc({}, radius, i * step, (i + DASH) * step, 4, colour, 3);
}

void MapOwnLand::update(const MapFrame&) {
    ring_.set_visible(!chosen_.empty() || drawn_.is_live());
    ring_.set_position(stage_.land.game.home_pos() * stage_.land.tile);
}
