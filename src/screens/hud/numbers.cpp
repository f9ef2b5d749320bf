#include "screens/hud/numbers.h"

#include <algorithm>
#include <cmath>

#include "base/format.h"
#include "kit/ui.h"

namespace {

constexpr std::int64_t THOUSAND = 1000, MILLION = 1'000'000;

/// "9,99": cut, never rounded up.
std::string with_decimals(std::int64_t millionths, int decimals) {
    const std::int64_t unit = decimals == 2 ? 10'000 : 100'000;
    const std::int64_t parts = millionths / unit, whole = decimals == 2 ? 100 : 10;
    const std::string digits = std::to_string(parts % whole);
    return std::to_string(parts / whole) + "," +
           std::string(static_cast<std::size_t>(decimals) - digits.size(), '0') + digits;
}

}  // namespace

std::string hud_num(double value) {
    const auto n = math::to_int<std::int64_t>(math::round(value));
    const std::int64_t size = std::abs(n);
    if (size < 100 * THOUSAND) return text::fmt(value);
    const std::string sign = n < 0 ? "−" : "";
    if (size < MILLION) return sign + std::to_string(size / THOUSAND) + "К";
    if (size < 10 * MILLION) return sign + with_decimals(size, 2) + "М";
    if (size < 100 * MILLION) return sign + with_decimals(size, 1) + "М";
    return sign + std::to_string(size / MILLION) + "М";
}

std::unique_ptr<Label> hud_number(double size, const Colour& colour) {
    auto label = UI::outlined("0", size, colour);
    label->set_name("number");
    double width = 80;
    for (const char* const widest : {"88 888", "888К", "88,8М"})
        width = std::max(width, std::ceil(UI::font_body.width(widest, size)));
    label->set_min_size({width, 0});
    label->set_fit(Label::Fit::CLIPPED);
    label->set_text_align(Align::CENTER, Align::CENTER);
    label->expand_width();
    return label;
}
