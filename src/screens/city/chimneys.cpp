#include "screens/city/chimneys.h"

#include <algorithm>
#include <numbers>

#include "screens/city/pictures.h"

namespace {

/// Where the smoke rises: in shares of the picture's width from its middle, and of its height from its top.
struct Chimney {
    BuildingId key;
    Vec2 at;
};
const std::array<Chimney, 6> SMOKE_AT{{{"farm", {0.18, 0.22}},
                                       {"sawmill", {-0.1, 0.18}},
                                       {"mine", {0.12, 0.2}},
                                       {"barracks", {0.2, 0.25}},
                                       {"mage_tower", {0, 0.05}},
                                       {"hospital", {-0.15, 0.25}}}};

ParticleLook smoke() {
    return {
        .texture = city::soft_spot(),
        .amount = 7,
        .lifetime = 3.6,
        .prewarm = 3,
        .direction = {0.25, -1},
        .spread = 12 * std::numbers::pi / 180,
        .speed = {30, 50},
        .gravity = {6, -6},
        .scale = {0.7, 1.1},
        .growth = {0.5, 1.6},
        .colours = {
            {0, {0.92F, 0.92F, 0.9F, 0}}, {0.15, {0.9F, 0.9F, 0.87F, 0.72F}}, {1, {0.78F, 0.78F, 0.78F, 0}}}};
}

ParticleLook magic_smoke() {
    ParticleLook look = smoke();
    look.amount = 10;
    look.lifetime = 2.2;
    look.scale = {0.3, 0.5};
    look.colours = {{0, {0.6F, 0.9F, 1, 0}}, {0.15, {0.6F, 0.9F, 1, 0.85F}}, {1, {0.5F, 0.8F, 1, 0}}};
    return look;
}

}  // namespace

std::optional<Particles> city::chimney_smoke(BuildingId key, const CitySprite& building, Item& layer) {
    const auto chimney = std::ranges::find(SMOKE_AT, key, &Chimney::key);
    if (chimney == SMOKE_AT.end()) return {};
    const Rect area = building.picture();
    ParticleLook look = key == "mage_tower" ? magic_smoke() : smoke();
    look.seed = static_cast<int>(chimney - SMOKE_AT.begin());
    return Particles(
        layer, std::move(look),
        {area.center().x + chimney->at.x * area.width(), area.top + chimney->at.y * area.height()});
}
