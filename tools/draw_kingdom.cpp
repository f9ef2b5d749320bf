/// Paints the map of a kingdom after its players have lived there for some days, and tells what stands on it:
///
///     draw_kingdom SEED SIDE VERSION FILE.png CITIES DAYS
///
/// Version 2 is the map of three rings, version 1 the old one; a side of 120 stands for the offline game,
/// which has one city. Rivers are blue, ridges brown, bridges and passes yellow, gates red; forest is dark
/// green, rocks are grey, swamps turquoise. Around each city lie its picture and its free zone.

#include <fmt/core.h>

#include <charconv>
#include <exception>
#include <map>

#include "kingdom/settled_kingdom.h"
#include "kingdom_map.h"

namespace {

std::optional<int> number(std::string_view text) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

void tell(SettledKingdom& life) {
    std::map<std::string_view, int> counts;
    for (const MapObject& object : life.kingdom.objects) ++counts[name_of(object.kind)];
    for (const auto& [kind, count] : counts) fmt::print("{:8} {}\n", kind, count);
    if (const FieldMask* const forest = life.kingdom.forest())
        fmt::print("{:.1f} % of the land is open, forest {}\n", forest->share * 100, forest->digest);
    fmt::print("waits for room: {} in provinces", life.waiting);
    for (const auto& [place, count] : life.last_pass.fail) fmt::print(", {} in {}", count, place);
    fmt::print("\nslowest second: {:.1f} ms\n", life.slowest);
}

}  // namespace

int main(int count, char** words) try {
    std::array<int, 5> numbers{};  // seed, side, version, cities, days
    bool is_sound = count == 7;
    for (std::size_t i = 0; is_sound && i < numbers.size(); ++i) {
        const auto value = number(words[i < 3 ? i + 1 : i + 2]);
        is_sound = value.has_value();
        numbers[i] = value.value_or(0);
    }
    if (!is_sound) {
        fmt::print(stderr, "usage: draw_kingdom SEED SIDE VERSION FILE.png CITIES DAYS\n");
        return 2;
    }
    use_data(Data::load("data"));
    const auto [seed, side, version, cities, days] = numbers;
    if (side == Kingdom::BASE) {
        Kingdom kingdom(seed, side, version);
        offline_world::generate(kingdom, Race::humans);
        KingdomMap(kingdom).picture().save_png(words[4]);
        return 0;
    }
    SettledKingdom life(seed, side, version);
    fmt::print("{} of {} cities found room\n", life.settle(cities), cities);
    life.live(days * SettledKingdom::DAY);
    tell(life);
    KingdomMap(life.kingdom).picture().save_png(words[4]);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "draw_kingdom: {}\n", error.what());
    return 1;
}
