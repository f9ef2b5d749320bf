/*
 * Brings objects back into the provinces of cities once their waiting time is over.
 * spawn::fill_home takes the due entries out of the queue, sorts them city by city and has a
 * HomeSpot search the province for each. An entry that finds a cell becomes an object in the
 * kingdom; one that finds none, or for which no time is left, goes back into the queue. Whatever
 * else the same city waits for is held or reserved in the HomeSpot before the search, so that one
 * object does not use up the room of the next. spawn::home_faults runs the same checks only to
 * count why cells are refused.
 */
#include <algorithm>
#include <unordered_map>

#include "base/clock.h"
#include "base/random.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "kingdom/city_zone.h"
#include "kingdom/new_object.h"
#include "kingdom/placement.h"
#include "kingdom/spawn.h"

namespace {

// A ring around a city; both edges belong to it.
struct Belt {
    double from, to;  ///< distance from the city

    double width() const { return to - from; }
    bool holds(double distance) const { return distance >= from && distance <= to; }
};

constexpr double INNER = 6;  ///< nothing comes nearer to its city
// Added to now when an entry found no place, so it is in the same unit as due.
constexpr std::int64_t HOME_RETRY = 60;

// The sub is looked at before the kind. The width of the belt also tells how much choice an entry
// has, which reserve compares, and its edges set the order in put_in_order.
Belt band_of(const HomeDue& entry) {
    if (entry.sub == "goblin_0"_id) return {6, 9};
    if (entry.sub == "goblin_1"_id) return {7, 11};
    if (entry.sub == "goblin_2"_id) return {8.5, 11.5};
    switch (entry.k) {
        case ObjectKind::node:
        case ObjectKind::ruins:
            return {INNER, 11.5};
        case ObjectKind::mana:
            return {INNER, 10};
        default:
            return {INNER, data().world.rings.fill.province_r};
    }
}

Vec2 place_of(const HomeDue& entry) { return {1.0 * entry.x, 1.0 * entry.y}; }

// Kinds without a case of their own come back as a camp with the entry's sub. They are listed
// instead of covered by a default, so that a compiler can point out a new kind here. A node with
// an unknown resource becomes food.
MapObject object_of(const HomeDue& entry) {
    switch (entry.k) {
        case ObjectKind::node:
            return new_object::node(kind_named<Resource>(entry.sub.text()).value_or(Resource::food),
                                    entry.level);
        case ObjectKind::mana:
            return new_object::mana(entry.level);
        case ObjectKind::ruins:
            return new_object::ruins(entry.level);
        case ObjectKind::camp:
        case ObjectKind::roam:
        case ObjectKind::ai:
        case ObjectKind::boss:
        case ObjectKind::player:
        case ObjectKind::flag:
        case ObjectKind::afort:
        case ObjectKind::gate:
        case ObjectKind::holy:
        case ObjectKind::shrine:
        case ObjectKind::fort:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return new_object::camp(entry.sub, entry.level);
}

/// Finds a place in a province for what comes back, so that what is still to come fits in, too.
class HomeSpot {
  public:
    HomeSpot(const Kingdom& kingdom, const MapObject& city, const HomeDue& entry)
        : kingdom_(kingdom),
          city_(city),
          kind_(entry.k),
          old_(place_of(entry)),
          band_(band_of(entry)),
          placement_(kingdom.terrain(), kingdom.objects, kingdom.forest()) {
        placement_.leave_out(ObjectKind::roam);
        // A foreign city can matter to a cell at the province's rim, hence the 8 cells beyond the
        // radius. If spawn::foreign_gap grew past that, this reach would have to grow with it. The
        // entry's own city is in the list, too.
        kingdom.objects.visit(
            Rect::around(city.at(), city.at()).grown(radius() + 8), [this](const MapObject& object) {
                if (city_zone::is_players_place(object.kind) || traits_of(object.kind).is_city)
                    cities_.push_back(object.at());
            });
    }

    /// The place of something else that waits: it stays free, as long as there are others.
    void hold(const HomeDue& entry) { held_.push_back(room_of(entry.k, place_of(entry))); }
    /// Something else that comes next: if it has less choice, the places that it can have are spared.
    void reserve(const HomeDue& entry) {
        // Strictly narrower: goblin_1 with a width of 4 spares the belt of goblin_0 with 3, but
        // goblin_0 and goblin_2, both 3 wide, do not spare each other's.
        if (const Belt band = band_of(entry); band.width() < band_.width()) reserved_.push_back(band);
    }

    // Tries the entry's own belt away from the old place, then the belt with the old place
    // allowed, then the whole province. A later step is reached only if the one before had no free
    // spot at all, so a harmful spot in an early step still beats a harmless one in a later step.
    std::optional<Vec2> find(Random& random) const {
        const std::vector<Spot> spots = free_spots(random);
        const double old_gap = data().world.rings.spawn.old_gap;
        struct Step {
            Belt band;
            double gap;  ///< to the old place
        };
        for (const Step& step : {Step{band_, old_gap}, Step{band_, 0}, Step{{INNER, radius()}, 0}}) {
            std::vector<const Spot*> best;
            for (const Spot& spot : spots) {
                if (!step.band.holds(spot.distance) || spot.cell.distance(old_) < step.gap) continue;
                // best holds only spots of equal damage: a worse one is passed over, a better one
                // empties the list first. The random draw is then among equals.
                if (!best.empty() && spot.damage > best.front()->damage) continue;
                if (!best.empty() && spot.damage < best.front()->damage) best.clear();
                best.push_back(&spot);
            }
            if (!best.empty())
                return best[static_cast<std::size_t>(random.whole(0, static_cast<int>(best.size()) - 1))]
                    ->cell;
        }
        return {};
    }

    /// How many cells each fault rules out.
    OrderedMap<std::string, int> faults() const {
        // fault_of stops at the first fault, so a cell counts once, under the earliest check that
        // it fails. Cells that suit are not counted.
        OrderedMap<std::string, int> counts;
        for (const Vec2 cell : cells())
            if (const std::string_view fault = fault_of(cell); !fault.empty()) ++counts[std::string(fault)];
        return counts;
    }

  private:
    struct Spot {
        Vec2 cell;
        double distance;  ///< from the city
        Rect room;
        bool is_reserved;
        int damage = 0;  ///< how many others it would spoil, the reserved ones first
    };
    static double radius() { return data().world.rings.fill.province_r; }
    static Rect room_of(ObjectKind kind, Vec2 p) { return Placement::room_of(kind, p); }

    /// All cells of the province.
    std::vector<Vec2> cells() const {
        // Whole cells around the rounded city; those nearer than INNER are left out.
        const Vec2 home = city_.at().rounded();
        std::vector<Vec2> cells;
        const int reach = math::to_int(radius());
        for (int y = -reach; y <= reach; ++y)
            for (int x = -reach; x <= reach; ++x)
                if (const Vec2 way{1.0 * x, 1.0 * y}; Belt{INNER, radius()}.holds(way.length()))
                    cells.push_back(home + way);
        return cells;
    }

    std::vector<Spot> free_spots(Random& random) const {
        std::vector<Vec2> all = cells();
        random.shuffle(all);
        std::vector<Spot> spots;
        for (const Vec2 cell : all) {
            if (!fault_of(cell).empty()) continue;
            const double distance = cell.distance(city_.at());
            // Marked when the cell's distance lies in the belt of some later entry with less
            // choice.
            const bool is_reserved = std::any_of(reserved_.begin(), reserved_.end(),
                                                 [=](Belt band) { return band.holds(distance); });
            spots.push_back({cell, distance, room_of(kind_, cell), is_reserved});
        }
        // Large enough that one reserved neighbour outweighs the plain ones: overlapping 2
        // reserved and 5 plain spots costs 200007, overlapping 300 plain ones just 300. Each spot
        // also meets itself here, so standing in a reserved belt costs as well.
        constexpr int RESERVED = 100000;
        for (Spot& spot : spots)
            for (const Spot& other : spots)
                if (spot.room.overlaps(other.room)) spot.damage += other.is_reserved ? RESERVED + 1 : 1;
        return spots;
    }

    /// What speaks against a cell; "" when it suits.
    std::string_view fault_of(Vec2 cell) const {
        const Rect room = room_of(kind_, cell);
        // The order of the checks decides which word home_faults reports for a cell with several
        // faults.
        if (std::any_of(held_.begin(), held_.end(), [&](const Rect& held) { return held.overlaps(room); }))
            return "hold";
        const auto is_foreign_near = [&](Vec2 city) {
            // The own city is told apart by its exact position and does not count as foreign.
            return city != city_.at() && city.distance(cell) < spawn::foreign_gap();
        };
        if (std::any_of(cities_.begin(), cities_.end(), is_foreign_near)) return "city";
        const Zones& zones = kingdom_.terrain().zones;
        if (!placement_.spot_ok(kind_, cell)) return "spot";
        if (!city_zone::zone_ok(kind_, cell, cities_)) return "zone";
        if (kingdom_.terrain().water().crosses(city_.at(), cell)) return "river";
        return zones.zone_of(cell) == zones.zone_of(city_.at()) ? "" : "area";
    }

    const Kingdom& kingdom_;
    // Refers into the kingdom's objects, so a HomeSpot must be gone before the kingdom changes;
    // fill_home puts the new object after find_spot has returned.
    const MapObject& city_;
    const ObjectKind kind_;
    const Vec2 old_;
    const Belt band_;
    Placement placement_;
    std::vector<Vec2> cities_;
    std::vector<Rect> held_;
    std::vector<Belt> reserved_;
};

/// City by city, the one that has waited longest first. In a city the objects with the least choice come
/// last, so that the others can spare their places.
void put_in_order(std::vector<HomeDue>& ready) {
    std::unordered_map<Id, std::int64_t> first;
    // try_emplace keeps the first value, which is the earliest due because the entries arrive in
    // the order of the queue.
    for (const HomeDue& entry : ready) first.try_emplace(entry.home, entry.due);
    const auto key = [&first](const HomeDue& entry) {
        const Belt band = band_of(entry);
        // The id keeps cities with equal waiting times apart. The minus signs put belts that reach
        // further first: mana up to 10 comes before goblin_0 up to 9.
        return std::tuple{first[entry.home], entry.home.text(), -band.to, -band.from, entry.due};
    };
    std::stable_sort(ready.begin(), ready.end(),
                     [&](const HomeDue& one, const HomeDue& other) { return key(one) < key(other); });
}

/// The entries that are due, taken out of the queue.
std::vector<HomeDue> take_due(std::vector<HomeDue>& queue, std::int64_t now) {
    // Relies on a queue sorted by due: an entry behind one that is not yet due would stay where it
    // is.
    const auto end =
        std::find_if(queue.begin(), queue.end(), [now](const HomeDue& entry) { return entry.due > now; });
    std::vector<HomeDue> due(queue.begin(), end);
    queue.erase(queue.begin(), end);
    put_in_order(due);
    return due;
}

/// A place for an entry among what else the city waits for: `later` comes after it.
std::optional<Vec2> find_spot(const Kingdom& kingdom, const MapObject& city, const HomeDue& entry,
                              std::span<const HomeDue> queue, std::span<const HomeDue> later,
                              Random& random) {
    // Built anew for each entry, so that it knows the objects put for the entries before.
    HomeSpot spot(kingdom, city, entry);
    // The entry itself was taken out by take_due, so it does not hold its own old place. Entries
    // put back earlier in this round are in the queue again and do hold theirs.
    for (const HomeDue& other : queue)
        if (other.home == entry.home) spot.hold(other);
    for (const HomeDue& other : later)
        if (other.home == entry.home) spot.hold(other), spot.reserve(other);
    return spot.find(random);
}

}  // namespace

spawn::Refill spawn::fill_home(Kingdom& kingdom, SpawnRecord& record, std::int64_t now,
                               const PlayerFacts& players, std::optional<double> budget) {
    const std::vector<HomeDue> due = take_due(record.home_q, now);
    const double start = clocks::steady();
    double longest = 0;
    // The same seed and the same now start the same draws.
    Random random(kingdom.seed() * 6151 + now);
    Refill refill;
    for (std::size_t i = 0; i < due.size(); ++i) {
        HomeDue entry = due[i];
        const double begin = clocks::steady();
        // The budget is in milliseconds, the clock in seconds. The slowest search so far stands
        // for the next one: after 0.015 s with a longest of 0.006 s, a budget of 20 is exceeded by
        // 21. The first search runs in any case, since longest is still 0, so each call gets
        // somewhere.
        if (budget && longest > 0 && (begin - start + longest) * 1000 > *budget) {
            // It goes back with its old due. The loop runs on instead of breaking off, because the
            // remaining entries have left the queue as well and would be lost.
            record.wait(entry);
            continue;
        }
        const MapObject* const city = city_of(kingdom, entry.home);
        // With the city gone and its player not away, the entry is dropped for good.
        if (!city && !players.are_away(entry.home)) continue;
        const auto cell =
            city ? find_spot(kingdom, *city, entry, record.home_q, std::span(due).subspan(i + 1), random)
                 : std::nullopt;
        if (city) longest = std::max(longest, clocks::steady() - begin);
        if (!cell) {
            // Entries of players who are away wait in the same way but do not count as failures.
            entry.due = now + HOME_RETRY;
            record.wait(entry);
            refill.fail += city != nullptr;
            continue;
        }
        MapObject object = object_of(entry);
        object.id = record.new_id();
        object.put_at(*cell);
        object.home = entry.home;
        object.born = now;
        // Has to come before put, which is given the object by move.
        refill.added.push_back(object.id);
        kingdom.objects.put(std::move(object));
    }
    return refill;
}

OrderedMap<std::string, int> spawn::home_faults(const Kingdom& kingdom, const SpawnRecord& record,
                                                const HomeDue& entry) {
    const MapObject* const city = city_of(kingdom, entry.home);
    if (!city) return {};
    HomeSpot spot(kingdom, *city, entry);
    // Compares addresses, so entry has to be the element of home_q itself; a copy would find its
    // own old place held against it.
    for (const HomeDue& other : record.home_q)
        if (&other != &entry && other.home == entry.home) spot.hold(other);
    return spot.faults();
}
