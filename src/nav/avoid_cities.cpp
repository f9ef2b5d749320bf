#include "nav/avoid_cities.h"

#include <algorithm>

#include "base/log.h"
#include "content/data.h"
#include "content/game.h"
#include "content/object_traits.h"

namespace {

class Detours {
  public:
    Detours(const Kingdom& kingdom, Id uid, bool flies, std::span<const Vec2> way)
        : water_(kingdom.terrain().water()), flies_(flies), radius_(data().game.kingdom.city_avoid_r) {
        const Vec2 from = way.front(), to = way.back();
        kingdom.objects.visit(Rect::around(from, to).grown(radius_ + 40), [&](const MapObject& object) {
            const bool is_own = object.kind == ObjectKind::player && object.uid == uid;
            const bool is_foreign = traits_of(object.kind).is_city && !is_own;
            if (is_foreign && object.at().distance(from) >= radius_ && object.at().distance(to) >= radius_)
                cities_.push_back(object.at());
        });
        std::ranges::sort(cities_, {}, [](Vec2 city) { return std::pair(city.x, city.y); });
    }

    std::vector<Vec2> thru;

    std::vector<Vec2> bend(std::span<const Vec2> way) {
        std::vector<Vec2> bent{way.front()}, ahead(way.rbegin(), way.rend() - 1);
        for (int detours = 0; !ahead.empty();) {
            const Vec2 from = bent.back(), to = ahead.back();
            const std::optional<Vec2> city = first_on(from, to);
            const bool can_bend = city && detours < MOST && (flies_ || !water_.crosses(from, to));
            if (can_bend) ++detours;
            if (const auto around = can_bend ? way_around(from, to, *city) : std::nullopt) {
                ahead.push_back(around->second), ahead.push_back(around->first);
                continue;
            }
            if (can_bend) logs::debug("path: город ({}, {}) не обойти — путь сквозь него", city->x, city->y);
            if (city) thru.push_back(*city);
            bent.push_back(to), ahead.pop_back();
        }
        return bent;
    }

  private:
    static constexpr int MOST = 8;

    std::optional<Vec2> first_on(Vec2 from, Vec2 to) const {
        std::optional<Vec2> first;
        double least = 0;
        for (const Vec2 city : cities_) {
            const Vec2 nearest = geometry::nearest_on_segment(city, from, to);
            if (nearest.distance(city) >= radius_ - 0.01 || std::ranges::find(thru, city) != thru.end())
                continue;
            if (const double way = nearest.distance(from); !first || way < least) first = city, least = way;
        }
        return first;
    }

    /// Two places beside the city, on the side of the leg or else on the other one.
    std::optional<std::pair<Vec2, Vec2>> way_around(Vec2 from, Vec2 to, Vec2 city) const {
        const Vec2 along = (to - from).normalised();
        Vec2 aside{-along.y, along.x};
        if (aside.dot(city - from) >= 0.01) aside = -aside;
        for (const double wider : {1.0, 1.3})
            for (const int side : {1, -1}) {
                const Vec2 middle = city + aside * (side * radius_ * wider * 1.08);
                const Vec2 ahead = along * (radius_ * wider * 0.75), first = middle - ahead,
                           second = middle + ahead;
                const bool is_dry = is_dry_cell(first) && is_dry_cell(second) &&
                                    !water_.crosses(from, first) && !water_.crosses(first, second) &&
                                    !water_.crosses(second, to);
                if (flies_ || is_dry) return std::pair(first, second);
            }
        return {};
    }

    bool is_dry_cell(Vec2 p) const {
        constexpr double DRY = 1.6;
        return water_.river_dist(p, DRY) >= DRY;
    }

    const Water& water_;
    const bool flies_;
    const double radius_;
    std::vector<Vec2> cities_;
};

}  // namespace

void avoid_cities(const Kingdom& kingdom, Id uid, bool flies, std::vector<Vec2>& way,
                  std::vector<Vec2>& thru) {
    Detours detours(kingdom, uid, flies, way);
    way = detours.bend(way);
    thru = std::move(detours.thru);
}
