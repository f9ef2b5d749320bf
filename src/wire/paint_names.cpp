#include "wire/paint_names.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array WHOLE_WORLD = {"overview",     "splat_macro", "splat_weights",
                                    "splat_detail", "splat_var",   "splat_dirt"};

bool is_digit(char c) { return c >= '0' && c <= '9'; }

/// Two numbers with a "_" between them.
bool is_place(std::string_view text) {
    const auto middle = std::find_if_not(text.begin(), text.end(), is_digit);
    return middle != text.begin() && middle != text.end() && *middle == '_' && middle + 1 != text.end() &&
           std::all_of(middle + 1, text.end(), is_digit);
}

/// Takes an ending off. False when there is none.
bool take_end(std::string_view& text, std::string_view end) {
    if (!text.ends_with(end)) return false;
    text.remove_suffix(end.size());
    return true;
}

}  // namespace

bool paint::is_geo(std::string_view text) {
    const auto is_hex = [](char c) { return is_digit(c) || (c >= 'a' && c <= 'f'); };
    return !text.empty() && std::all_of(text.begin(), text.end(), is_hex);
}

bool paint::is_file(std::string_view name) {
    if (name == "occ.bin") return true;
    if (!take_end(name, ".ctex")) return false;
    take_end(name, ".s3tc");
    if (name.starts_with("t_") || name.starts_with("o_")) return is_place(name.substr(2));
    return std::find(WHOLE_WORLD.begin(), WHOLE_WORLD.end(), name) != WHOLE_WORLD.end();
}
