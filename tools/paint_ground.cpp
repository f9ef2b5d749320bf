#include <fmt/core.h>

#include <charconv>
#include <exception>

#include "base/files.h"
#include "base/json_reader.h"
#include "content/data.h"
#include "content/game.h"
#include "content/world.h"
#include "kingdom/settled_kingdom.h"
#include "paint/kingdom_painter.h"

namespace {

constexpr const char* USAGE =
    "usage: paint_ground SEED SIDE FOLDER [X Y]\n"
    "       paint_ground FOLDER\n"
    "Paints the land of a ring kingdom into FOLDER/<geo>, for the client to load. With a cell it paints "
    "only\n"
    "what is seen from there. With nothing but a folder it paints the kingdom that a new server makes, "
    "unless\n"
    "that lies there already, painted with its present forest.\n";

std::optional<std::int64_t> number(std::string_view text) {
    std::int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

/// On older paintings the beach closes the rivers.
bool is_painted(const Kingdom& kingdom, const std::string& folder) {
    const auto manifest =
        files::read_if_exists(folder + '/' + geography::geo_sig(kingdom.terrain()) + "/manifest.json");
    PaintedLand land;
    return manifest && !json::parse(*manifest, land) && land.painter == PaintedLand::PAINTER &&
           land.fits(kingdom);
}

}  // namespace

int main(int count, char** words) try {
    const auto word = [&](int n) { return n < count ? number(words[n]) : std::nullopt; };
    const std::optional x = word(4), y = word(5);
    std::optional seed = word(1), side = word(2);
    const bool is_own = count == 2 && words[1][0] != '-';
    if (!is_own && (!seed || !side || (count != 4 && !(count == 6 && x && y)))) {
        fmt::print(stderr, "{}", USAGE);
        return 2;
    }
    use_data(Data::load("data"));
    if (is_own) seed = data().game.kingdom.seed, side = data().world.rings.new_world.size;
    const SettledKingdom life(*seed, static_cast<int>(*side), 2);  // also what stands there for good
    paint::Request request{.folder = words[is_own ? 1 : 3]};
    if (is_own && is_painted(life.kingdom, request.folder)) return 0;
    if (x) request.around = Vec2{1.0 * *x, 1.0 * *y};
    paint::paint_kingdom(life.kingdom, request);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "paint_ground: {}\n", error.what());
    return 1;
}
