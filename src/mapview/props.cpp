#include "mapview/props.h"

#include <array>

#include "base/geometry.h"
#include "base/hash.h"
#include "base/noise.h"
#include "base/random.h"
#include "content/object_traits.h"
#include "kingdom/offline_world.h"
#include "mapview/object_size.h"
#include "mapview/pictures.h"
#include "mapview/ridges.h"
#include "mapview/soil_kind.h"

namespace {

/// So far an object reaches, the room around it included.
constexpr double LARGEST = 6;
constexpr double HOME_ROOM = 5;

double room_of(ObjectKind kind, double tile) {
    return object_size(kind) / tile / 2 + 1.2 + (traits_of(kind).has_houses ? 1.8 : 0);
}

struct Prop {
    std::string_view picture;
    double height;  ///< in cells
};
constexpr Prop DRY_PROPS[] = {{"dry_shrub", 1.5}, {"dry_shrub", 1.3}, {"dry_shrub", 1.2},
                              {"dry_tuft", 1.1},  {"dry_tuft", 1},    {"dry_tuft", 0.9},
                              {"outcrop", 2.1},   {"outcrop", 1.7},   {"dead_tree", 2.6}};
constexpr std::string_view WOODS[] = {"forest_a", "forest_b", "forest_c"};
constexpr std::string_view MOUNTAINS[] = {"mountain_a", "mountain_b", "mountain_c"};

/// One of the kinds, or else the plain one.
Texture variant(std::span<const std::string_view> kinds, std::uint32_t chance, std::string_view plain) {
    const Texture picture = map_picture(kinds[chance % kinds.size()]);
    return picture ? picture : map_picture(plain);
}

void add_upright(std::vector<Standing>& to, std::string_view name, Vec2 foot, double height, float shadow,
                 const Colour& tint = WHITE) {
    if (const Texture picture = map_picture(name))
        to.push_back(standing::upright(picture, foot, height, shadow, tint));
}

/// Trees there would hide where one crosses the river.
bool hides_bridge(const Decor& piece, const Bridge& bridge) {
    constexpr double DECK = 1.04, CROWNS = 1.1, HALF_WIDTH = 0.65;
    const Vec2 onto_bank = (bridge.b - bridge.a).normalised() * DECK;
    return geometry::segment_distance(piece.at, bridge.a - onto_bank, bridge.b + onto_bank) <
           CROWNS * piece.scale + HALF_WIDTH;
}

}  // namespace

std::vector<Decor> scenery_of(const MapLand& land) {
    std::vector<Decor> all =
        land.is_offline_land() ? offline_world::decor(land.kingdom) : decor(land.kingdom);
    for (const WaterLine& river : land.kingdom.terrain().rivers())
        for (const Bridge& bridge : river.bridges)
            std::erase_if(all, [&](const Decor& piece) { return hides_bridge(piece, bridge); });
    return all;
}

MapProps::MapProps(const MapLand& land) : land_(land), decor_(scenery_of(land)) {
    for (const Decor& piece : decor_) places_.add(piece.at, &piece);
    if (land.is_ring)
        find_reaches();
    else
        find_ridges();
}

void MapProps::find_reaches() {
    for (int number = 1; const WaterLine& river : land_.kingdom.terrain().rivers()) {
        double start = 0;
        for (std::size_t i = 1; i < river.points.size(); ++i) {
            const Vec2 a = river.points[i - 1], b = river.points[i];
            const double length = a.distance(b);
            if (length > 0.001) reaches_.add((a + b) / 2, {a, b, start, &river, number});
            longest_ = std::max(longest_, length);
            start += length;
        }
        ++number;
    }
}

/// One mountain beside the other, but for the passes.
void MapProps::find_ridges() {
    constexpr double STEP = 1.5, ASIDE = 0.4;
    for (const WaterLine& ridge : land_.kingdom.terrain().ridges()) {
        Random random(11);
        for (std::size_t i = 1; i < ridge.points.size(); ++i) {
            const Vec2 a = ridge.points[i - 1], b = ridge.points[i];
            const double length = a.distance(b);
            for (double along = 0; along < length; along += STEP) {
                const double side = 150 * random.real(0.85, 1.25);
                const double x = random.real(-ASIDE, ASIDE), y = random.real(-ASIDE, ASIDE);
                const Vec2 at = a.lerp(b, along / length), place = at + Vec2{x, y};
                if (!ridges::is_open(ridge, at)) mountains_.add(place, {place, side});
            }
        }
    }
}

void MapProps::add(const Rect& area, std::vector<Standing>& to) const {
    add_decor(area, to);
    if (!land_.is_ring) return add_ridges(area, to);
    add_dry(area, to);
    add_banks(area, to);
}

std::uint64_t MapProps::room_in(const Rect& area) const {
    const Vec2 home = land_.game.home_pos();
    std::uint64_t sum = 0;
    if (area.grown(HOME_ROOM).contains(home)) sum = hash_of(home.x, home.y);
    land_.kingdom.objects.visit(area.grown(LARGEST), [&](const MapObject& object) {
        if (object.kind != ObjectKind::roam)
            sum += hash_of(object.x, object.y, static_cast<int>(object.kind));
    });
    return sum;
}

bool MapProps::is_taken(Vec2 cell) const {
    if (cell.distance(land_.game.home_pos()) < HOME_ROOM) return true;
    return land_.kingdom.objects.visit(Rect::around(cell, cell).grown(LARGEST), [&](const MapObject& object) {
        const double room = room_of(object.kind, land_.tile);
        return object.kind != ObjectKind::roam && std::abs(object.x - cell.x) < room &&
               std::abs(object.y - cell.y) < room;
    });
}

/// Water, ridge or mountain.
bool MapProps::is_rough(Vec2 cell) const {
    constexpr double FROM_WATER = 2.5, FROM_MOUNTAIN = 3.4, LARGEST_MOUNTAIN = 1.3;
    return land_.kingdom.terrain().water().river_dist(cell, FROM_WATER) < FROM_WATER ||
           places_.visit(
               Rect::around(cell, cell).grown(FROM_MOUNTAIN * LARGEST_MOUNTAIN), [&](const Decor* piece) {
                   return piece->mountain && piece->at.distance(cell) < FROM_MOUNTAIN * piece->scale;
               });
}

void MapProps::add_decor(const Rect& area, std::vector<Standing>& to) const {
    constexpr Colour BURNT_ROCK{0.62F, 0.5F, 0.45F}, BURNT{0.5F, 0.42F, 0.38F};
    places_.visit(area, [&](const Decor* piece) {
        if (!area.contains(piece->at) || !has_room(land_.kingdom, *piece)) return;
        const int x = static_cast<int>(piece->at.x), y = static_cast<int>(piece->at.y);
        Texture picture = piece->mountain ? variant(MOUNTAINS, hash_of(x, y), "mountain")
                                          : variant(WOODS, hash_of(x, y), "forest");
        Colour tint = WHITE;
        if (!picture) {
            tint = Colour::hex(piece->mountain ? "6b6b6b" : "2f6a2a");
        } else if (land_.is_ring && piece->mountain) {
            const SoilKind soil = soil_at(land_.kingdom.terrain(), piece->at);
            const bool is_rocky =
                soil == SoilKind::dry || (soil == SoilKind::basalt && hash_of(3 * x, 3 * y) % 3 == 0);
            if (is_rocky)
                if (const Texture rock = map_picture("rock_ochre")) picture = rock;
            if (soil == SoilKind::basalt) tint = is_rocky ? BURNT_ROCK : BURNT;
        }
        to.push_back(standing::around(picture, piece->at * land_.tile,
                                      (piece->mountain ? 190 : 150) * piece->scale, 0.3F, tint));
    });
}

void MapProps::add_ridges(const Rect& area, std::vector<Standing>& to) const {
    mountains_.visit(area, [&](const Mountain& mountain) {
        if (!area.contains(mountain.at)) return;
        const auto [picture, size] = ridges::peak(
            ridges::scatter(static_cast<int>(10 * mountain.at.x), static_cast<int>(10 * mountain.at.y)));
        const double side = size * mountain.side;
        if (picture)
            to.push_back(standing::around(
                picture, mountain.at * land_.tile - Vec2{0, 0.3 * side - 0.225 * mountain.side}, side, 0.2F));
    });
}

/// On every second cell there may be something.
void MapProps::add_dry(const Rect& area, std::vector<Standing>& to) const {
    const Terrain& terrain = land_.kingdom.terrain();
    const Noise noise{.seed = land_.kingdom.seed() + 544, .frequency = 0.09};
    const bool has_groves = !land_.kingdom.forest();
    const auto first = [](double from) { return 2 * static_cast<int>(std::ceil(from / 2)); };
    for (int y = first(area.top); y < area.bottom; y += 2)
        for (int x = first(area.left); x < area.right; x += 2) {
            const std::uint32_t chance = hash_of(7 * x + land_.kingdom.seed(), 7 * y);
            const Vec2 at{x + 0.5 + chance % 100 / 100.0, y + 0.5 + chance / 100 % 100 / 100.0};
            const bool is_grove = has_groves && chance / 1000 % 3 != 0 && noise.at(at.x, at.y) >= 0.16;
            if (!is_grove && chance / 10000 % 100 >= 16) continue;
            if (at.x >= land_.kingdom.size() || at.y >= land_.kingdom.size()) continue;
            const SoilKind soil = soil_at(terrain, at);
            if (soil == SoilKind::grass || is_rough(at) || is_taken(at)) continue;

            const bool is_dry = soil == SoilKind::dry;
            const Vec2 place = at * land_.tile;
            if (is_grove) {
                const double height = (2.2 + chance / 7 % 10 * 0.12) * land_.tile;
                if (const Texture picture = map_picture(WOODS[chance / 1000000 % 3]))
                    to.push_back(
                        standing::around(picture, place, height, 0.28F,
                                         is_dry ? Colour{1, 0.86F, 0.6F} : Colour{0.8F, 0.72F, 0.56F}));
            } else {
                const Prop& prop = DRY_PROPS[chance / 1000 % std::size(DRY_PROPS)];
                const double height = prop.height * (0.85 + chance / 13 % 4 * 0.1) * land_.tile;
                add_upright(to, prop.picture, place + Vec2{0, 0.35 * height}, height, 0.22F,
                            is_dry ? Colour{1, 0.9F, 0.76F} : Colour{0.85F, 0.78F, 0.7F});
            }
        }
}

/// Both banks are looked at every few steps.
void MapProps::add_banks(const Rect& area, std::vector<Standing>& to) const {
    constexpr double STEP = 1.3, BEFORE_BRIDGE = 3, REACH = 2, BEACH = 2;
    const double size = land_.kingdom.size();
    const Rect green = Rect{0, 0, size, size}.grown(-BEACH);
    reaches_.visit(area.grown(REACH + longest_ / 2), [&](const Reach& reach) {
        const Vec2 along = (reach.b - reach.a).normalised();
        const double end = reach.start + reach.a.distance(reach.b);
        for (int step = static_cast<int>(std::ceil(reach.start / STEP)); step * STEP < end; ++step) {
            const Vec2 at = reach.a + along * (step * STEP - reach.start);
            if (!green.contains(at)) continue;
            const auto is_near = [at](const Bridge& bridge) { return bridge.p.distance(at) < BEFORE_BRIDGE; };
            if (std::ranges::any_of(reach.river->bridges, is_near)) continue;
            for (const int side : {-1, 1}) {
                const std::uint32_t chance = hash_of(reach.number + land_.kingdom.seed(), step, side);
                const Vec2 out = along.normal() * side;
                const Vec2 bank = at + out * (1.15 + chance / 1000 % 20 / 100.0);
                if (area.contains(bank)) add_bank(bank, along, out, chance, to);
            }
        }
    });
}

void MapProps::add_bank(Vec2 bank, Vec2 along, Vec2 out, std::uint32_t chance,
                        std::vector<Standing>& to) const {
    const Terrain& terrain = land_.kingdom.terrain();
    const double share = chance % 1000 / 1000.0;
    const auto stand = [&](std::string_view picture, Vec2 at, double height, float shadow,
                           const Colour& tint = WHITE) {
        add_upright(to, picture, (at + Vec2{0, 0.3 * height}) * land_.tile, height * land_.tile, shadow,
                    tint);
    };
    if (share < 0.05) {
        stand("wet_stones", bank - out * 0.3, 0.7 + chance / 7 % 4 * 0.08, 0);
    } else if (soil_at(terrain, bank + out * 0.8) == SoilKind::grass) {
        if (share >= 0.7 || soil_at(terrain, bank) != SoilKind::grass || is_taken(bank)) return;
        const int count = 2 + static_cast<int>(chance / 13 % 2);
        for (int i = 0; i < count; ++i) {
            const double aside = (i - (count - 1) / 2.0) * 0.5;
            const Vec2 at = bank + along * aside + out * (0.12 * (i % 2));
            const double height =
                1.75 + chance / static_cast<unsigned>(17 + i) % 4 * 0.12 - std::abs(aside) * 0.3;
            if (soil_at(terrain, at) == SoilKind::grass) stand("reeds", at, height, 0.2F);
        }
    } else if (share < 0.55) {
        const Vec2 at = bank + out * 0.7;
        if (is_taken(at)) return;
        stand("outcrop", at, 1.55 + chance / 11 % 3 * 0.2, 0.2F, {1, 0.93F, 0.82F});
        if (chance / 29 % 2 == 0) stand("dry_tuft", at + along * 0.75 + out * 0.15, 0.95, 0.2F);
    }
}
