/// Paints the map of a kingdom, to see how one can live there:
///
///     draw_kingdom SEED SIDE VERSION FILE.png
///
/// Version 2 is the map of three rings, version 1 the old one; a side of 120 stands for the offline game.
/// Rivers are blue, ridges brown, bridges and passes yellow, gates red. Around each city lie its picture and
/// its free zone.

#include <fmt/core.h>

#include <charconv>
#include <exception>

#include "base/picture.h"
#include "kingdom/city_zone.h"
#include "kingdom/gates.h"
#include "kingdom/lands.h"
#include "kingdom/offline_world.h"

namespace {

constexpr Pixel GRASS{150, 176, 104, 255}, WATER{62, 118, 178, 255}, ROCK{112, 92, 74, 255},
    BRIDGE{240, 214, 96, 255}, GATE{206, 50, 40, 255}, CITY{250, 250, 250, 255}, TREES{52, 104, 52, 255};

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
        for (int y = 0; y < picture_.height(); ++y)
            for (int x = 0; x < picture_.width(); ++x) {
                const Vec2 p = Vec2{x + 0.5, y + 0.5} / scale_;
                Pixel colour = GRASS;
                if (terrain.is_ring()) {
                    Pixel tint = lands::biome_tint(terrain, p);
                    tint.a = 150;
                    colour = tint.over(colour);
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

}  // namespace

int main(int count, char** words) try {
    const auto seed = count == 5 ? number(words[1]) : std::nullopt;
    const auto side = count == 5 ? number(words[2]) : std::nullopt;
    const auto version = count == 5 ? number(words[3]) : std::nullopt;
    if (!seed || !side || !version) {
        fmt::print(stderr, "usage: draw_kingdom SEED SIDE VERSION FILE.png\n");
        return 2;
    }
    use_data(Data::load("data"));
    Kingdom kingdom(*seed, *side, *version);
    if (kingdom.size() == Kingdom::BASE) offline_world::generate(kingdom, Race::humans);
    for (MapObject& gate : gates::make(kingdom.terrain())) kingdom.objects.put(std::move(gate));
    Map(kingdom).paint().save_png(words[4]);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "draw_kingdom: {}\n", error.what());
    return 1;
}
