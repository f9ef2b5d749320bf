/*
 * Carries flags and forts over to the new map, alliance by alliance. Each alliance has its own
 * Search, which tries random points around the cities and flags that already stand and takes the
 * first one with good ground and enough distance. Every object placed goes onto the map at once,
 * so it both blocks and anchors those that follow. For this the cities have to be settled
 * beforehand.
 */
#include "server/growth/strongholds.h"

#include <map>

#include "base/format.h"
#include "base/random.h"
#include "content/game.h"
#include "content/object_traits.h"
#include "game/city/resources.h"
#include "kingdom/obstacles.h"

namespace {

const KingdomRules& cfg() { return data().game.kingdom; }

/// "f120" after "f99".
bool is_earlier(const MapObject& one, const MapObject& other) {
    const std::string_view a = one.id.text(), b = other.id.text();
    return std::pair(a.size(), a) < std::pair(b.size(), b);
}

/// What belongs to each alliance, by its id: the fort first, then the flags as they were built.
std::map<std::string, std::vector<MapObject>> by_alliance(const FormerObjects& former) {
    // A sorted map and sorted ids make the order, and with it the outcome, the same for the same
    // former objects.
    std::map<std::string, std::vector<MapObject>> all;
    for (const ObjectKind kind : {ObjectKind::afort, ObjectKind::flag}) {
        std::vector<MapObject> found;
        for (const auto& [id, object] : former)
            if (object.kind == kind) found.push_back(object);
        std::ranges::stable_sort(found, is_earlier);
        for (MapObject& object : found) all[std::string(object.alliance.text())].push_back(std::move(object));
    }
    return all;
}

/// Looks for places for one alliance.
class Search {
  public:
    // One random sequence serves all objects of the alliance, so changing their order or the
    // number of tries changes the places of those that come later.
    Search(const Kingdom& land, Id alliance)
        : land_(land), alliance_(alliance), random_(land.seed() ^ hash_of(alliance.text())) {}

    std::optional<Vec2> find(ObjectKind kind) {
        constexpr int TRIES = 600;
        constexpr double NEAREST = 4;
        // Worked out anew for each object, so a flag placed a moment ago can already anchor the
        // next. Without anchors nothing is tried and there is no place.
        const std::vector<Anchor> anchors = anchors_for(kind);
        for (int i = 0; i < TRIES && !anchors.empty(); ++i) {
            const Anchor& anchor = anchors[random_.bits() % anchors.size()];
            const double angle = random_.real() * math::TAU;
            // The inner maximum keeps the range from being empty: a reach of 8 gives distances
            // from 4 to 8, a reach of 3 gives 4 to 4.5.
            const double distance = random_.real(NEAREST, std::max(NEAREST + 0.5, anchor.reach));
            const Vec2 p = (anchor.at + Vec2::at_angle(angle) * distance).rounded();
            if (is_good_ground(kind, p) && is_free(kind, p)) return p;
        }
        return std::nullopt;
    }

  private:
    struct Anchor {
        Vec2 at;
        double reach;
    };

    std::vector<Anchor> own(ObjectKind kind, double reach) const {
        std::vector<Anchor> anchors;
        for (const MapObject* const object : land_.objects.of(kind))
            if (object->alliance == alliance_) anchors.push_back({object->at(), reach});
        return anchors;
    }
    std::vector<Anchor> anchors_for(ObjectKind kind) const {
        // A fort is sought around members' cities alone. The first flag goes near the fort if that
        // has found a place, otherwise near a city; later flags may start from cities or flags.
        // With a flag_link of 10, cities reach 13 and flags 10.
        std::vector<Anchor> anchors = own(ObjectKind::player, cfg().flag_link + 3);
        if (kind != ObjectKind::flag) return anchors;
        const std::vector<Anchor> flags = own(ObjectKind::flag, cfg().flag_link);
        const std::vector<Anchor> fort = own(ObjectKind::afort, cfg().flag_radius - 1);
        if (flags.empty() && !fort.empty()) return fort;  // it stands on the land of a flag
        anchors.insert(anchors.end(), flags.begin(), flags.end());
        return anchors;
    }

    bool is_good_ground(ObjectKind kind, Vec2 p) const {
        constexpr double EDGE = 3;
        // On a side of 600 the last permitted coordinate is 596, which leaves three cells free at
        // either border.
        const double end = land_.size() - EDGE - 1, bank = kind == ObjectKind::flag ? 2 : 3;
        if (p.x < EDGE || p.y < EDGE || p.x > end || p.y > end) return false;
        const FieldMask* const forest = land_.forest();
        if (forest && !(forest->is_field(p) && forest->in_reach(p))) return false;
        const Water& water = land_.terrain().water();
        return water.river_dist(p, bank) >= bank && water.bridge_ok(p, obstacles::nav_r(kind));
    }

    bool is_free(ObjectKind kind, Vec2 p) const {
        // Must be no less than the largest distance asked for below, or a stronghold too near
        // would go unseen. With radii of 9 for flags and 12 for forts it is 24, just what two
        // hostile forts need.
        const double farthest = 2.0 * std::max(cfg().flag_radius, cfg().fort_radius);
        return !land_.objects.visit(p, p, farthest, [&](const MapObject& other) {
            return other.at().distance(p) < least_distance(kind, other);
        });
    }
    // The order of the cases counts: strongholds of other alliances are dealt with first, so that
    // their land can't overlap the new one, while the alliance's own fall through to the small
    // gaps.
    double least_distance(ObjectKind kind, const MapObject& other) const {
        constexpr double TO_CITIES = 5;
        const bool is_fort = kind == ObjectKind::afort;
        if (traits_of(other.kind).is_stronghold && other.alliance != alliance_)
            return std::max(2 * other.land_radius, is_fort ? other.land_radius + cfg().fort_radius : 0);
        if (other.kind == ObjectKind::flag) return is_fort ? 1 : 2;
        if (traits_of(other.kind).is_city) return TO_CITIES;
        return is_fort ? 3 : 2;
    }

    // A live view, not a copy: what the caller puts on the land between two searches is seen by
    // the next.
    const Kingdom& land_;
    const Id alliance_;
    Random random_;
};

}  // namespace

void move_strongholds(Realm& realm, const Growth& growth, const FormerObjects& former, GrowthCounts& counts) {
    Kingdom& land = realm.home.kingdom;
    for (auto& [name, objects] : by_alliance(former)) {
        // Taken before the loop moves the objects away. A group exists only because something was
        // put into it, so it has a front.
        const Id alliance = objects.front().alliance;
        Search search(land, alliance);
        int moved = 0;
        for (MapObject& object : objects) {
            // Read now, because the object is moved from once it has a place, and the counting
            // below still needs its kind.
            const bool is_flag = object.kind == ObjectKind::flag;
            const auto place = search.find(object.kind);
            if (place) {
                object.put_at(*place);
                land.objects.put(std::move(object));
                ++moved;
            } else if (GameState* const builder = realm.player(object.built_by)) {
                // Nothing is paid when the realm no longer knows the builder.
                rules::add_res(*builder, is_flag ? cfg().flag_cost : cfg().fort_cost);
            }
            if (is_flag)
                ++(place ? counts.flags_moved : counts.flags_refund);
            else
                ++(place ? counts.forts_moved : counts.forts_refund);
        }
        realm.log_news(
            alliance,
            text::filled("%s: земля альянса перенесена к его городам — флагов и крепостей на новом "
                         "месте %d, не встали %d (стоимость возвращена строителю)",
                         growth.from_old_map ? "Королевство стало кольцевым" : "Королевство стало больше",
                         moved, static_cast<int>(objects.size()) - moved));
    }
}
