#include "nav/fight_spot.h"

#include <algorithm>

#include "base/format.h"
#include "base/text.h"
#include "content/data.h"
#include "content/game.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "nav/cut.h"

namespace fight_spot {

namespace {

constexpr double CELL = 48;  ///< pixels

const CityEdge& edge() { return data().game.kingdom.city_edge; }

double above(Vec2 way) { return std::max(0.0, -way.y); }

/// Places for the soldiers of one squad.
std::vector<Rect> figures(Vec2 object, Vec2 way, ObjectKind kind, bool compact) {
    constexpr double FIGURE = 65, STEP = 30, FRONT = 18, FEET = 0.72, MARGIN = 4;
    const FightLayout& layout = compact ? COMPACT : FULL;
    const Vec2 forward = -way, aside{-forward.y, forward.x};
    const Vec2 middle = on_ring(object, kind, way) * CELL + way * layout.off;
    const int count = layout.per_row * layout.rows;
    const int per_row = fight_per_row(count, forward, layout.per_row);
    std::vector<Rect> boxes;
    for (int i = 0; i < count; ++i) {
        const int row = i / per_row, in_row = std::min(per_row, count - row * per_row);
        const Vec2 p = middle + forward * ((FRONT - row * STEP) * layout.spread) +
                       aside * ((i % per_row - (in_row - 1) / 2.0) * STEP * layout.spread);
        const Rect box = Rect::sized(p.x - FIGURE / 2, p.y - FIGURE * FEET, FIGURE, FIGURE).grown(MARGIN);
        boxes.push_back({box.left / CELL, box.top / CELL, box.right / CELL, box.bottom / CELL});
    }
    return boxes;
}

bool is_first_enemy(const MapObject& object) {
    return object.kind == ObjectKind::camp && object.sub == "goblin_0"_id;
}

}  // namespace

double fight_ring(ObjectKind kind) { return traits_of(kind).fight_ring; }

Vec2 on_ring(Vec2 object, ObjectKind kind, Vec2 way) {
    return object + way * (fight_ring(kind) + above(way));
}

std::vector<Vec2> edge_path(std::vector<Vec2> path, ObjectKind kind, std::span<const Vec2> taken) {
    if (path.size() < 2) return path;
    const Vec2 object = path.back();
    // The ring is wider above the object, so where the way meets it follows from where it meets it.
    double ring = fight_ring(kind);
    Vec2 entry = path.front();
    std::size_t outside = 1;
    for (int i = 0; i < 3 && outside > 0; ++i) {
        const Cut found = cut(path, [=](Vec2 p) { return p.distance(object) >= ring; });
        outside = found.outside;
        if (outside > 0) entry = found.entry;
        ring = fight_ring(kind) + above(direction(object, entry));
    }
    path.resize(std::max<std::size_t>(outside, 1));
    path.push_back(on_ring(object, kind, free_dir(direction(object, entry), taken)));
    return path;
}

std::vector<Vec2> fan_dirs(Vec2 middle, int count) {
    constexpr double STEP = 0.75;
    std::vector<Vec2> directions;
    for (int i = 0; i < count; ++i)
        directions.push_back(middle.rotated((i + 1) / 2 * (i % 2 == 1 ? STEP : -STEP)));
    return directions;
}

Vec2 free_dir(Vec2 way, std::span<const Vec2> taken) {
    constexpr double STEP = 0.96, ROOM = 0.8;
    for (const int step : {0, 1, -1, 2, -2, 3, -3, 4}) {
        const Vec2 turned = way.rotated(step * STEP);
        const auto is_taken = [=](Vec2 other) {
            return std::abs(math::atan2(turned.cross(other), turned.dot(other))) < ROOM;
        };
        if (std::ranges::none_of(taken, is_taken)) return turned;
    }
    return way;
}

int fight_per_row(int count, Vec2 forward, int most) {
    const double wider = std::abs(forward.x) > 0.7 ? 1 : 1.3;
    const int wanted = math::to_int(std::ceil(std::sqrt(std::max(1, count)) * wider));
    return math::clamp(wanted, std::min(2, most), most);
}

bool fight_compact(Vec2 object, ObjectKind kind, std::span<const Vec2> cities) {
    return traits_of(kind).fights_close &&
           std::ranges::any_of(cities, [=](Vec2 city) { return city.distance(object) <= edge().compact_r; });
}

bool fight_spot_free(Vec2 object, Vec2 way, ObjectKind kind, std::span<const Vec2> cities) {
    const Rect fight = edge().fight.moved(on_ring(object, kind, way) + way * edge().fight_off);
    return std::ranges::none_of(cities, [&](Vec2 city) { return fight.overlaps(edge().city.moved(city)); });
}

std::string dozor_label() {
    const Camp* const camp = data().camp("goblin_0");
    return text::filled("Дозор · %d", camp ? math::to_int(army_size(camp->army)) : 0);
}

Rect obj_pic_box(const MapObject& object) {
    const auto side = edge().obj[object.kind];
    if (!side) return {};
    const Rect square = Rect::around(object.at(), object.at());
    if (!is_first_enemy(object)) return square.grown(*side / 2);
    constexpr double SMALLER = 0.68, LABEL = 2.6, HEIGHT = 0.65, LETTER = 0.4, LETTERS = 11;
    const Rect picture = square.grown(*side * SMALLER / 2);
    const double letters = static_cast<double>(text::length(dozor_label()));
    const double half = (LABEL + LETTER * std::max(0.0, letters - LETTERS)) / 2;
    return {std::min(picture.left, object.x - half), picture.top, std::max(picture.right, object.x + half),
            picture.bottom + HEIGHT};
}

std::vector<Rect> pictures_near(const MapObjects& objects, Vec2 object, Id id) {
    constexpr double FAR = 10, BADGE = 0.8, BADGE_AT = 0.3;
    std::vector<Rect> pictures;
    objects.visit(Rect::around(object, object).grown(FAR), [&](const MapObject& other) {
        const Rect picture = obj_pic_box(other);
        if (other.id == id || other.kind == ObjectKind::player || picture.empty()) return;
        pictures.push_back(picture);
        if (!traits_of(other.kind).has_badge) return;
        const double side = edge().obj[other.kind].value_or(2.5) * (is_first_enemy(other) ? 0.68 : 1);
        const Vec2 badge = other.at() + Vec2{BADGE_AT, BADGE_AT} * side;
        pictures.push_back(Rect::around(badge, badge).grown(BADGE / 2));
    });
    return pictures;
}

double fight_obj_cover(Vec2 object, Vec2 way, ObjectKind kind, bool compact, std::span<const Rect> pictures) {
    const std::vector<Rect> boxes = figures(object, way, kind, compact);
    Rect all = boxes.front();
    for (const Rect& box : boxes)
        all = {std::min(all.left, box.left), std::min(all.top, box.top), std::max(all.right, box.right),
               std::max(all.bottom, box.bottom)};
    double worst = 0;
    for (const Rect& picture : pictures)
        if (picture.overlaps(all)) worst = std::max(worst, rect_cover(picture, boxes));
    return worst;
}

double rect_cover(const Rect& rect, std::span<const Rect> others, int n) {
    int covered = 0;
    for (int i = 0; i < n; ++i)
        for (int j = 0; j < n; ++j) {
            const Vec2 p{rect.left + rect.width() * (i + 0.5) / n, rect.top + rect.height() * (j + 0.5) / n};
            covered += std::ranges::any_of(others, [p](const Rect& other) { return other.contains(p); });
        }
    return 1.0 * covered / (n * n);
}

}  // namespace fight_spot
