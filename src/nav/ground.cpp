#include "nav/ground.h"

#include <algorithm>

#include "base/log.h"
#include "kingdom/obstacles.h"
#include "nav/cell_search.h"
#include "nav/city_edge.h"
#include "nav/open_cell.h"
#include "nav/steps.h"

namespace {

Id home_id() { return "_home"_id; }  // no object of the map has it

Rect area_around(Vec2 p, double reach) { return Rect::around(p, p).grown(reach); }

Rect to_rect(const CellBox& box) { return Rect::around(box.from.middle(), box.to.middle()); }

bool holds(std::span<const Id> ids, Id id) { return std::ranges::find(ids, id) != ids.end(); }

}  // namespace

Ground::Ground(const Kingdom& kingdom)
    : kingdom_(kingdom),
      terrain_(kingdom.size() + 1),
      decks_(kingdom.terrain(), terrain_),
      kept_free_(decks_.all().size()) {
    const FieldMask* const forest = kingdom.forest();
    has_forest_ = forest && forest->width == side();
    static_assert(FieldMask::FIELD == 0);
    if (has_forest_) terrain_.add(forest->decor);
    for (std::size_t kind = 0; kind < names_of<ObjectKind>.size(); ++kind)
        footprints_.push_back(footprint_of(static_cast<ObjectKind>(kind)));
    for (const Footprint& footprint : footprints_) widest_ = std::max(widest_, footprint.reach);
}

Ground::Footprint Ground::footprint_of(ObjectKind kind) {
    const double radius = obstacles::r_of(kind);
    const bool is_city = kind == ObjectKind::player;
    const Rect border = is_city ? city_edge::city_keep_out() : Rect{};
    Footprint footprint;
    footprint.reach = math::to_int(
        std::ceil(std::max({radius, -border.left, -border.top, border.right, border.bottom}) + 0.5));
    const auto covers = [&](int x, int y) {
        const Rect square = area_around({1.0 * x, 1.0 * y}, 0.5);
        const Vec2 nearest{math::clamp(0.0, square.left, square.right),
                           math::clamp(0.0, square.top, square.bottom)};
        return nearest.length() < radius || square.overlaps(border);
    };
    // Circle and border both lie around the middle, so a row has no gaps.
    for (int y = -footprint.reach; y <= footprint.reach; ++y) {
        int from = -footprint.reach, to = footprint.reach;
        while (from <= to && !covers(from, y)) ++from;
        while (to >= from && !covers(to, y)) --to;
        if (from <= to) footprint.rows.push_back({y, from, to});
    }
    return footprint;
}

const Obstacle* Ground::find(Id id) const {
    const auto found = obstacles_.find(id);
    return found == obstacles_.end() ? nullptr : &found->second;
}

CellBox Ground::area_of(const Obstacle& obstacle) const {
    return CellBox{obstacle.cell, obstacle.cell}.grown(footprint(obstacle.kind).reach);
}

void Ground::hear(std::int64_t now) {
    const MapObjects::Changes changes = kingdom_.objects.changes_since(change_);
    if (changes.all) {
        news_.clear();
        for (const MapObject& object : kingdom_.objects) news_.push_back(object.id);
        for (const auto& [id, obstacle] : obstacles_)
            if (!kingdom_.objects.find(id)) news_.push_back(id);
    } else {
        news_.insert(news_.end(), changes.ids.begin(), changes.ids.end());
    }
    if (now > now_ && now_ != NEVER)
        for (const Id id : kingdom_.objects.due(now_, now)) news_.push_back(id);
    now_ = now;
}

std::optional<Obstacle> Ground::obstacle_now(Id id, std::optional<Vec2> home) const {
    if (id == home_id()) {
        const auto is_city = [](const MapObject& object) { return object.kind == ObjectKind::player; };
        if (!home || kingdom_.objects.visit(area_around(*home, 0.6), is_city)) return {};
        return Obstacle{id, ObjectKind::player, Cell::at(*home)};
    }
    const MapObject* const object = kingdom_.objects.find(id);
    if (!object || !object->is_obstacle(now_)) return {};
    return Obstacle{id, object->kind, Cell::at(object->at())};
}

Ground::News Ground::follow(std::int64_t now, std::optional<Vec2> home, std::size_t most) {
    hear(now);
    std::vector<Id> ids = std::exchange(news_, {});
    if (ids.size() > most) {
        news_.assign(ids.begin() + static_cast<std::ptrdiff_t>(most), ids.end());
        ids.resize(most);
    }
    ids.push_back(home_id());
    News news;
    for (const Id id : ids) {
        const std::optional<Obstacle> obstacle = obstacle_now(id, home);
        const auto known = obstacles_.find(id);
        if (known == obstacles_.end() ? !obstacle : obstacle == known->second) continue;
        if (known != obstacles_.end()) {
            news.changed.push_back(area_of(known->second));
            places_.remove(known->second.cell.middle(), known->second);
            obstacles_.erase(known);
        }
        if (obstacle) {
            news.changed.push_back(area_of(*obstacle));
            news.obstacles.push_back(*obstacle);
            places_.add(obstacle->cell.middle(), *obstacle);
            obstacles_.emplace(id, *obstacle);
        }
    }
    if (!news_.empty()) return news;
    if (!std::exchange(is_complete_, true)) news.changed = {terrain_.map()};
    clear_approaches(news);
    return news;
}

bool Ground::forest_between(Vec2 a, Vec2 b) const {
    const int pieces = std::max(2, math::to_int(std::ceil(a.distance(b) * 4)));
    for (int i = 1; has_forest_ && i < pieces; ++i)
        if (in_forest(a.lerp(b, 1.0 * i / pieces))) return true;
    return false;
}

void Ground::mark(Cells& cells, const Cells& terrain, const CellBox& area,
                  std::span<const Id> without) const {
    const CellBox box = area.within(cells.map());
    cells.copy(terrain, box);
    add_objects(cells, box, without);
    for (std::size_t i = 0; i < kept_free_.size(); ++i)
        if (kept_free_[i])
            for (const Cell cell : decks_.all()[i].keep)
                if (box.holds(cell)) cells.set(cell, terrain.has(cell));
}

void Ground::add_objects(Cells& cells, const CellBox& area, std::span<const Id> without) const {
    places_.visit(to_rect(area).grown(widest_), [&](const Obstacle& obstacle) {
        if (holds(without, obstacle.id)) return;
        for (const Footprint::Row& row : footprint(obstacle.kind).rows)
            if (const int y = obstacle.cell.y + row.y; y >= area.from.y && y <= area.to.y)
                cells.add_row(y, std::max(obstacle.cell.x + row.from, area.from.x),
                              std::min(obstacle.cell.x + row.to, area.to.x));
    });
}

std::vector<Id> Ground::ids_at(Vec2 p) const {
    std::vector<Id> ids;
    places_.visit(area_around(p, widest_ + 1), [&](const Obstacle& obstacle) {
        const Vec2 at = obstacle.cell.middle();
        if (obstacle.kind == ObjectKind::player ? city_edge::in_city_edge(p, at, -0.25)
                                                : p.distance(at) < obstacles::r_of(obstacle.kind) + 0.75)
            ids.push_back(obstacle.id);
    });
    return ids;
}

std::vector<Id> Ground::ids_over(Vec2 p) const {
    std::vector<Id> ids = ids_at(p);
    std::erase_if(ids, [&](Id id) { return !closes(*find(id), Cell::at(p)); });
    return ids;
}

bool Ground::closes(const Obstacle& obstacle, Cell cell) const {
    const Cell by = cell - obstacle.cell;
    return std::ranges::any_of(footprint(obstacle.kind).rows, [by](const Footprint::Row& row) {
        return row.y == by.y && row.from <= by.x && by.x <= row.to;
    });
}

std::vector<Id> Ground::ids_near(Vec2 p, double gap) const {
    std::vector<Id> ids;
    places_.visit(area_around(p, widest_ + gap), [&](const Obstacle& obstacle) {
        if (p.distance(obstacle.cell.middle()) < obstacles::r_of(obstacle.kind) + gap)
            ids.push_back(obstacle.id);
    });
    return ids;
}

void Ground::clear_approaches(News& news) {
    constexpr int WINDOW = 20;  // what lies farther away has no part in the decision
    std::vector<CellBox> cleared;
    for (std::size_t i = 0; i < kept_free_.size(); ++i) {
        const Deck& deck = decks_.all()[i];
        const CellBox window = CellBox::around(deck.cell(0), deck.cell(1)).grown(WINDOW);
        if (std::ranges::none_of(news.changed, [&](const CellBox& area) { return area.touches(window); }))
            continue;
        const bool was_kept = kept_free_[i];
        kept_free_[i] = is_cut_off(deck, window);
        if (kept_free_[i] != was_kept) cleared.push_back(window);
        if (!kept_free_[i] || was_kept) continue;
        ++news.cut_off;
        tell_who_is_on(deck);
    }
    news.changed.insert(news.changed.end(), cleared.begin(), cleared.end());
}

void Ground::tell_who_is_on(const Deck& deck) const {
    constexpr double APPROACH = 9;
    places_.visit(Rect::around(deck.ends[0], deck.ends[1]).grown(APPROACH + widest_),
                  [&](const Obstacle& it) {
                      if (std::ranges::any_of(deck.keep, [&](Cell cell) { return closes(it, cell); }))
                          logs::info("NavGrid: объект на мосту {} {} ({}, {}) — клетки моста свободны",
                                     it.id.text(), name_of(it.kind), it.cell.x, it.cell.y);
                  });
}

bool Ground::is_cut_off(const Deck& deck, const CellBox& window) const {
    Cells closed = terrain_;
    add_objects(closed, window.within(closed.map()), {});
    if (std::ranges::none_of(deck.keep, [&](Cell cell) { return closed.has(cell) && !terrain_.has(cell); }))
        return false;

    constexpr double AWAY = 5.7, DETOUR = 1.5, MORE = 6;
    constexpr int RINGS = 4;
    const Vec2 along = (deck.ends[1] - deck.ends[0]).normalised();
    const std::array places{Cell::at(deck.ends[0] - along * AWAY), Cell::at(deck.ends[1] + along * AWAY)};
    double length = deck.length();
    CellSearch search;
    for (const int end : {0, 1}) {
        std::optional<Cell> place = places[static_cast<std::size_t>(end)];
        if (closed.has(*place))
            place = open_cell_near(closed, &kingdom_.terrain().water(), *place, RINGS, {},
                                   [](Cell) { return true; });
        if (!place) return false;
        if (search.way(closed, window.within(closed.map()), *place, deck.cell(end)).empty()) return true;
        length += 1.0 * search.cost() / steps::STRAIGHT;
    }
    return length > DETOUR * places[0].middle().distance(places[1].middle()) + MORE;
}
