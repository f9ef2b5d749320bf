#include "paint/cover.h"

#include <array>
#include <optional>

namespace paint {

namespace {

/// Whether an army can stand behind a run, near enough to be hidden in part.
bool is_before_open_land(const Tile& tile, int around, const land_cover::Run& run) {
    constexpr int ASIDE = 2;  // cells from an army's middle to its side, and a little more
    const FieldMask* const forest = tile.world.kingdom.forest();
    if (!forest) return true;
    const int x = tile.left + around + run.x / tile.px, top = tile.top + around;
    for (int v = top + run.top / tile.px; v <= top + run.foot / tile.px; ++v)
        for (int u = x - ASIDE; u <= x + ASIDE; ++u)
            if (forest->is_field({1.0 * u, 1.0 * v}) && forest->in_reach({1.0 * u, 1.0 * v})) return true;
    return false;
}

/// Where that stands which covers most of a strip's row; nothing where it is bare.
std::optional<int> foot_in(const Tile& tile, int x, int y) {
    std::array<float, land_cover::STRIP> feet;
    for (int i = 0; i < land_cover::STRIP; ++i) feet[static_cast<std::size_t>(i)] = tile.foot.at(x + i, y);
    std::nth_element(feet.begin(), feet.begin() + land_cover::STRIP / 2, feet.end());
    const float middle = feet[land_cover::STRIP / 2];
    return middle == Tile::NOTHING ? std::nullopt
                                   : std::optional(whole(middle * static_cast<float>(tile.px)));
}

}  // namespace

std::vector<land_cover::Run> find_cover(const Tile& tile, int around) {
    // What stands close behind each other is one thing: nobody can get between. It counts from its first
    // foot.
    const int apart = tile.px, beside = around * tile.px, side = tile.foot.width - 2 * beside;
    std::vector<land_cover::Run> runs;
    for (int x = 0; x < side; x += land_cover::STRIP) {
        land_cover::Run run;
        std::optional<int> above;  // the foot in the row before
        const auto end = [&](int y) {
            run.bottom = static_cast<std::int16_t>(y);
            if (above && is_before_open_land(tile, around, run)) runs.push_back(run);
        };
        for (int y = 0; y < side; ++y) {
            std::optional<int> foot = foot_in(tile, beside + x, beside + y);
            if (foot) *foot -= beside;
            if (!above || !foot || std::abs(*foot - *above) > apart) {
                end(y);
                run = {static_cast<std::int16_t>(x), static_cast<std::int16_t>(y), 0,
                       static_cast<std::int16_t>(foot.value_or(0))};
            }
            if (foot) run.foot = std::min(run.foot, static_cast<std::int16_t>(*foot));
            above = foot;
        }
        end(side);
    }
    return runs;
}

}  // namespace paint
