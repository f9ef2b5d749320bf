/*
 * Empties the map of armies in three steps: shares in garrisons go back to their donors, marches
 * are dissolved into their owners' cities, and then each service breaks off what it is doing. It
 * has to run while the former objects are still on the map.
 */
#include "server/growth/homecoming.h"

#include "game/city/resources.h"
#include "game/city/troops.h"
#include "game/march/gathering.h"
#include "game/march/squads.h"
#include "server/services/garrisons.h"

namespace {

constexpr const char* WHY = "Королевство перестраивается — войска вернулись в город";

void empty_garrisons(Realm& realm, GrowthCounts& counts) {
    // The pairs are collected first, so that taking a share back can't disturb the objects and
    // donors being walked over. The war land is optional, and a donor whom the realm doesn't know
    // is skipped.
    std::vector<std::pair<Id, Id>> shares;  // the garrison, and whose soldiers it has
    for (const Land* const land : {&realm.home, realm.war.get()})
        if (land)
            for (const MapObject& object : land->kingdom.objects)
                for (const auto& [uid, army] : object.donors) shares.emplace_back(object.id, uid);
    for (const auto& [object, uid] : shares) {
        GameState* const donor = realm.player(uid);
        if (!donor) continue;
        garrisons::take_back(realm, *donor, object);
        ++counts.garrisons;
    }
}

/// A cart that turns back for want of a road pays no tax.
const Resources& load_of(const March& march) {
    return march.kind == MarchKind::cart && !march.cargo.empty() ? march.gross : march.cargo;
}

void take_in_marches(GameState& player, std::int64_t t, GrowthCounts& counts) {
    for (March& march : player.marches) {
        // Gathering is stopped first, as it gets the march itself; troops and load are read from
        // what it leaves.
        rules::stop_gather(player, march, t);
        rules::add_to(player.troops, rules::own_troops(player, march));
        rules::add_res(player, load_of(march));
        ++counts.marches;
        counts.rallies += march.kind == MarchKind::rally || march.kind == MarchKind::rally_go;
    }
    player.marches.clear();
    player.incoming.clear();
    player.reinf_in.clear();
    player.touch();
}

}  // namespace

void bring_all_home(Realm& realm, GrowthCounts& counts) {
    const auto are_at_war = [&realm] {
        return static_cast<int>(std::ranges::count(realm.players(), MapName::war, &GameState::map_id));
    };
    // Counted before and after: if 7 players were on the war map and 0 remain, 7 have come home.
    const int at_war = are_at_war();
    empty_garrisons(realm, counts);
    for (GameState* const player : realm.players()) take_in_marches(*player, realm.now(), counts);
    for (const auto& service : realm.services()) service->break_off(WHY);
    counts.from_war = at_war - are_at_war();
}
