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

#include "base/picture.h"
#include "kingdom/city_zone.h"
#include "kingdom/gates.h"
#include "kingdom/lands.h"
#include "kingdom/offline_world.h"
#include "kingdom/settled_kingdom.h"

namespace {

constexpr Pixel GRASS{150, 176, 104, 255}, WATER{62, 118, 178, 255}, ROCK{112, 92, 74, 255},
    BRIDGE{240, 214, 96, 255}, GATE{206, 50, 40, 255}, CITY{250, 250, 250, 255}, TREES{52, 104, 52, 255},
    SWAMP{60, 124, 116, 255}, BOULDERS{128, 128, 124, 255};

Pixel colour_of(ObjectKind kind) {
    switch (kind) {
        case ObjectKind::camp:
            return {170, 30, 30, 255};
        case ObjectKind::roam:
            return {230, 120, 40, 255};
        case ObjectKind::mana:
            return {120, 70, 210, 255};
        case ObjectKind::node:
            return {250, 220, 60, 255};
        case ObjectKind::ruins:
            return {120, 120, 120, 255};
        case ObjectKind::boss:
            return {0, 0, 0, 255};
        default:
            return CITY;
    }
}

class Map {
  public:
    explicit Map(const Kingdom& kingdom)
        : kingdom_(kingdom),
          scale_(std::max(1, 1200 / kingdom.size())),
          picture_(kingdom.size() * scale_, kingdom.size() * scale_) {}

    Picture paint() {
        paint_ground();
        if (kingdom_.size() == Kingdom::BASE) {
            paint_city(data().game.home);
            for (const Decor& decor : offline_world::decor(kingdom_))
                disc(decor.at, decor.scale, decor.mountain ? ROCK : TREES);
        }
        for (const MapObject& object : kingdom_.objects) paint_object(object);
        return std::move(picture_);
    }

  private:
    void paint_ground() {
        const Terrain& terrain = kingdom_.terrain();
        const Water rivers(terrain.rivers()), ridges(terrain.ridges());
        const FieldMask* const forest = kingdom_.forest();
        for (int y = 0; y < picture_.height(); ++y)
            for (int x = 0; x < picture_.width(); ++x) {
                const Vec2 p = Vec2{1.0 * x, 1.0 * y} / scale_;
                Pixel colour = GRASS;
                if (terrain.is_ring()) {
                    Pixel tint = lands::biome_tint(terrain, p);
                    tint.a = 150;
                    colour = tint.over(colour);
                }
                if (forest) {
                    constexpr Pixel COVERS[] = {{}, TREES, BOULDERS, SWAMP};
                    colour = COVERS[forest->kind_at(p)].over(colour);
                }
                if (rivers.river_dist(p, Water::BANK) < Water::BANK) colour = WATER;
                if (ridges.river_dist(p, Water::BANK) < Water::BANK) colour = ROCK;
                picture_.at(x, y) = colour;
            }
        for (const WaterLine& line : terrain.lines())
            for (const Bridge& bridge : line.bridges)
                for (int i = 0; i <= 20; ++i)
                    disc(bridge.a.lerp(bridge.b, i / 20.0), 1, bridge.kind ? GATE : BRIDGE);
    }

    void paint_object(const MapObject& object) {
        if (object.kind == ObjectKind::ai || object.kind == ObjectKind::player) paint_city(object.at());
        if (object.kind == ObjectKind::roam)
            for (const Vec2 p : city_zone::roam_ring(object.at(), object.radius))
                disc(p, 0.2, colour_of(object.kind));
        disc(object.at(), object.kind == ObjectKind::boss ? 2.4 : 1.2, colour_of(object.kind));
    }

    void paint_city(Vec2 city) {
        const Rect picture = city_zone::city_rect(city);
        Pixel zone = CITY;
        zone.a = 90;
        fill(picture.grown(city_zone::zone_free()), zone);
        fill(picture, CITY);
    }

    void fill(const Rect& area, Pixel colour) {
        for (int y = pixel(area.top); y < pixel(area.bottom); ++y)
            for (int x = pixel(area.left); x < pixel(area.right); ++x) blend(x, y, colour);
    }

    void disc(Vec2 p, double radius, Pixel colour) {
        const Rect area = Rect::around(p, p).grown(radius);
        for (int y = pixel(area.top); y <= pixel(area.bottom); ++y)
            for (int x = pixel(area.left); x <= pixel(area.right); ++x)
                if ((Vec2{x + 0.5, y + 0.5} / scale_).distance(p) <= radius) blend(x, y, colour);
    }

    int pixel(double cells) const { return math::to_int(std::floor(cells * scale_)); }

    void blend(int x, int y, Pixel colour) {
        if (x >= 0 && y >= 0 && x < picture_.width() && y < picture_.height())
            picture_.at(x, y) = colour.over(picture_.at(x, y));
    }

    const Kingdom& kingdom_;
    const int scale_;  ///< pixels to a cell
    Picture picture_;
};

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
        Map(kingdom).paint().save_png(words[4]);
        return 0;
    }
    SettledKingdom life(seed, side, version);
    fmt::print("{} of {} cities found room\n", life.settle(cities), cities);
    life.live(days * SettledKingdom::DAY);
    tell(life);
    Map(life.kingdom).paint().save_png(words[4]);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "draw_kingdom: {}\n", error.what());
    return 1;
}
