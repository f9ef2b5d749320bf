#pragma once

#include "base/picture.h"
#include "content/game.h"
#include "kingdom/city_zone.h"
#include "kingdom/kingdom.h"
#include "kingdom/lands.h"
#include "kingdom/offline_world.h"

/// The picture of a kingdom's map, or of a part of it.
class KingdomMap {
  public:
    explicit KingdomMap(const Kingdom& kingdom)
        : KingdomMap(kingdom, Rect::sized(0, 0, kingdom.size(), kingdom.size()),
                     std::max(1, 1200 / kingdom.size())) {}
    /// `scale` is the number of pixels to a cell.
    KingdomMap(const Kingdom& kingdom, const Rect& area, int scale)
        : kingdom_(kingdom),
          area_(area),
          scale_(scale),
          picture_(math::to_int(area.width() * scale), math::to_int(area.height() * scale)) {
        paint_ground();
        if (kingdom_.size() == Kingdom::BASE) {
            paint_city(data().game.home);
            for (const Decor& decor : offline_world::decor(kingdom_))
                if (has_room(kingdom_, decor)) disc(decor.at, decor.scale, decor.mountain ? ROCK : TREES);
        }
        for (const MapObject& object : kingdom_.objects) paint_object(object);
    }

    const Picture& picture() const { return picture_; }

    void fill(const Rect& area, Pixel colour) {
        for (int y = row(area.top); y < row(area.bottom); ++y)
            for (int x = column(area.left); x < column(area.right); ++x) blend(x, y, colour);
    }

    void disc(Vec2 p, double radius, Pixel colour) {
        const Rect area = Rect::around(p, p).grown(radius);
        for (int y = row(area.top); y <= row(area.bottom); ++y)
            for (int x = column(area.left); x <= column(area.right); ++x)
                if (cell_at(x, y).distance(p) <= radius) blend(x, y, colour);
    }

    void line(std::span<const Vec2> points, double width, Pixel colour) {
        for (std::size_t i = 1; i < points.size(); ++i) {
            const int steps = math::to_int(points[i].distance(points[i - 1]) * scale_) + 1;
            for (int step = 0; step <= steps; ++step)
                disc(points[i - 1].lerp(points[i], 1.0 * step / steps), width / 2, colour);
        }
    }

  private:
    static constexpr Pixel GRASS{150, 176, 104, 255}, WATER{62, 118, 178, 255}, ROCK{112, 92, 74, 255},
        BRIDGE{240, 214, 96, 255}, GATE{206, 50, 40, 255}, CITY{250, 250, 250, 255}, TREES{52, 104, 52, 255},
        SWAMP{60, 124, 116, 255}, BOULDERS{128, 128, 124, 255};

    static Pixel colour_of(ObjectKind kind) {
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

    void paint_ground() {
        const Terrain& terrain = kingdom_.terrain();
        const Water rivers(terrain.rivers()), ridges(terrain.ridges());
        const FieldMask* const forest = kingdom_.forest();
        for (int y = 0; y < picture_.height(); ++y)
            for (int x = 0; x < picture_.width(); ++x) {
                const Vec2 p = Vec2{area_.left, area_.top} + Vec2{1.0 * x, 1.0 * y} / scale_;
                Pixel colour = GRASS;
                if (terrain.is_ring()) {
                    Pixel tint = lands::biome_tint(terrain, p);
                    tint.a = 150;
                    colour = tint.over(colour);
                }
                if (forest) {
                    constexpr Pixel COVERS[] = {{}, TREES, BOULDERS, SWAMP};
                    colour = COVERS[forest->kind_at(p.rounded())].over(colour);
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

    Vec2 cell_at(int x, int y) const { return Vec2{area_.left, area_.top} + Vec2{x + 0.5, y + 0.5} / scale_; }
    int column(double x) const { return math::to_int(std::floor((x - area_.left) * scale_)); }
    int row(double y) const { return math::to_int(std::floor((y - area_.top) * scale_)); }

    void blend(int x, int y, Pixel colour) {
        if (x >= 0 && y >= 0 && x < picture_.width() && y < picture_.height())
            picture_.at(x, y) = colour.over(picture_.at(x, y));
    }

    const Kingdom& kingdom_;
    const Rect area_;
    const int scale_;
    Picture picture_;
};
