#include "server/war/rival_marches.h"

#include "base/format.h"
#include "base/random.h"
#include "game/city/troops.h"
#include "game/defence/raids.h"
#include "nav/router.h"
#include "server/war/war_map.h"

namespace {

constexpr std::int64_t MINUTE = 60;

/// All but the first, which is that of the players.
auto rivals() { return std::span(war::camps()).subspan(1); }

}  // namespace

void RivalMarches::get_ready(std::int64_t t) {
    constexpr std::int64_t FIRST = 1800, APART = 5400;
    for (std::int64_t after = FIRST; const war::Camp& camp : rivals()) {
        camps_.season.next_march[camp.id] = t + after;
        after += APART;
    }
}

void RivalMarches::second(std::int64_t t) {
    for (const war::Camp& camp : rivals())
        if (camps_.season.next_march[camp.id] <= t) send(camp, t);
    std::vector<RivalMarch>& marches = camps_.season.marches;
    const auto arrives = [t](const RivalMarch& march) { return march.arrive <= t; };
    if (std::ranges::none_of(marches, arrives)) return;
    std::vector<RivalMarch> there;
    std::ranges::copy_if(marches, std::back_inserter(there), arrives);
    std::erase_if(marches, arrives);
    for (const RivalMarch& march : there) shrines_.meet(march, t);
}

/// First what players hold, then what nobody does, and the nearest of these.
const MapObject* RivalMarches::choose_target(const MapObject& fort) const {
    constexpr double PRIORITY = 1000;
    const auto& places = realm_.war->kingdom.objects.of(ObjectKind::shrine);
    const MapObject* best = nullptr;
    double least = std::numeric_limits<double>::max();
    for (const MapObject* const shrine : places) {
        const bool is_aimed_at = std::ranges::any_of(camps_.season.marches, [&](const RivalMarch& march) {
            return march.camp == fort.owner && march.target == shrine->id;
        });
        if (shrine->owner == fort.owner || is_aimed_at) continue;
        const bool is_players = shrine->owner == war::camps().front().id || !shrine->alliance.empty();
        const int order = is_players ? 0 : shrine->owner == war::nobody() ? 1 : 2;
        const double cost = order * PRIORITY + fort.at().distance(shrine->at());
        if (cost >= least) continue;
        least = cost;
        best = shrine;
    }
    return best;
}

std::vector<Vec2> RivalMarches::way(const MapObject& fort, const MapObject& shrine, std::int64_t t) {
    realm_.war->grid.follow(t);
    const Traveller nobody;
    Router router(realm_.war->grid, nobody, t);
    const std::array free{fort.id, shrine.id};
    return router.edge_path_to(router.march_route(fort.at(), shrine.at(), free), shrine).points;
}

void RivalMarches::send(const war::Camp& camp, std::int64_t t) {
    constexpr std::int64_t PERIOD = 10800, SHORTEST = 60, WEEK = 7 * DAY_S;
    constexpr int SPREAD = 1800;
    Random luck(hash_of(camp.id.text(), realm_.war->kingdom.seed(), t));
    camps_.season.next_march[camp.id] = t + PERIOD + luck.whole(-SPREAD, SPREAD);
    const MapObject* const fort = war_map::fort(realm_.war->kingdom, camp.id);
    const MapObject* const target = fort ? choose_target(*fort) : nullptr;
    if (!target) return;
    const std::int64_t weeks = (t - war::season_at(t).war_start) / WEEK;
    const Army army = war::rival_army(target->level, static_cast<int>(weeks));
    std::vector<Vec2> path = way(*fort, *target, t);
    const double minutes = geometry::length(path) / rules::ai_speed(army);
    const std::int64_t walk = std::max(SHORTEST, math::to_int<std::int64_t>(minutes * MINUTE));
    camps_.season.marches.push_back({.id = realm_.new_id("wa"),
                                     .camp = camp.id,
                                     .target = target->id,
                                     .army = army,
                                     .from = fort->at(),
                                     .to = target->at(),
                                     .start = t,
                                     .arrive = t + walk,
                                     .path = std::move(path)});
    camps_.log(text::filled("Королевство «%s» идёт на «%s»", camp.name, target->name));
    if (target->owner != war::nobody())
        camps_.alert(target->owner,
                     text::filled("Война королевств: королевство «%s» идёт на «%s», дойдёт через %d мин",
                                  camp.name, target->name, std::max<std::int64_t>(1, walk / MINUTE)));
}

std::vector<OtherMarch> RivalMarches::seen() const {
    std::vector<OtherMarch> seen;
    for (const RivalMarch& march : camps_.season.marches) {
        const war::Camp& camp = *war::camp(march.camp);
        seen.push_back({.map = MapName::war,
                        .uid = Id("ai_" + std::string(camp.id.text())),
                        .war_ai = true,
                        .id = march.id,
                        .race = camp.race,
                        .name = camp.name,
                        .tag = camp.tag,
                        .count = rules::troops_total(march.army),
                        .target = march.target,
                        .from = march.from,
                        .to = march.to,
                        .path = march.path,
                        .start = march.start,
                        .arrive = march.arrive});
    }
    return seen;
}
