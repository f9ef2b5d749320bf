/*
 * Draws the camps, springs, nodes, ruins and bands around a player's city and answers them as a
 * list, leaving the kingdom itself unchanged. The public function picks one of two classes by the
 * kind of map. Their common base collects the cities nearby, draws random cells in a band around
 * home and gathers what was placed, while each subclass tests the cells and remembers those it has
 * given away. `finish` has to come last, since it empties the list.
 */
#include "kingdom/province.h"

#include <algorithm>

#include "content/object_traits.h"
#include "content/world.h"
#include "kingdom/city_zone.h"
#include "kingdom/new_object.h"
#include "kingdom/obstacles.h"
#include "kingdom/placement.h"

namespace {

struct Band {
    double from, to;  ///< distance from the city
};

struct Camps {
    int count;
    Id sub;
    int level;
    Band band;
};

/// What both kinds of map have in common. They differ in where an object may stand.
class Province {
  public:
    // The seed mixes that of the kingdom with the home cell, so the same kingdom and home start
    // the same row of random numbers: home (12, 7) adds 12007. `moving` is kept out of both lists,
    // because its present place will soon be free, while home is in them from the start.
    Province(const Kingdom& kingdom, Vec2 home, Id moving)
        : kingdom_(kingdom),
          home_(home),
          random_(kingdom.seed() + 1000 * math::to_int<std::int64_t>(home.x) +
                  math::to_int<std::int64_t>(home.y)) {
        constexpr double FAR = 50;  // no province reaches into the free zone of a city beyond
        kingdom.objects.visit(Rect::around(home, home).grown(FAR), [&](const MapObject& object) {
            if (object.id == moving) return;
            const bool is_players = city_zone::is_players_place(object.kind);
            if (is_players) players_.push_back(object.at());
            if (is_players || traits_of(object.kind).is_city) cities_.push_back(object.at());
        });
    }
    virtual ~Province() = default;

  protected:
    /// False when there is no room in the band.
    virtual bool place(MapObject object, Band band) = 0;

    bool place(const Camps& camps) {
        bool is_complete = true;
        // `&=` does not stop at a failure: after one camp without room the rest are still tried.
        for (int i = 0; i < camps.count; ++i)
            is_complete &= place(new_object::camp(camps.sub, camps.level), camps.band);
        return is_complete;
    }
    /// The first ones are of level 1, the others of level 2.
    void place_nodes(int count, int first, Band near, Band far) {
        // The kinds take turns, so their list must not be empty. With 4 kinds and a count of 6,
        // nodes 4 and 5 are again of kinds 0 and 1; with `first` at 4 those two are also the ones
        // of level 2 in the far band.
        const std::vector<Resource>& kinds = data().game.resource_node.kinds;
        for (int i = 0; i < count; ++i)
            place(new_object::node(kinds[static_cast<std::size_t>(i) % kinds.size()], i < first ? 1 : 2),
                  i < first ? near : far);
    }

    // The distance is drawn evenly, not the area, so cells close to the city come up more often.
    // Rounding can carry a cell slightly out of its band.
    Vec2 draw_cell(Band band) {
        const double angle = random_.real() * math::TAU;
        const double distance = random_.real(band.from, band.to);
        return (home_ + Vec2::at_angle(angle) * distance).rounded();
    }
    bool keeps_zones(const MapObject& object, Vec2 cell) const {
        return city_zone::zone_ok(object.kind, cell, players_, object.radius);
    }
    bool put(MapObject object, Vec2 cell) {
        object.put_at(cell);
        made_.push_back(std::move(object));
        return true;
    }

    /// All that found room, and bands that walk only as far as they can.
    std::vector<MapObject> finish() {
        for (MapObject& object : made_)
            if (object.radius > 0)
                object.radius =
                    city_zone::roam_radius(object.at(), object.radius, kingdom_.terrain().water(), cities_);
        // Moving the list out spares a copy, but `made_` must not be relied on afterwards.
        return std::move(made_);
    }

    const Kingdom& kingdom_;
    const Vec2 home_;
    Random random_;
    std::vector<Vec2> players_{home_}, cities_{home_};
    std::vector<MapObject> made_;
};

class RingProvince : Province {
  public:
    RingProvince(const Kingdom& kingdom, Vec2 home, Id moving)
        : Province(kingdom, home, moving), placement_(kingdom.terrain(), kingdom.objects, kingdom.forest()) {
        placement_.leave_out(moving);
        placement_.take(ObjectKind::player, home);
    }

    std::vector<MapObject> make(bool all_camps) {
        // Camps come first, while the most cells are still free. With `all_camps` the first group
        // that falls short ends the whole attempt; otherwise the gap is accepted and the rest
        // follows.
        for (const Camps& camps : {Camps{2, "goblin_0"_id, 1, {6, 9}}, Camps{3, "goblin_1"_id, 1, {7, 11}},
                                   Camps{2, "goblin_2"_id, 2, {8.5, 11.5}}})
            if (!place(camps) && all_camps) return {};
        place(new_object::mana(1), {5, 10});
        place_nodes(6, 4, {5, 10}, {8, 11.5});
        place(new_object::ruins(), {6, 11.5});
        for (int i = 0; i < 2; ++i) place(new_object::band(random_, 1), {7, 10.5});
        return finish();
    }

  private:
    using Province::place;
    bool place(MapObject object, Band band) override {
        const double radius = data().world.rings.fill.province_r;
        const Zones& zones = kingdom_.terrain().zones;
        // The half cell allows for rounding: with a province_r of 11, the band {8, 11.5} ends at
        // 10.5. A cell that still lands beyond the radius is thrown away below.
        band.to = std::min(band.to, radius - 0.5);
        for (int attempt = 0; attempt < 300; ++attempt) {
            const Vec2 cell = draw_cell(band);
            if (cell.distance(home_) > radius || !placement_.spot_ok(object.kind, cell)) continue;
            // Near a border the circle can reach into other lands; only cells in home's own zone
            // and sector are taken.
            if (zones.zone_of(cell) != zone_ || zones.sector_of(cell) != land_) continue;
            if (!keeps_zones(object, cell)) continue;
            placement_.take(object.kind, cell);
            return put(std::move(object), cell);
        }
        return false;
    }

    Placement placement_;
    const Zone zone_ = kingdom_.terrain().zones.zone_of(home_);
    const Race land_ = kingdom_.terrain().zones.sector_of(home_);
};

/// On the old map a province reaches far, and ends with the map.
class OldProvince : Province {
  public:
    OldProvince(const Kingdom& kingdom, Vec2 home, Id moving) : Province(kingdom, home, moving) {
        for (const MapObject* object : kingdom.objects.in(Rect::around(home, home).grown(40)))
            if (object->id != moving) taken_.push_back(object->at());
        taken_.push_back(home);
    }

    std::vector<MapObject> make() {
        for (const Camps& camps :
             {Camps{2, "goblin_0"_id, 1, {7, 9.5}}, Camps{4, "goblin_1"_id, 1, {10, 12.5}},
              Camps{4, "goblin_2"_id, 2, {12, 22}}, Camps{2, "undead_3"_id, 3, {22, 34}}})
            place(camps);
        place(new_object::mana(1), {5, 10});
        place(new_object::mana(2), {14, 24});
        place_nodes(10, 6, {5, 12}, {12, 28});
        for (int i = 0; i < 3; ++i) place(new_object::ruins(), {7, 26});
        for (int i = 0; i < 3; ++i) place(new_object::band(random_, 1), {7, 14});
        place(new_object::band(random_, 2), {14, 24});
        return finish();
    }

  private:
    using Province::place;
    bool place(MapObject object, Band band) override {
        for (int attempt = 0; attempt < 500; ++attempt) {
            // The last 200 attempts may look 6 cells further out: {22, 34} becomes {22, 40}.
            const Vec2 cell = draw_cell({band.from, band.to + (attempt < 300 ? 0 : 6)});
            if (!suits(object, cell)) continue;
            taken_.push_back(cell);
            return put(std::move(object), cell);
        }
        return false;
    }

    bool suits(const MapObject& object, Vec2 cell) const {
        const Water& water = kingdom_.terrain().water();
        // On a map 256 cells wide, x and y may run from 3 to 252.
        const double end = kingdom_.size() - 4;
        if (cell.x < 3 || cell.y < 3 || cell.x > end || cell.y > end) return false;
        const auto is_close = [cell](Vec2 other) { return other.distance(cell) < 4; };
        if (std::any_of(taken_.begin(), taken_.end(), is_close) || water.river_dist(cell, 3) < 3)
            return false;
        if (object.kind != ObjectKind::roam && !water.bridge_ok(cell, obstacles::nav_r(object.kind)))
            return false;
        // The first enemies must not lie behind a river.
        return keeps_zones(object, cell) &&
               (object.sub != "goblin_0"_id ||
                geometry::length(water.route(home_, cell)) <= 1.35 * home_.distance(cell));
    }

    std::vector<Vec2> taken_;
};

}  // namespace

std::vector<MapObject> province(const Kingdom& kingdom, Vec2 home, Id moving, bool all_camps) {
    if (kingdom.terrain().is_ring()) return RingProvince(kingdom, home, moving).make(all_camps);
    return OldProvince(kingdom, home, moving).make();
}
