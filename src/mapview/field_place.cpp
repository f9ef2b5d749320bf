#include "mapview/field_place.h"

#include "mapview/object_size.h"
#include "nav/fight_spot.h"

namespace {

/// What must not lie under the soldiers, for a fight somewhere near.
class Obstacles {
  public:
    Obstacles(const MapLand& land, Vec2 around) : land(land) {
        constexpr double REACH = 14, BESIDE = 1.2, BESIDE_CITY = 1.8, HOME = 5;
        land.kingdom.objects.visit(Rect::around(around, around).grown(REACH), [&](const MapObject& object) {
            if (object.kind == ObjectKind::roam) return false;
            const bool is_city = object.kind == ObjectKind::player || object.kind == ObjectKind::ai ||
                                 object.kind == ObjectKind::fort || object.kind == ObjectKind::afort;
            const double half =
                0.5 * object_size(object.kind) / land.tile + BESIDE + (is_city ? BESIDE_CITY : 0);
            (is_city ? cities : others).push_back(Rect::around(object.at(), object.at()).grown(half));
            return false;
        });
        const Vec2 home = land.game.home_pos();
        cities.push_back(Rect::around(home, home).grown(HOME));
    }

    /// Camps and trees are in the way; water and roofs are worse.
    double penalty(Vec2 at) const {
        constexpr double BANK = 2.2, WET = 10;
        const auto holds = [at](const Rect& area) { return area.contains(at); };
        if (std::ranges::any_of(cities, holds)) return WET;
        if (land.kingdom.terrain().water().river_dist(at, BANK) < BANK) return WET;
        return std::ranges::any_of(others, holds) ? 1 : 0;
    }

  private:
    const MapLand& land;
    std::vector<Rect> cities, others;
};

/// The ground under both sides, beside the middle between them.
constexpr double ACROSS[] = {-3.8, -2.6, -1.4, 0, 1.4, 2.6, 3.8}, DOWN[] = {-2.6, -1.4, -0.3, 0.8, 1.6};

}  // namespace

Vec2 FieldPlaces::of(Vec2 place, std::span<const FightSlot> slots, double ring) {
    constexpr std::size_t MANY = 64;
    const Vec2 way =
        slots.empty() || slots.front().dir == Vec2{} ? Vec2{-1, 0} : slots.front().dir.normalised();
    const Vec2 first = place + way * (ring + std::max(0.0, -way.y));
    const Vec2 wished = (first + place) / 2;
    const auto part = [](double at) { return static_cast<std::uint64_t>(math::to_int(100 * (at + 100))); };
    const std::uint64_t key = part(wished.x) << 32 | part(wished.y);
    if (const auto found = known.find(key); found != known.end()) return found->second;
    if (known.size() > MANY) known.clear();
    return known[key] = find(wished);
}

Vec2 FieldPlaces::find(Vec2 wished) const {
    constexpr int FARTHEST = 6, SIDES = 12;
    constexpr double FAR = 0.08, BLOCKED = 0.34, GOOD = 0.6;
    const Obstacles obstacles(land, wished);
    Vec2 best = wished;
    double least = std::numeric_limits<double>::infinity();
    for (int ring = 0; ring <= FARTHEST && least >= GOOD; ++ring)
        for (int i = 0; i < (ring == 0 ? 1 : SIDES); ++i) {
            const Vec2 at = wished + Vec2::at_angle(math::TAU * i / SIDES) * ring;
            double penalty = FAR * ring;
            for (const double y : DOWN)
                for (const double x : ACROSS)
                    if (penalty < least) penalty += BLOCKED * obstacles.penalty(at + Vec2{x, y});
            if (penalty >= least) continue;
            least = penalty;
            best = at;
        }
    return best;
}
