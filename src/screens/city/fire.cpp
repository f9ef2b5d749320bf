#include "screens/city/fire.h"

#include <algorithm>
#include <optional>

#include "game/city/buildings.h"

namespace {

constexpr std::size_t MOST_BUILDINGS = 2;
const std::array<BuildingId, 5> BURN_BUILD{"farm", "barracks", "academy", "mage_tower", "market"};

constexpr Gfx::SpotCandidate BURN_CANDS_B[] = {
    {{0.5, 0.42}, 0.3}, {{0.4, 0.5}, 0.28}, {{0.6, 0.5}, 0.28}, {{0.5, 0.6}, 0.3}};
constexpr Gfx::SpotCandidate BURN_CANDS_T[] = {{{0.5, 0.5}, 0.4}, {{0.5, 0.62}, 0.4}, {{0.5, 0.4}, 0.36}};

/// Where a building burns; nothing when it doesn't stand, or has no solid place.
std::optional<Gfx::FireSpot> burn_spot(const CitySprite& sprite,
                                       std::span<const Gfx::SpotCandidate> candidates) {
    if (!sprite.visible()) return {};
    const auto solid = Gfx::opaque_spots(sprite.texture(), candidates, sprite.mirrored());
    if (solid.empty()) return {};
    const Rect area = sprite.picture();
    const auto& [at, width] = solid.front();
    return Gfx::FireSpot{{area.left + at.x * area.width(), area.top + at.y * area.height()},
                         width * area.width(),
                         0.6 * area.height()};
}

}  // namespace

std::vector<Gfx::FireSpot> city::burning_roofs(std::span<const Standing> buildings) {
    std::vector<Gfx::FireSpot> spots;
    for (const BuildingId key : BURN_BUILD) {
        const auto standing = std::ranges::find(buildings, key, &Standing::key);
        if (standing == buildings.end() || spots.size() == MOST_BUILDINGS) continue;
        if (const auto spot = burn_spot(*standing->sprite, BURN_CANDS_B)) spots.push_back(*spot);
    }
    return spots;
}

CityFire::CityFire(CityLayers& layers) : flames_(layers.effects), smoke_(&layers.sorted) {}

void CityFire::draw(std::span<const city::Standing> buildings, std::span<const CitySprite> gate_towers,
                    double left, double t, bool low) {
    smoke_.set_visible(left > 0);
    if (left <= 0) return;
    const double k = city::fire_strength(left);
    spots_ = city::burning_roofs(buildings);
    const auto town_hall = std::ranges::find(buildings, rules::TOWN_HALL, &city::Standing::key);
    draw_smoke(spots_,
               town_hall == buildings.end() ? city::iso(city::CENTRE).y : town_hall->sprite->anchor().y, k, t,
               low);
    if (!low)
        for (const CitySprite& tower : gate_towers)
            if (const auto spot = burn_spot(tower, BURN_CANDS_T)) spots_.push_back(*spot);
    Gfx::fire(flames_, spots_, k, t, low);
}

/// It covers what stands behind the town hall, and nothing in front of it.
void CityFire::draw_smoke(std::span<const Gfx::FireSpot> roofs, double town_hall, double k, double t,
                          bool low) {
    const Vec2 origin{0, town_hall - 1};
    smoke_.clear();
    smoke_.set_position(origin);
    for (std::size_t i = 0; i < roofs.size() && !(low && i > 0); ++i) {
        const Vec2 roof = roofs[i].base - Vec2{0, 0.4 * roofs[i].max_height} - origin;
        const double seed = 3.0 * static_cast<double>(i);
        if (i == 0)
            Gfx::smoke_column(smoke_, roof, 440, k, t, low ? 3 : 5, 1.8, seed, 0);
        else
            Gfx::smoke_column(smoke_, roof, 340, k, t + seed, 4, 1.6, seed, 0);
    }
}
