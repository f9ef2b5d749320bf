#include "mapview/field_place.h"

#include "content/object_traits.h"
#include "mapview/object_size.h"
#include "nav/fight_spot.h"

namespace {

/// What must not lie under the soldiers, for a fight somewhere near.
class Obstacles {
  public:
    Obstacles(const MapLand& land, const Rect& area) : land_(land) {
        constexpr double REACH = 14, BESIDE = 1.2, BESIDE_CITY = 1.8, HOME = 5;
        const double now = land.game.sys_time();
        land.kingdom.objects.visit(area.grown(REACH), [&](const MapObject& object) {
            if (object.kind == ObjectKind::roam) {
                if (object.alive) bands_.push_back(object.position_at(now));
                return false;
            }
            const bool is_city = traits_of(object.kind).has_houses;
            const double half =
                0.5 * object_size(object.kind) / land.tile + BESIDE + (is_city ? BESIDE_CITY : 0);
            (is_city ? cities_ : others_).push_back(Rect::around(object.at(), object.at()).grown(half));
            return false;
        });
        const Vec2 home = land.game.home_pos();
        cities_.push_back(Rect::around(home, home).grown(HOME));
    }

    /// Neither water nor a roof.
    bool is_dry(Vec2 at) const {
        constexpr double BANK = 2.2;
        return !lies_in(cities_, at) && land_.kingdom.terrain().water().river_dist(at, BANK) >= BANK;
    }
    bool is_free(Vec2 at) const { return is_dry(at) && !is_covered(at); }

    /// Camps and trees are in the way; water and roofs are worse.
    double penalty(Vec2 at) const {
        constexpr double WET = 10;
        if (!is_dry(at)) return WET;
        return is_covered(at) ? 1 : 0;
    }

    /// Whether soldiers around that place would stand among a band that walks by.
    bool is_among_band(Vec2 at) const {
        constexpr double BESIDE = 2, ABOVE = 1.4;
        const double half = 0.5 * object_size(ObjectKind::roam) / land_.tile;
        return std::ranges::any_of(bands_, [&](Vec2 band) {
            const Vec2 away = at - band;
            return std::abs(away.x) < half + BESIDE && away.y < half + BESIDE && -away.y < half + ABOVE;
        });
    }

  private:
    /// Trees also hide who stands right behind them.
    bool is_covered(Vec2 at) const {
        constexpr Vec2 BELOW{0, 1.5};
        const FieldMask* const forest = land_.kingdom.forest();
        return lies_in(others_, at) || (forest && !(forest->is_field(at) && forest->is_field(at + BELOW)));
    }
    static bool lies_in(std::span<const Rect> areas, Vec2 at) {
        return std::ranges::any_of(areas, [at](const Rect& area) { return area.contains(at); });
    }

    const MapLand& land_;
    std::vector<Rect> cities_, others_;
    std::vector<Vec2> bands_;
};

/// The ground under both sides, beside the middle between them.
constexpr double ACROSS[] = {-3.8, -2.6, -1.4, 0, 1.4, 2.6, 3.8}, DOWN[] = {-2.6, -1.4, -0.3, 0.8, 1.6};

/// Looks at one place after another for an army that is to stand there.
class Stand {
  public:
    Stand(const MapLand& land, const StandSearch& search)
        : search_(search),
          obstacles_(land, Rect::around(search.wished, search.from).grown(FARTHEST)),
          starts_dry_(obstacles_.is_dry(search.from)) {}

    static constexpr double FARTHEST = 8;
    /// What an army can ask for. When it finds nothing, it asks for less.
    enum class Wish : std::uint8_t { free, apart, dry };

    bool suits(Vec2 at, Wish wish) const {
        if (!is_ground(at, wish == Wish::free)) return false;
        if (wish == Wish::free && obstacles_.is_among_band(at)) return false;
        if (wish != Wish::dry && !is_apart(at)) return false;
        return (!search_.fights || has_room_to_fight(at)) && is_reached(at);
    }
    bool has_room_to_fight(Vec2 at) const {
        constexpr int SIDES = 8;
        constexpr double ROOM = 2.6;
        for (int i = 0; i < SIDES; ++i)
            if (!obstacles_.is_dry(at + Vec2::at_angle(math::TAU * i / SIDES) * ROOM)) return false;
        return is_ground(at, false);
    }

  private:
    /// Under the outer soldiers as under the middle ones.
    bool is_ground(Vec2 at, bool is_free) const {
        constexpr Vec2 OUTER{1.6, 1.12};
        return std::ranges::all_of(
            std::array{Vec2{}, OUTER, -OUTER, Vec2{OUTER.x, -OUTER.y}, Vec2{-OUTER.x, OUTER.y}},
            [&](Vec2 soldier) {
                return is_free ? obstacles_.is_free(at + soldier) : obstacles_.is_dry(at + soldier);
            });
    }
    bool is_apart(Vec2 at) const {
        constexpr double APART = 4.4;
        return std::ranges::none_of(search_.others, [at](Vec2 other) { return other.distance(at) < APART; });
    }
    /// Who already stands in water can only leave it.
    bool is_reached(Vec2 at) const {
        return !starts_dry_ || std::ranges::all_of(std::array{0.25, 0.5, 0.75}, [&](double part) {
            return obstacles_.is_dry(search_.from.lerp(at, part));
        });
    }

    const StandSearch& search_;
    const Obstacles obstacles_;
    const bool starts_dry_;
};

}  // namespace

Vec2 FieldPlaces::of(Vec2 place, std::span<const FightSlot> slots, double ring) {
    constexpr std::size_t MANY = 64;
    const Vec2 way =
        slots.empty() || slots.front().dir == Vec2{} ? Vec2{-1, 0} : slots.front().dir.normalised();
    const Vec2 first = place + way * (ring + std::max(0.0, -way.y));
    const Vec2 wished = (first + place) / 2;
    const auto part = [](double at) { return static_cast<std::uint64_t>(math::to_int(100 * (at + 100))); };
    const std::uint64_t key = part(wished.x) << 32 | part(wished.y);
    if (const auto found = known_.find(key); found != known_.end()) return found->second;
    if (known_.size() > MANY) known_.clear();
    return known_[key] = find(wished);
}

Vec2 FieldPlaces::find(Vec2 wished) const {
    constexpr int FARTHEST = 6, SIDES = 12;
    constexpr double FAR = 0.08, BLOCKED = 0.34, GOOD = 0.6;
    const Obstacles obstacles(land_, Rect::around(wished, wished));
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

Vec2 free_stand(const MapLand& land, const StandSearch& search) {
    constexpr int SIDES = 16;
    constexpr double RINGS[] = {0, 0.5, 1, 1.5, 2, 2.5, 3, 3.5, 4, 4.5, 5, 6, 7, Stand::FARTHEST};
    const Stand stand(land, search);
    if (search.fights && stand.has_room_to_fight(search.wished)) return search.wished;
    for (const Stand::Wish wish : {Stand::Wish::free, Stand::Wish::apart, Stand::Wish::dry})
        for (const double ring : RINGS)
            for (int i = 0; i < (ring == 0 ? 1 : SIDES); ++i) {
                const Vec2 at = search.wished + Vec2::at_angle(math::TAU * i / SIDES) * ring;
                if (stand.suits(at, wish)) return at;
            }
    return search.wished;
}
