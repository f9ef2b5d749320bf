#include "kingdom/forest_taste.h"

#include <algorithm>

#include "base/math.h"

namespace {

int whole(double v) { return math::to_int(math::round(v)); }

}  // namespace

template <int CAP>
ForestTaste::Nearness<CAP>::Nearness(double fade) {
    for (std::size_t i = 0; i < values_.size(); ++i)
        values_[i] = whole(math::exp(-static_cast<double>(i) / 8 / fade) * 1024);
}

ForestTaste::ForestTaste(const ForestRules& rules)
    : ridge_(whole(rules.k_ridge * 1024)),
      wall_(whole(rules.k_wall * 1024)),
      river_(whole(rules.k_river * 1024)),
      seam_(whole(rules.k_seam * 1024)),
      home_(whole(rules.k_home * 1024)) {}

int ForestTaste::score(const Cell& cell) const {
    const int lines = ridge_ * far_.at(std::max(cell.ridge - 2, 0.0)) + wall_ * far_.at(cell.wall) +
                      river_ * near_.at(std::max(cell.river - 1.5, 0.0));
    return lines / 1024 + (cell.on_seam ? seam_ : 0) + whole(1.2 * 1024 * cell.big) +
           whole(0.8 * 1024 * cell.small) - (cell.among_homes ? home_ : 0);
}
