#include "kingdom/area_filler.h"

#include <fmt/core.h>

#include <algorithm>

#include "base/clock.h"
#include "base/log.h"
#include "content/game.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "kingdom/city_zone.h"
#include "kingdom/new_object.h"
#include "kingdom/placement.h"

namespace {

const SpawnRules& rules() { return data().world.rings.spawn; }

ObjectKind kind_of(SpawnKey key) {
    return key == SpawnKey::rally ? ObjectKind::camp : *kind_named<ObjectKind>(name_of(key));
}

/// The highest level that camps and nodes have in a world of that age.
int age_cap(double days) {
    int cap = 1;
    for (const AgeCap& row : rules().age_cap)
        if (row.days <= days) cap = row.level;
    return cap;
}

}  // namespace

/// One run over the areas.
class AreaFiller::Pass {
  public:
    Pass(AreaFiller& filler, std::int64_t now, bool first)
        : filler_(filler),
          kingdom_(filler.kingdom_),
          record_(filler.record_),
          areas_(*filler.areas_),
          now_(now),
          first_(first),
          random_(kingdom_.seed() * 7919 + record_.spawn_n * 104729 + 17),
          cap_(age_cap(static_cast<double>(now - record_.created) / 86400)),
          placement_(kingdom_.terrain(), kingdom_.objects, kingdom_.forest()),
          counts_(filler.counts_),
          due_(counts_.size()) {
        std::erase_if(record_.spawn_trail, [now](const SpawnTrail& trail) { return trail.until <= now; });
        for (const SpawnTrail& trail : record_.spawn_trail) avoid(trail.k, {1.0 * trail.x, 1.0 * trail.y});
        for (std::size_t i = 0; i < record_.spawn_q.size(); ++i) sort_in(i);
    }

    Filled run(std::optional<double> budget) {
        const double start = clocks::steady();
        const auto is_spent = [&] {
            return !first_ && tried_ > 0 && budget && (clocks::steady() - start) * 1000 > *budget;
        };
        std::size_t area = first_ ? 0 : filler_.next_area_;
        ByKind<SpawnKey, int> made = first_ ? ByKind<SpawnKey, int>{} : filler_.next_made_;
        filler_.next_area_ = 0, filler_.next_made_ = {};
        for (; area < areas_.all().size(); ++area, made = {})
            for (const SpawnKey key : SPAWN_KEYS)
                if (!fill_up(area, key, made[key], is_spent)) {
                    filler_.next_area_ = area, filler_.next_made_ = made;
                    filled_.more = true;
                    return finish();
                }
        return finish();
    }

  private:
    /// Where something of that kind stood until lately.
    struct Old {
        ObjectKind kind;
        Vec2 at;
    };
    void avoid(ObjectKind kind, Vec2 cell) { old_.add(cell, {kind, cell}); }

    /// Something in the queue either counts as if it stood there still, or its place is free for another.
    void sort_in(std::size_t place) {
        const SpawnDue& entry = record_.spawn_q[place];
        const Vec2 cell{1.0 * entry.x, 1.0 * entry.y};
        const auto area = areas_.find(entry.area);
        if (entry.due <= now_) avoid(kind_of(entry.k), cell);
        if (!area) return;
        if (entry.due <= now_)
            due_[*area][entry.k].push_back(place);
        else
            add(counts_, {*area, entry.k, areas_.square_of(*area, cell)}, 1);
    }

    /// False when the budget was spent before all was placed.
    template <class IsSpent>
    bool fill_up(std::size_t area, SpawnKey key, int& made, IsSpent is_spent) {
        const auto& squares = areas_.all()[area].squares;
        const int quota = areas_.all()[area].quota(key);
        Count& count = counts_[area][key];
        int wanted = quota - count.all;
        if (!first_)
            wanted = std::min(wanted, std::max(1, math::to_int(std::ceil(quota * rules().limit))) - made);
        std::vector<bool> is_full(squares.size());
        for (; wanted > 0 && !squares.empty(); --wanted) {
            if (is_spent()) return false;
            ++tried_, ++made;
            auto object = make(rules().zones.at(areas_.all()[area].zone), key);
            if (!object) {
                made = std::numeric_limits<int>::max() / 2;
                return true;
            }
            const auto cell = find_cell(area, object->kind, quota, count, is_full);
            if (cell)
                put(std::move(*object), area, key, *cell);
            else
                ++filled_.fail[fmt::format("{} {}", areas_.all()[area].id.text(), name_of(key))];
        }
        return true;
    }

    /// Nothing when the world is too young for it.
    std::optional<MapObject> make(const SpawnZone& zone, SpawnKey key) {
        const auto draw_level = [this](Range<int> levels) {
            const int highest = std::min(levels.to, cap_);
            return random_.whole(std::min(levels.from, highest), highest);
        };
        switch (key) {
            case SpawnKey::camp:
                return make_camp(draw_level(zone.camp_lv), rules().life_h.camp);
            case SpawnKey::rally: {
                if (zone.rally_lv > cap_) return {};
                auto camp = make_camp(zone.rally_lv, rules().life_h.rally);
                if (camp) camp->rally = true;
                return camp;
            }
            case SpawnKey::node: {
                const int level = draw_level(zone.node_lv);
                const auto& kinds = data().game.resource_node.kinds;
                return new_object::node(kinds[random_.bits() % kinds.size()], level);
            }
            case SpawnKey::mana:
                return new_object::mana(zone.mana_lv);
            case SpawnKey::ruins:
                return new_object::ruins(zone.ruins_lv);
        }
        return {};
    }

    std::optional<MapObject> make_camp(int level, double life_h) {
        std::vector<CampId> camps;
        for (const Camp& camp : data().world.camps)
            if (camp.level == level && camp.id != "goblin_0"_id) camps.push_back(camp.id);
        if (camps.empty()) return {};
        MapObject camp = new_object::camp(camps[random_.bits() % camps.size()], level);
        camp.expire_at = math::to_int<std::int64_t>(life_h * 3600);  // a span until it is placed
        return camp;
    }

    /// Looks in the square that lacks most, then in the next. Those without room are left out from then on.
    std::optional<Vec2> find_cell(std::size_t area, ObjectKind kind, int quota, const Count& count,
                                  std::vector<bool>& is_full) {
        const auto& squares = areas_.all()[area].squares;
        const double share = 1.0 * quota / areas_.all()[area].points;
        while (true) {
            std::optional<std::size_t> best;
            double most = 0;
            for (std::size_t i = 0; i < squares.size(); ++i) {
                const double lack = share * static_cast<double>(squares[i].points.size()) - count.squares[i];
                if (!is_full[i] && (!best || lack > most)) best = i, most = lack;
            }
            if (!best) return {};
            if (const auto cell = find_near(area, squares[*best].place, kind)) return cell;
            is_full[*best] = true;
        }
    }

    /// Tries the square and those around it.
    std::optional<Vec2> find_near(std::size_t area, Vec2 place, ObjectKind kind) {
        if (const auto cell = find_in(area, place, kind)) return cell;
        for (int y = -1; y <= 1; ++y)
            for (int x = -1; x <= 1; ++x)
                if (x || y)
                    if (const auto cell = find_in(area, place + Vec2{1.0 * x, 1.0 * y}, kind)) return cell;
        return {};
    }

    std::optional<Vec2> find_in(std::size_t area, Vec2 place, ObjectKind kind) {
        const auto square = areas_.find_square(area, place);
        if (!square) return {};
        const auto& points = areas_.all()[area].squares[*square].points;
        for (int i = 0; i < rules().tries; ++i) {
            const Vec2 point = points[random_.bits() % points.size()];
            const double x = std::floor((random_.real() - 0.5) * rules().sample);
            const double y = std::floor((random_.real() - 0.5) * rules().sample);
            if (const Vec2 cell = point + Vec2{x, y}; suits(area, cell, kind)) return cell;
        }
        return {};
    }

    bool suits(std::size_t area, Vec2 cell, ObjectKind kind) const {
        const bool is_avoided = old_.visit(cell, cell, rules().old_gap, [&](const Old& old) {
            return old.kind == kind && old.at.distance(cell) < rules().old_gap;
        });
        if (is_avoided || areas_.area_of(cell) != area || !placement_.spot_ok(kind, cell)) return false;
        constexpr double FAR = 12;  // no city's free zone reaches so far
        return !kingdom_.objects.visit(cell, cell, FAR, [&](const MapObject& other) {
            if (!city_zone::is_players_place(other.kind) && !traits_of(other.kind).is_city) return false;
            return other.at().distance(cell) < spawn::foreign_gap() ||
                   !city_zone::zone_ok(kind, cell, std::array{other.at()});
        });
    }

    void put(MapObject object, std::size_t area, SpawnKey key, Vec2 cell) {
        object.id = record_.new_id();
        object.put_at(cell);
        object.area = areas_.all()[area].id;
        object.born = now_;
        if (const std::int64_t life = object.expire_at; life > 0) {
            object.expire_at = now_ + life;
            // The first camps don't all go at once.
            if (first_)
                object.expire_at = now_ + life / 4 + hash_of(object.id.text()) % (life - life / 4 + 1);
        }
        filled_.added.push_back(object.id);
        add(counts_, {area, key, areas_.square_of(area, cell)}, 1);
        auto& due = due_[area][key];
        if (!due.empty()) {
            SpawnDue& old = record_.spawn_q[due.back()];
            record_.spawn_trail.push_back(
                {object.kind, old.x, old.y, now_ + math::to_int<std::int64_t>(rules().old_hold_s)});
            old.area = {};
            due.pop_back();
        }
        kingdom_.objects.put(std::move(object));
    }

    Filled finish() {
        std::erase_if(record_.spawn_q, [](const SpawnDue& entry) { return entry.area.empty(); });
        ++record_.spawn_n;
        return std::move(filled_);
    }

    AreaFiller& filler_;
    Kingdom& kingdom_;
    SpawnRecord& record_;
    const Areas& areas_;
    const std::int64_t now_;
    const bool first_;
    Random random_;
    const int cap_;
    const Placement placement_;
    Counts counts_;                                                ///< with what will come back later
    std::vector<ByKind<SpawnKey, std::vector<std::size_t>>> due_;  ///< by area: places in the queue
    PointGrid<Old> old_;
    int tried_ = 0;
    Filled filled_;
};

AreaFiller::Filled AreaFiller::fill(std::int64_t now, bool first, std::optional<double> budget) {
    follow();
    return Pass(*this, now, first).run(budget);
}

/// Brings the counts up to date with the map.
void AreaFiller::follow() {
    const FieldMask* const forest = kingdom_.forest();
    const std::string key =
        fmt::format("{}|{}|{}", kingdom_.seed(), kingdom_.size(), forest ? forest->digest : "");
    if (key != areas_key_) {
        const double start = clocks::steady();
        areas_.emplace(kingdom_.terrain(), forest);
        change_ = 0;
        logs::info("Spawn: поле участков по ячейкам — ключ {} (был {}), {:.0f} мс", key, areas_key_,
                   (clocks::steady() - start) * 1000);
        areas_key_ = key;
    }
    const auto changes = kingdom_.objects.changes_since(change_);
    if (!changes.all) {
        for (const Id id : changes.ids) count(id);
        return;
    }
    stands_.clear();
    counts_.assign(areas_->all().size(), {});
    for (std::size_t area = 0; area < counts_.size(); ++area)
        for (const SpawnKey key : SPAWN_KEYS)
            counts_[area][key].squares.resize(areas_->all()[area].squares.size());
    for (const MapObject& object : kingdom_.objects) count(object.id);
}

void AreaFiller::count(Id id) {
    if (const auto known = stands_.find(id); known != stands_.end()) {
        add(counts_, known->second, -1);
        stands_.erase(known);
    }
    const MapObject* const object = kingdom_.objects.find(id);
    const auto area = object && spawn::is_live(object->kind) ? areas_->find(object->area) : std::nullopt;
    if (!area) return;
    const Stand stand{*area, spawn::key_of(*object), areas_->square_of(*area, object->at())};
    add(counts_, stand, 1);
    stands_.emplace(id, stand);
}

void AreaFiller::add(Counts& counts, const Stand& stand, int by) {
    Count& count = counts[stand.area][stand.key];
    count.all += by;
    if (stand.square) count.squares[*stand.square] += by;
}
