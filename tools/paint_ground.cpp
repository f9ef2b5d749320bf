#include <fmt/core.h>

#include <charconv>
#include <exception>

#include "content/data.h"
#include "kingdom/settled_kingdom.h"
#include "paint/kingdom_painter.h"

namespace {

constexpr const char* USAGE =
    "usage: paint_ground SEED SIDE FOLDER [X Y]\n"
    "Paints the land of a ring kingdom into FOLDER/<geo>, for the client to load. With a cell it paints "
    "only\n"
    "what is seen from there.\n";

std::optional<std::int64_t> number(std::string_view text) {
    std::int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

}  // namespace

int main(int count, char** words) try {
    const auto word = [&](int n) { return n < count ? number(words[n]) : std::nullopt; };
    const std::optional seed = word(1), side = word(2), x = word(4), y = word(5);
    if (!seed || !side || (count != 4 && !(count == 6 && x && y))) {
        fmt::print(stderr, "{}", USAGE);
        return 2;
    }
    use_data(Data::load("data"));
    const SettledKingdom life(*seed, static_cast<int>(*side), 2);  // also what stands there for good
    paint::Request request{.folder = words[3]};
    if (x) request.around = Vec2{1.0 * *x, 1.0 * *y};
    paint::paint_kingdom(life.kingdom, request);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "paint_ground: {}\n", error.what());
    return 1;
}
