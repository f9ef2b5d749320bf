/*
 * Lays out the scenery of a race's city as plain data: patches, decor, trees, walls, towers,
 * people, birds and clouds. `plan_city` makes a `Planner` for a single use, and its `make` runs
 * the steps one after another into one plan. The generator starts from a fixed number, so the same
 * race and the same answers of `has_picture` give the same city each time. Later steps also look
 * at earlier results: decor keeps away from decor already placed, and trees from all of it. Most
 * places are in city cells, but patches and clouds are stored as canvas points.
 */
#include "screens/city/plan.h"

#include <algorithm>
#include <numbers>

#include "base/random.h"
#include "screens/city/race_look.h"

namespace city {

namespace {

/// Chosen among a million, with which trees stand inside the wall, where no building hides them, and in
/// groves outside.
constexpr std::int64_t GROWTH = 18'102'000;
// Added to `GROWTH` to start the generator. Changing either one moves trees, patches and clouds,
// while walls, towers and the places of the crowds stay.
constexpr std::int64_t SEED = 7;

/// What stands beside a building, in the order in which it finds its place.
struct BesideBuilding {
    BuildingId key;
    // Earlier kinds get the better places, and the last may get none.
    std::vector<const char*> kinds;
};
// Each key must have a slot and each kind a row in `DECOR_SCALE`, because both are looked up
// without a check.
const std::vector<BesideBuilding> DECOR_BY{{"farm", {"bed", "bed", "fence", "fence"}},
                                           {"sawmill", {"pile", "pile", "cart"}},
                                           {"quarry", {"store", "cart"}},
                                           {"mine", {"store", "pile"}},
                                           {"barracks", {"tent", "fire", "banner"}},
                                           {"archery", {"tent", "fire"}},
                                           {"stable", {"fence", "cart", "tent"}},
                                           {"market", {"cart", "store", "store"}},
                                           {"embassy", {"banner", "banner"}},
                                           {"watchtower", {"fire", "pile"}},
                                           {"academy", {"bed", "banner"}},
                                           {"mage_tower", {"bed", "store"}},
                                           {"aerie", {"pile", "tent"}},
                                           {"hospital", {"bed", "tent"}}};

constexpr const char* ROAD_DECOR[] = {"fence", "pile", "store", "fire", "cart", "bed"};

constexpr struct {
    std::string_view kind;
    double scale;
} DECOR_SCALE[] = {{"fence", 0.42}, {"store", 0.4}, {"bed", 0.42},  {"cart", 0.4},
                   {"tent", 0.5},   {"fire", 0.36}, {"pile", 0.38}, {"banner", 0.42}};

// Inside the square that `decor_spot` refuses, so these are placed without asking it.
constexpr Vec2 PLAZA_BANNERS[] = {{9.3, 9.3}, {16.7, 9.3}, {9.3, 16.7}, {16.7, 16.7}};
constexpr Vec2 CROWDS[] = {{9, 12.2}, {16.9, 13.6}, {12.4, 17}, {20.4, 10.4}, {17.3, 21.6}};

/// Strictly between two lines, along both axes.
constexpr bool between(Vec2 p, double from, double to) {
    return p.x > from && p.x < to && p.y > from && p.y < to;
}

bool near_gate(Vec2 p) { return p.distance(GATE) <= 2.6; }

/// Every draw comes from one generator, so the order of the steps is part of the city's look.
class Planner {
  public:
    Planner(Race race, const HasPicture& has_picture)
        : race_(name_of(race)), look_(look_of(race)), has_picture_(has_picture) {}

    // Decor has to be complete before the trees, since `free_spot` measures the distance to it.
    CityPlan make() {
        lay_blobs();
        put_beside_buildings();
        put_beside_roads();
        for (const Vec2 at : PLAZA_BANNERS) put_decor("banner", at);
        plant_trees();
        build_walls();
        send_walkers();
        gather_crowds();
        for (int i = 0; i < 7; ++i) {
            const Vec2 offset = point({-60, -40}, {60, 40});
            plan_.birds.push_back({offset, phase()});
        }
        for (int i = 0; i < 5; ++i) {
            const Vec2 centre = iso(point({-8, -8}, {34, 34}));
            plan_.clouds.push_back({centre, random_.real(260, 480)});
        }
        // Moves the plan out, so `make` can be called only once for each planner.
        return std::move(plan_);
    }

  private:
    // Two statements make it plain that x is drawn before y; swapping them would change the whole
    // city.
    Vec2 point(Vec2 from, Vec2 to) {
        const double x = random_.real(from.x, to.x);
        const double y = random_.real(from.y, to.y);
        return {x, y};
    }
    double phase() { return random_.real() * 2 * std::numbers::pi; }

    void lay_blobs() {
        for (int i = 0; i < 46; ++i) {
            const Vec2 centre = iso(point({-6, -6}, {32, 32}));
            // Light and dark patches take turns, so there are 23 of each.
            plan_.blobs.push_back({centre, random_.real(160, 420), i % 2 == 0 ? look_.light : look_.dark});
        }
    }

    bool decor_spot(Vec2 p) const {
        // Keeps decor 1.4 away from the walls and out of the plaza.
        if (p.x < 1.4 || p.y < 1.4 || p.x > N - 1.4 || p.y > N - 1.4 || between(p, 8.4, 17.6)) return false;
        return free_of(p, 0.35, 0.95, 1.05);
    }
    // Trees need wider gaps than decor: 1 instead of 0.35 to plots, 1.4 instead of 0.95 to roads.
    bool free_spot(Vec2 p) const {
        return !between(p, 8.6, 17.4) && free_of(p, 1, 1.4, 1.3) && between(p, 1.2, N - 1.2);
    }
    /// Far enough from plots, roads and decor.
    bool free_of(Vec2 p, double plot_gap, double road_gap, double decor_gap) const {
        // A plot of side 3 with a gap of 0.35 keeps out all that is nearer than 1.85 to it. A
        // point at exactly that distance is allowed.
        return std::ranges::none_of(SLOTS,
                                    [&](const Slot& s) { return s.distance(p) < s.side / 2 + plot_gap; }) &&
               std::ranges::none_of(ROADS, [&](const Road& r) { return r.distance(p) < road_gap; }) &&
               std::ranges::none_of(plan_.decor,
                                    [&](const CityPlan::Prop& d) { return d.at.distance(p) < decor_gap; });
    }

    void put_decor(const std::string& kind, Vec2 at) {
        // The kind must be in the table: the found row is used without a check for the end.
        const double base =
            std::ranges::find(DECOR_SCALE, kind, [](const auto& row) { return row.kind; })->scale;
        const double scale = base * random_.real(0.92, 1.08);
        // A banner is never mirrored, and the short circuit spares it the draw. Turning another
        // kind into a banner therefore shifts all later draws.
        const bool mirrored = kind != "banner" && random_.chance(0.5);
        const std::string picture = "d_" + race_ + "_" + kind;
        // Asked after the draws, so a missing picture takes none away. But decor that is left out
        // keeps no distance to others, and later things may then find room there.
        if (has_picture_(picture)) plan_.decor.push_back({picture, at, scale, mirrored});
    }

    void put_beside_buildings() {
        // Half of a plot of side 3 plus 0.85, so 2.35. The diagonal places at 0.8 of that are 1.88
        // out, just beyond the 1.85 that `decor_spot` demands.
        constexpr double H = 3 / 2.0 + 0.85;
        constexpr Vec2 PLACES[] = {{H, 0.4},           {0.4, H},           {-H, -0.3},
                                   {-0.3, -H},         {0.8 * H, 0.8 * H}, {0.8 * H, -0.8 * H},
                                   {-0.8 * H, 0.8 * H}};
        for (const BesideBuilding& row : DECOR_BY) {
            const Vec2 middle = slot_of(row.key)->at;
            // The search goes on from the last place for the next kind, so each place is tried
            // once for a building. When none is left, the remaining kinds are dropped.
            auto place = std::begin(PLACES);
            for (const char* const kind : row.kinds) {
                place = std::find_if(place, std::end(PLACES),
                                     [&](Vec2 offset) { return decor_spot(middle + offset); });
                if (place == std::end(PLACES)) break;
                put_decor(kind, middle + *place++);
            }
        }
    }

    void put_beside_roads() {
        // Counts on from road to road and over refused spots too, so that sides and kinds keep
        // alternating.
        std::size_t n = 0;
        for (const Road& road : ROADS) {
            const Vec2 way = road.way(), side{-way.y, way.x};
            // A road of length 10 gets spots at 1.6, 4, 6.4 and 8.8. Both ends stay free, where
            // roads may meet.
            for (double k = 1.6; k < road.length() - 0.8; k += 2.4, ++n) {
                const Vec2 at = road.from + way * k + side * (n % 2 == 0 ? 1.3 : -1.3);
                if (decor_spot(at)) put_decor(ROAD_DECOR[n % std::size(ROAD_DECOR)], at);
            }
        }
    }

    void plant_trees() {
        // These are attempts, not trees; many are refused below.
        for (int i = 0; i < 260; ++i) {
            const Vec2 at = point({-10, -10}, {36, 36});
            // Reaches 0.8 beyond the walls on purpose: points in that margin count as inside, fail
            // `free_spot`, and so leave the strip along the wall bare.
            const bool inside = between(at, -0.8, N + 0.8);
            // Inside, a free spot is still given up in 55 percent of cases, and that chance is
            // drawn only if the spot is free. Outside, only the moat and the gate road are barred.
            if (inside ? !free_spot(at) || random_.chance(0.55) : in_moat(at) || on_gate_road(at)) continue;
            const auto kinds = inside ? look_.inner : look_.outer;
            // Both lists of the look must hold at least one name, for the remainder by zero is
            // undefined.
            const std::string picture = kinds[random_.bits() % kinds.size()];
            const double scale = inside ? random_.real(0.45, 0.6) : random_.real(0.55, 0.85);
            const bool mirrored = random_.chance(0.5);
            if (has_picture_(picture)) plan_.trees.push_back({picture, at, scale, mirrored});
        }
    }

    void build_walls() {
        constexpr struct {
            Vec2 from;
            bool along_y;
        } EDGES[] = {{{0, 0}, true}, {{N, 0}, true}, {{0, 0}, false}, {{0, N}, false}};
        for (const auto& edge : EDGES)
            for (int i = 0; i < N / 2; ++i) {
                // Pieces are 2 long and placed by their middles: 1, 3, 5 and so on.
                const double along = 2 * i + 1;
                const Vec2 at = edge.from + (edge.along_y ? Vec2{0, along} : Vec2{along, 0});
                if (near_gate(at)) continue;
                auto& piece = plan_.walls.emplace_back(CityPlan::WallPiece{at, edge.along_y, {}});
                // Every second piece has a guard: an archer at i = 1, infantry at 3, an archer
                // again at 5.
                if (i % 2 == 1) piece.guard = i % 4 == 1 ? TroopType::archer : TroopType::infantry;
            }

        // A corner comes up on two edges, such as {0, 0} twice for i = 0. The search in the towers
        // so far lets it in once.
        for (const double i : {0, 6, 12, 18, 24})
            for (const Vec2 at : {Vec2{i, 0}, Vec2{0, i}, Vec2{N, i}, Vec2{i, N}})
                if (!near_gate(at) && std::ranges::find(plan_.towers, at) == plan_.towers.end())
                    plan_.towers.push_back(at);
    }

    void send_walkers() {
        constexpr TroopType TYPES[] = {TroopType::infantry, TroopType::archer, TroopType::mage};
        for (int i = 0; i < 9; ++i) {
            // Even groups are pairs that walk forward; odd ones are threes that walk back.
            // Together that makes 22 walkers.
            const double start = random_.real();
            const double speed = random_.real(0.015, 0.035) * (i % 2 == 0 ? 1 : -1);
            const int members = i % 2 == 0 ? 2 : 3;
            // Members start 0.014 of the road apart and side by side: three at -0.32, 0 and 0.32,
            // two at -0.16 and 0.16. A start may exceed 1, so whoever uses it must wrap it.
            for (int j = 0; j < members; ++j)
                plan_.walkers.push_back({ROADS[static_cast<std::size_t>(i) % ROADS.size()], start + 0.014 * j,
                                         speed, (j - (members - 1) / 2.0) * 0.32, TYPES[(i + j) % 3]});
        }
    }

    void gather_crowds() {
        constexpr TroopType TYPES[] = {TroopType::mage, TroopType::infantry, TroopType::archer};
        // Three people form a small triangle around each middle, at {0, -0.3}, {0.45, 0} and {0,
        // 0.3}.
        for (const Vec2 middle : CROWDS)
            for (int j = 0; j < 3; ++j)
                plan_.crowd.push_back({middle + Vec2{j % 2 * 0.45, 0.3 * j - 0.3}, phase(), TYPES[j]});
    }

    const std::string race_;
    const RaceLook& look_;
    // Only a reference: the caller's function must outlive the planner, which `plan_city` ensures
    // by using it up within one expression.
    const HasPicture& has_picture_;
    Random random_{GROWTH + SEED};
    CityPlan plan_;
};

}  // namespace

// Measured to the stretch from the gate to the road's far end, so the area around both ends counts
// as road as well.
bool on_gate_road(Vec2 p) { return geometry::segment_distance(p, GATE, GATE_ROAD.to) <= 1.8; }

CityPlan plan_city(Race race, const HasPicture& has_picture) { return Planner(race, has_picture).make(); }

}  // namespace city
