#include "game/city/market.h"

#include <algorithm>

#include "base/format.h"
#include "base/math.h"

double rules::load_size(const Resources& load) {
    double total = 0;
    for (const auto& [res, amount] : load) total += amount;
    return total;
}

/// The tax counts in thousandths, so that no sack is lost to rounding.
Resources rules::after_tax(const Resources& load, double tax) {
    const double kept = 1000 - math::round(tax * 1000);
    Resources net;
    for (const auto& [res, amount] : load) net[res] = math::round_down(amount * kept / 1000);
    return net;
}

std::string rules::tax_text(double tax) {
    std::string text = text::filled("%.1f", tax * 100);
    std::ranges::replace(text, '.', ',');
    return text;
}
