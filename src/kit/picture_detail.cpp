#include "kit/picture_detail.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

double screen = 0;

/// What is needed where a pixel is a unit. Who looks closest sees a pixel of the picture in one of the
/// screen.
constexpr double MOST = 1 / 1.2, FACES = 0.586, ALL = 9;
constexpr std::pair<std::string_view, double> SHARES[] = {
    {"city/gate_", ALL}, {"city/plaza", ALL}, {"city/", MOST}, {"buildings/", MOST},
    {"bg/t_soil", MOST}, {"bg/arena", MOST},  {"map/", MOST},  {"heroes/", FACES}};

}  // namespace

void picture_detail::set_screen(double pixels) { screen = pixels; }

double picture_detail::of(std::string_view path) {
    constexpr std::string_view SPRITES = "assets/sprites/";
    if (screen == 0 || !path.starts_with(SPRITES)) return 1;
    path.remove_prefix(SPRITES.size());
    const auto* const row =
        std::ranges::find_if(SHARES, [path](const auto& entry) { return path.starts_with(entry.first); });
    return row == std::end(SHARES) ? 1 : std::min(1.0, screen * row->second);
}
