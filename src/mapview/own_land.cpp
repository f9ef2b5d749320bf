#include "mapview/own_land.h"

#include "content/game.h"
#include "mapview/colours.h"

MapOwnLand::MapOwnLand(const MapStage& stage, const std::vector<Id>& chosen, const DragOrder& drawn)
    : stage(stage), chosen(chosen), drawn(drawn), ring(&stage.layers.marches) {
    constexpr int DASHES = 48;
    constexpr double DASH = 0.55;
    const double radius = data().game.territory_radius * stage.land.tile, step = math::TAU / DASHES;
    const Colour colour = race_colour(stage.land.game.race).with_alpha(0.6F);
    for (int i = 0; i < DASHES; ++i) ring.draw_arc({}, radius, i * step, (i + DASH) * step, 4, colour, 3);
}

void MapOwnLand::update(const MapFrame&) {
    ring.set_visible(!chosen.empty() || drawn.is_live());
    ring.set_position(stage.land.game.home_pos() * stage.land.tile);
}
