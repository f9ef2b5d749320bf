#include "paint/palette.h"

namespace paint {

namespace {

// Few colours in families: neighbours share their brightness.
constexpr Palette THRONE_HILL{rgb(182, 178, 120), rgb(132, 148, 88), rgb(188, 164, 110), rgb(240, 228, 180),
                              0.4f};
constexpr Palette ASHES{
    rgb(146, 136, 118), rgb(106, 102, 92), rgb(98, 86, 84), rgb(200, 92, 54), 0.2f, 0, 0.55f, 0.35f};

constexpr Palette ELVES{rgb(142, 160, 70), rgb(80, 118, 54), rgb(136, 110, 70), rgb(230, 198, 96), 0.35f};
constexpr Palette ELVES_WITHIN{rgb(146, 168, 104), rgb(84, 126, 88), rgb(142, 132, 104), rgb(206, 204, 170),
                               0.3f};
constexpr Palette HUMANS{rgb(188, 176, 92), rgb(126, 144, 68), rgb(172, 138, 88), rgb(230, 200, 108), 0.8f};
constexpr Palette HUMANS_WITHIN{rgb(172, 166, 88), rgb(110, 132, 68), rgb(154, 122, 88), rgb(176, 128, 152),
                                0.7f};
constexpr Palette DWARVES{
    rgb(168, 176, 122), rgb(104, 134, 92), rgb(154, 144, 124), rgb(150, 160, 200), 0.3f, 0.15f, 0, 0.15f};
constexpr Palette DWARVES_WITHIN{
    rgb(164, 170, 136), rgb(104, 124, 104), rgb(148, 138, 126), rgb(130, 146, 186), 0.3f, 0.12f, 0, 0.35f};
constexpr Palette ORCS{
    rgb(188, 164, 110), rgb(148, 138, 84), rgb(172, 124, 82), rgb(214, 130, 72), 0.3f, 0, 0.25f};
constexpr Palette ORCS_WITHIN{
    rgb(180, 132, 94), rgb(138, 112, 78), rgb(148, 84, 62), rgb(190, 78, 58), 0.3f, 0, 0.7f, 0.1f};

}  // namespace

Palette palette_of(const Terrain& terrain, Vec2 p) {
    const Zone zone = terrain.zones.zone_of(p);
    if (zone == THRONE) return THRONE_HILL;
    if (zone == RING_III) return ASHES;
    const bool is_outer = zone == RING_I;
    switch (terrain.zones.sector_of(p)) {
        case Race::elves:
            return is_outer ? ELVES : ELVES_WITHIN;
        case Race::humans:
            return is_outer ? HUMANS : HUMANS_WITHIN;
        case Race::dwarves: {
            if (!is_outer) return DWARVES_WITHIN;
            // The mountains' land is the colder, the farther out it lies.
            const double out = p.distance(terrain.zones.center) / terrain.size();
            Palette cold = DWARVES;
            cold.frost += 0.6f * smooth(0.30f, 0.62f, static_cast<float>(out));
            return cold;
        }
        default:
            return is_outer ? ORCS : ORCS_WITHIN;
    }
}

}  // namespace paint
