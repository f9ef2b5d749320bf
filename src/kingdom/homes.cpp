/*
 * Finds a cell for a new or moving city, together with the province around it. find_home picks
 * RingSearch for ring maps and OldSearch for others; both draw candidates from a stream that
 * follows from the request, first near other cities and then at large, and ask less and less of a
 * place. Both leave the moving city out of their checks and have home_zone_ok compare the new city
 * with what stands nearby. Nothing in the kingdom is changed: the caller gets a Home or nothing.
 */
#include "kingdom/homes.h"

#include <algorithm>

#include "base/random.h"
#include "content/world.h"
#include "kingdom/city_zone.h"
#include "kingdom/obstacles.h"
#include "kingdom/placement.h"
#include "kingdom/province.h"
#include "kingdom/ring_map.h"

namespace {

// Serves for distances in cells and, in RingSearch, for angles in degrees.
struct Band {
    double from, to;
};

/// What both kinds of map have in common.
class Search {
  public:
    Search(const Kingdom& kingdom, const HomeSearch& search)
        : kingdom_(kingdom), moving_(search.moving), random_(draws_of(search)) {}

  protected:
    Vec2 draw_near(std::span<const Vec2> places, Band band) {
        // places must not be empty, or this divides by zero; the callers check that in their
        // loops.
        const Vec2 place = places[random_.bits() % places.size()];
        const double angle = random_.real() * math::TAU;
        const double distance = random_.real(band.from, band.to);
        return (place + Vec2::at_angle(angle) * distance).rounded();
    }

    bool has_city_within(Vec2 p, double distance) const {
        // The comparison is strict, so a distance of 0 finds no city: the last pass of OldSearch
        // drops the gap that way.
        return kingdom_.objects.visit(p, p, distance, [&](const MapObject& object) {
            return city_zone::is_players_place(object.kind) && object.id != moving_ &&
                   object.at().distance(p) < distance;
        });
    }

    const Kingdom& kingdom_;
    const Id moving_;
    Random random_;

  private:
    /// Seeds may use all bits, so the sum wraps round.
    static std::int64_t draws_of(const HomeSearch& search) {
        // Unsigned, because overflow of a signed sum would be undefined.
        const auto seed = static_cast<std::uint64_t>(search.seed);
        return static_cast<std::int64_t>(seed * 31 + static_cast<std::uint64_t>(search.n_players) * 7919);
    }
};

class RingSearch : Search {
  public:
    RingSearch(const Kingdom& kingdom, const HomeSearch& search)
        : Search(kingdom, search),
          race_(search.race != Race::none ? search.race : RACE_KEYS[random_.bits() % RACE_KEYS.size()]),
          forest_(kingdom.forest()),
          placement_(kingdom.terrain(), kingdom.objects, forest_),
          scale_(ring_map::scale(kingdom.size())),
          ridge_(ring_map::ring_r(data().world.rings, kingdom.size()).ridge) {
        placement_.leave_out(ObjectKind::player);  // cities keep a distance of their own
        placement_.leave_out(ObjectKind::plot);
        // A race without a sector keeps the full circle.
        for (const Sector& sector : data().world.rings.sectors)
            if (sector.race == race_) land_ = {sector.a0, sector.a1};
        // Allies outside the race's land are no anchors, as most steps demand a place in that
        // land. Without a usable ally the cities of the same race take over, at the default
        // distance.
        for (const Vec2 ally : search.near)
            if (lies_in_land(ally)) anchors_.push_back(ally);
        if (!anchors_.empty()) {
            anchor_band_ = {rules().ally_r.from, rules().ally_r.to};
            return;
        }
        for (const MapObject* city : kingdom.objects.of(ObjectKind::player))
            if (city->race == race_ && city->id != moving_) anchors_.push_back(city->at());
    }

    std::optional<Home> find() {
        const double bank = data().world.footprint.water + 1.5, radius = rules().province_r;
        // First the gap to other cities shrinks with the whole province still dry, then the dry
        // ground shrinks to ridge_min, and at last the race's own land is given up.
        const Step steps[] = {{rules().home_gap, radius + bank, true},
                              {11, radius + bank, true},
                              {8, radius + bank, true},
                              {11, rules().ridge_min + bank, true},
                              {8, rules().ridge_min + bank, false}};
        // With a forest mask, nearness to the anchors goes first: four steps are tried near them
        // before any draw across the land. Without one, each step tries near and then land before
        // the next step asks less.
        if (forest_)
            for (const Step& step : std::span(steps).first(4))
                if (auto home = try_near(step)) return home;
        for (const Step& step : steps) {
            if (!forest_)
                if (auto home = try_near(step)) return home;
            if (auto home = try_land(step, radius + bank)) return home;
        }
        if (auto home = last_resort()) return home;
        // The last gaps are so few that most draws miss them.
        for (int round = 0; round < 10; ++round)
            if (auto home = try_land(steps[std::size(steps) - 1], radius + bank)) return home;
        return {};
    }

  private:
    /// What is asked of a place; the steps ask less and less.
    struct Step {
        double gap;    ///< to other cities
        double clear;  ///< to water and rock
        bool own;      ///< whether it has to lie in the race's own land

        // Decides in try_land how far beyond the ridge the draws begin and whether there are 2000
        // or 700 of them.
        bool is_wide() const { return clear > 12; }
    };
    static const FillRules& rules() { return data().world.rings.fill; }

    std::optional<Home> try_near(const Step& step) {
        for (int i = 0; i < 300 && !anchors_.empty(); ++i)
            if (auto home = try_at(draw_near(anchors_, anchor_band_), step)) return home;
        return {};
    }

    std::optional<Home> try_land(const Step& step, double margin) {
        // A wide step starts far enough out for the margin to fit behind the ridge; the others may
        // come within 8 cells of it.
        const double inner = ridge_ + (step.is_wide() ? 2.5 + margin : 8), outer = 168 * scale_;
        const Band angles = step.own ? land_ : Band{0, 360};
        for (int i = 0; i < (step.is_wide() ? 2000 : 700); ++i) {
            const double angle = math::to_radians(random_.real(angles.from, angles.to));
            const double distance = random_.real(inner, outer);
            const Vec2 way = Vec2::at_angle(angle) * distance;
            if (auto home = try_at((kingdom_.center() + way).rounded(), step)) return home;
        }
        return {};
    }

    // Cheap checks come first and the province last. It is counted against province_min and then
    // handed over in the Home, so it is not worked out twice.
    std::optional<Home> try_at(Vec2 p, const Step& step) {
        // With a radius of 12 on a map of 400 cells, p may run from 13 to 386, so that the
        // province stays inside the map.
        const double radius = rules().province_r, end = kingdom_.size() - radius - 2;
        if (p.x < radius + 1 || p.y < radius + 1 || p.x > end || p.y > end) return {};
        if (has_city_within(p, step.gap)) return {};
        if (kingdom_.terrain().zones.zone_of(p) != RING_I || (step.own && !lies_in_land(p))) return {};
        if (kingdom_.terrain().water().river_dist(p, step.clear) < step.clear) return {};
        // Steps with a gap of 8 do without open ground. True only with a forest, which is why
        // forest_ may be used below without a check of its own.
        const bool is_roomy = forest_ && step.gap >= 11;
        if (is_roomy && !has_open_ground(p, radius)) return {};
        if (!placement_.spot_ok(ObjectKind::player, p) || !home_zone_ok(kingdom_.objects, p, moving_))
            return {};
        auto around = province(kingdom_, p, moving_, is_roomy && forest_->keep > 0);
        if (std::ssize(around) < rules().province_min) return {};
        return Home{p, std::move(around)};
    }

    /// Looks at points on three circles.
    bool has_open_ground(Vec2 p, double radius) const {
        constexpr int POINTS = 16;
        int open = 0;
        for (const double share : {0.5, 0.75, 0.95})
            for (int i = 0; i < POINTS; ++i) {
                // Each circle is turned a little differently, by 0.25, 0.375 and 0.475 of a step,
                // so that the points do not line up on rays.
                const double angle = math::TAU * (i + 0.5 * share) / POINTS;
                open += forest_->is_field(p + Vec2::at_angle(angle) * (radius * share));
            }
        // Out of 48 points; a room of 0.5 asks for at least 24 open ones.
        return open >= 3 * POINTS * data().world.rings.field.room;
    }

    bool lies_in_land(Vec2 p) const {
        const Zones& zones = kingdom_.terrain().zones;
        return zones.zone_of(p) == RING_I && zones.sector_of(p) == race_;
    }

    /// The place nearest to the middle of the land on which a city just fits.
    std::optional<Home> last_resort() const {
        const double middle = math::to_radians((land_.from + land_.to) / 2);
        const Vec2 start = (kingdom_.center() + Vec2::at_angle(middle) * (110 * scale_)).rounded();
        // Circles grow by one cell, and 8 points per cell of radius lie about 0.8 cells apart, so
        // the first hit is close to the nearest one. Circle 0 is the start alone, hence the max
        // and the angle 0. No random draw is made.
        for (int circle = 0; circle < 60; ++circle)
            for (int i = 0; i < std::max(1, 8 * circle); ++i) {
                const double angle = circle > 0 ? math::TAU * i / (8 * circle) : 0;
                const Vec2 p = (start + Vec2::at_angle(angle) * circle).rounded();
                if (just_fits(p)) return Home{p, province(kingdom_, p, moving_)};
            }
        return {};
    }

    // Does without province_min and the race's own land; the city needs 6 cells to others, half a
    // province radius of dry ground, and field under its own rectangle.
    bool just_fits(Vec2 p) const {
        const double dry = rules().province_r / 2;
        return !has_city_within(p, 6) && kingdom_.terrain().zones.zone_of(p) == RING_I &&
               kingdom_.terrain().water().river_dist(p, dry) >= dry &&
               placement_.spot_ok(ObjectKind::player, p) && home_zone_ok(kingdom_.objects, p, moving_) &&
               (!forest_ || forest_->rect_field(city_zone::city_rect(p)));
    }

    const Race race_;
    // Null when the kingdom has no forest; the conditions on open ground then fall away. Declared
    // before placement_, which is built from it.
    const FieldMask* const forest_;
    Placement placement_;
    const double scale_, ridge_;
    Band land_{0, 360};  ///< from angle to angle
    std::vector<Vec2> anchors_;
    Band anchor_band_{16, 28};
};

class OldSearch : Search {
  public:
    using Search::Search;

    // 500 draws near other cities, then 600 across the map for each gap, then every cell row by
    // row without a gap. That last scan is not random: it takes the first suitable cell from the
    // top.
    std::optional<Home> find() {
        std::vector<Vec2> cities;
        for (const MapObject* city : kingdom_.objects.of(ObjectKind::player))
            if (city->id != moving_) cities.push_back(city->at());
        for (int i = 0; i < 500 && !cities.empty(); ++i)
            if (const Vec2 p = draw_near(cities, {16, 28}); suits(p, 14)) return home_at(p);
        for (const double gap : {14.0, 11.0, 8.0})
            for (int i = 0; i < 600; ++i) {
                const int x = random_.whole(EDGE, kingdom_.size() - EDGE - 1);
                const int y = random_.whole(EDGE, kingdom_.size() - EDGE - 1);
                if (const Vec2 p{1.0 * x, 1.0 * y}; suits(p, gap)) return home_at(p);
            }
        for (int y = EDGE; y < kingdom_.size() - EDGE; ++y)
            for (int x = EDGE; x < kingdom_.size() - EDGE; ++x)
                if (const Vec2 p{1.0 * x, 1.0 * y}; suits(p, 0)) return home_at(p);
        return {};
    }

  private:
    static constexpr int EDGE = 14;

    Home home_at(Vec2 p) const { return {p, province(kingdom_, p, moving_)}; }

    // Keeps off the rim, the middle of the map, other objects and water, whatever the gap. On a
    // map of 200 cells p runs from 14 to 185, the same limits as the draws in find.
    bool suits(Vec2 p, double gap) const {
        const double end = kingdom_.size() - EDGE - 1;
        if (p.x < EDGE || p.y < EDGE || p.x > end || p.y > end) return false;
        if (p.distance(kingdom_.center()) < 34 || has_city_within(p, gap)) return false;
        const bool is_taken = kingdom_.objects.visit(p, p, 5, [&](const MapObject& object) {
            return !city_zone::is_players_place(object.kind) && object.at().distance(p) < 5;
        });
        const Water& water = kingdom_.terrain().water();
        return !is_taken && water.river_dist(p, 4) >= 4 &&
               water.bridge_ok(p, obstacles::nav_r(ObjectKind::player)) &&
               home_zone_ok(kingdom_.objects, p, moving_);
    }
};

}  // namespace

std::optional<Home> find_home(const Kingdom& kingdom, const HomeSearch& search) {
    if (kingdom.terrain().is_ring()) return RingSearch(kingdom, search).find();
    return OldSearch(kingdom, search).find();
}

// Looks at both sides: cities need zone_free between their rectangles, and an object with a zone
// rule must still be allowed where it stands if a city came to p.
bool home_zone_ok(const MapObjects& objects, Vec2 p, Id skip) {
    // Objects outside this reach are not asked, so it must stay larger than the distances that the
    // zone rules demand.
    constexpr double FAR = 20;
    const Rect city = city_zone::city_rect(p);
    return !objects.visit(Rect::around(p, p).grown(FAR), [&](const MapObject& object) {
        if (object.id == skip) return false;
        if (city_zone::is_players_place(object.kind))
            return city_zone::rect_gap(city, city_zone::city_rect(object.at())) < city_zone::zone_free();
        // The new city is passed as the only one, since the question is just whether it would
        // disturb the object.
        return (city_zone::is_kept_out(object.kind) || obstacles::is_kind(object.kind)) &&
               !city_zone::zone_ok(object.kind, object.at(), std::array{p}, object.radius);
    });
}
