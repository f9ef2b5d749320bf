/*
 * Gives each player's city a cell on the new map and then a province around it. The players are
 * sorted once, and a Settling takes them in that order: it keeps the cell that corresponds to the
 * former one if it suits, and otherwise searches for another. The cells given out so far are
 * remembered by alliance, so each choice steers those of later allies. Provinces follow in a
 * second pass, so that no city is judged against what a province has added.
 */
#include "server/growth/cities.h"

#include "base/format.h"
#include "content/world.h"
#include "game/heroes/forces.h"
#include "kingdom/city_zone.h"
#include "kingdom/homes.h"
#include "kingdom/new_object.h"
#include "kingdom/obstacles.h"
#include "kingdom/province.h"
#include "server/keeper.h"

namespace {

/// The members of the largest alliances first, then those without one; of each the strongest first.
std::vector<GameState*> in_order(const Realm& realm) {
    std::unordered_map<Id, int> members;
    for (const GameState* const player : realm.players())
        if (!player->alliance.empty()) ++members[player->alliance];
    std::vector<GameState*> players(realm.players().begin(), realm.players().end());
    // The negative size puts large alliances first: groups of 5 and 3 and a loner give -5, -3 and
    // 0. The alliance's id keeps two groups of equal size from mixing, and the uid settles what is
    // still equal, so the order doesn't depend on how the realm lists its players.
    std::ranges::sort(players, {}, [&members](const GameState* player) {
        const int size = player->alliance.empty() ? 0 : members.at(player->alliance);
        return std::tuple(-size, player->alliance.text(), -rules::power(*player), player->uid.text());
    });
    return players;
}

class Settling {
  public:
    Settling(Realm& realm, const Growth& growth)
        : realm_(realm), land_(realm.home.kingdom), growth_(growth) {}

    /// Puts a player's city onto the map. Tells whether it has kept its place.
    bool put(GameState& player) {
        std::vector<Vec2> allies;
        if (!player.alliance.empty()) allies = allies_[player.alliance];
        // Scaled about the middle: from side 600 to 1200, a coordinate of 400 becomes 600 + (400 -
        // 300) * 2 = 800.
        Vec2 cell = growth_.moved(player.home_pos());
        const bool stays = suits(cell, player.race, allies);
        if (!stays) cell = find_place(player, allies);
        MapObject city = new_object::city(player.uid, player.race);
        city.put_at(cell);
        land_.objects.put(std::move(city));
        player.home_cell = cell;
        realm_.show_city(player);
        // Players without an alliance are gathered under the empty id, but the check above never
        // reads that list, so they don't draw each other.
        allies_[player.alliance].push_back(cell);
        ++count_;
        return stays;
    }

  private:
    /// Whether a city there stands as well as one for which a place was looked for.
    bool suits(Vec2 p, Race race, std::span<const Vec2> allies) const {
        constexpr double BANK = 4, TO_OTHERS = 5;
        const FillRules& rules = data().world.rings.fill;
        const Zones& zones = land_.terrain().zones;
        const Water& water = land_.terrain().water();
        if (zones.zone_of(p) != RING_I || zones.sector_of(p) != race) return false;
        if (water.river_dist(p, BANK) < BANK || !water.bridge_ok(p, obstacles::nav_r(ObjectKind::player)))
            return false;
        // The visit reaches home_gap around the cell. Within it another city blocks at any
        // distance below home_gap, other objects only when nearer than 5.
        const bool is_taken = land_.objects.visit(p, p, rules.home_gap, [&](const MapObject& other) {
            return other.at().distance(p) < (other.kind == ObjectKind::player ? rules.home_gap : TO_OTHERS);
        });
        if (is_taken || !home_zone_ok(land_.objects, p)) return false;
        const FieldMask* const forest = land_.forest();
        if (forest && !(forest->in_reach(p) && forest->rect_field(city_zone::city_rect(p)))) return false;
        // The first city of an alliance has nobody to be near and passes. A later one needs just
        // one placed ally within reach.
        const auto is_near = [&](Vec2 ally) { return ally.distance(p) <= rules.ally_r.to; };
        return allies.empty() || std::ranges::any_of(allies, is_near);
    }

    Vec2 find_place(const GameState& player, const std::vector<Vec2>& allies) const {
        constexpr int TRIES = 10;
        for (int i = 0; i < TRIES; ++i)
            if (const auto home = find_home(land_, {.seed = land_.seed() ^ hash_of(player.uid.text(), i),
                                                    .n_players = count_,
                                                    .race = player.race,
                                                    .near = allies}))
                return home->cell;
        // By now the realm has lost its former objects and some cities may be placed, so whoever
        // catches this must drop the realm.
        throw Keeper::Refused(text::filled(
            "dalvorn: перевод карты на %d отменён — на ней нет места для всех городов; база не тронута",
            growth_.to));
    }

    Realm& realm_;
    Kingdom& land_;
    const Growth& growth_;
    std::unordered_map<Id, std::vector<Vec2>> allies_;  ///< the cities of each alliance
    int count_ = 0;
};

}  // namespace

void settle_cities(Realm& realm, const Growth& growth, GrowthCounts& counts) {
    const std::vector<GameState*> players = in_order(realm);
    Settling settling(realm, growth);
    for (GameState* const player : players) ++(settling.put(*player) ? counts.kept : counts.moved);
    Kingdom& land = realm.home.kingdom;
    for (const GameState* const player : players)
        spawn::add_province(land, realm.spawn,
                            province(land, player->home_pos(), realm.city(player->uid)->id), player->uid,
                            realm.now());
}
