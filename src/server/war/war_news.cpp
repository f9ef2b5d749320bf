/*
 * Puts together what one player is told of the war, from parts kept for everybody, for each camp
 * and for each alliance. A view starts with renew(), which drops all these parts when the second
 * or the version of the camps has changed. The player's view is then a copy of the common one,
 * with the parts of his camp and alliance and his own numbers filled in. Camp and alliance parts
 * are made when first asked for and count on the common part being fresh. Const methods write to
 * this store, so two threads must not ask for views at the same time.
 */
#include "server/war/war_news.h"

#include "game/city/buildings.h"
#include "game/city/troops.h"
#include "server/war/shrines.h"
#include "server/war/war_rewards.h"

namespace {

// Asks the player, in Russian, to download a newer client from the server's page.
constexpr const char* FOR_OLD_CLIENTS =
    "Война королевств идёт: святилища, перенос города и гарнизоны — в версии 1.4, скачайте её на странице "
    "сервера.";

std::string name_of_player(const Realm& realm, Id uid) {
    const GameState* const player = realm.player(uid);
    return player ? player->pname : "?";
}

// The second when an army arrives at this shrine; 0 when none is on its way.
std::int64_t next_attack(const WarState& season, Id shrine) {
    std::int64_t at = 0;
    for (const RivalMarch& march : season.marches)
        if (march.target == shrine) at = march.arrive;
    return at;
}

WarView::Shrine view_of(const Realm& realm, const WarState& season, const MapObject& shrine) {
    WarView::Shrine view{.id = shrine.id,
                         .name = shrine.name,
                         .level = shrine.level,
                         .owner = shrine.owner,
                         .owner_name = holder_text(shrine),
                         .holder_tag = shrine.holder_tag,
                         .alliance = shrine.alliance,
                         .bonus_text = shrine.bonus_text,
                         .garrison = rules::troops_total(shrine.garrison),
                         .threat = next_attack(season, shrine.id),
                         .x = shrine.x,
                         .y = shrine.y};
    std::vector<DonorView> donors;
    for (const auto& [uid, count] : garrisons::shares(shrine))
        donors.push_back({name_of_player(realm, uid), count});
    // The greatest share first; a stable sort leaves equal shares in the order they came in.
    std::ranges::stable_sort(donors, std::greater(), &DonorView::n);
    view.donors = std::move(donors);
    return view;
}

}  // namespace

void WarNews::renew() const {
    constexpr std::size_t LINES = 8, BEST = 10;
    // The version is needed beside the second: a change in the camps shows at once, even when
    // somebody has already asked in this second.
    if (common_.second == realm_.now() && common_.version == camps_.version) return;
    // This also empties the lists of camps, alliances and best players, since members not named
    // here go back to their defaults.
    common_ = {.second = realm_.now(), .version = camps_.version};
    const WarSeason now = war::season_at(realm_.now());
    std::vector<NewsLine> log = camps_.season.log;
    // The log has its newest lines first, so of 12 lines the 4 oldest go.
    if (log.size() > LINES) log.resize(LINES);
    const auto& rewards = war_rewards::of_camps();
    std::vector<WarView::Shrine> shrines;
    // Without a war map the list of shrines stays empty.
    if (realm_.war)
        for (const MapObject* const shrine : realm_.war->kingdom.objects.of(ObjectKind::shrine))
            shrines.push_back(view_of(realm_, camps_.season, *shrine));
    common_.for_all = {.text = FOR_OLD_CLIENTS,
                       .open = now.phase == WarPhase::war,
                       .phase = now.phase,
                       .season = static_cast<int>(now.number) + 1,
                       .war_start = now.war_start,
                       .war_end = now.war_end,
                       .last = camps_.last,
                       .shrines = std::move(shrines),
                       .log = std::move(log),
                       .min_town_hall = war::MIN_TOWN_HALL,
                       .rewards = std::vector(rewards.begin(), rewards.end())};
    // Has to be filled before best_for() reads it. The empty uid on the next line gives the list
    // in which no row is marked as the reader's own.
    common_.best = standings::players(camps_.season, BEST);
    common_.for_all.top = best_for({});
}

// Needs view.camp to be set, and to be a camp that exists. Only the first player of a camp to ask
// has the list built; the others get the same one.
void WarNews::tell_of_camp(WarView& view) const {
    const auto [place, is_new] = common_.camps.try_emplace(view.camp);
    WarView& known = place->second;
    if (is_new) {
        std::vector<WarView::Camp> camps;
        for (const war::Camp* const camp : standings::camps(camps_.season)) {
            // Counts in the common list, so renew() must have run. The altar counts as well, being
            // an object of the same kind.
            const auto held = std::ranges::count(common_.for_all.shrines, camp->id, &WarView::Shrine::owner);
            camps.push_back({.id = camp->id,
                             .name = camp->name,
                             .tag = camp->tag,
                             .race = camp->race,
                             .score = camps_.season.score.get(camp->id),
                             .shrines = static_cast<int>(held),
                             .me = camp->id == view.camp,
                             .alliances = standings::tags(camps_.season, camp->id)});
        }
        known.kingdoms = std::move(camps);
        known.buffs = camps_.bonuses(view.camp);
    }
    view.camp_name = war::camp(view.camp)->name;
    view.kingdoms = known.kingdoms;
    view.buffs = known.buffs;
}

void WarNews::tell_of_alliance(WarView& view, Id own) const {
    constexpr std::size_t MOST = 10;
    // Lists are kept by alliance because `me` marks a different row for each. Players without an
    // alliance share the one under the empty id.
    const auto [place, is_new] = common_.alliances.try_emplace(own);
    if (is_new) {
        std::vector<WarView::Alliance> best;
        for (const standings::Alliance& each : standings::alliances(camps_.season)) {
            if (best.size() == MOST) break;
            best.push_back({.tag = each.tag,
                            .pts = each.points,
                            .camp = each.camp->id,
                            .camp_name = each.camp->name,
                            .me = each.id == own});
        }
        place->second = std::move(best);
    }
    view.alliances = place->second;
    // Without an alliance, `sworn` and `alliance_points` keep their defaults.
    if (own.empty()) return;
    view.sworn = camps_.season.camps.contains(own);
    // Told apart from the list, which ends after ten and may not have this alliance in it.
    view.alliance_points = camps_.season.alliance_points.get(own);
}

SharedList<TopRow> WarNews::best_for(Id uid) const {
    std::vector<TopRow> rows;
    for (const standings::Player& each : common_.best)
        rows.push_back({.name = name_of_player(realm_, each.uid), .pts = each.points, .me = each.uid == uid});
    return rows;
}

SharedList<WarView::Shrine> WarNews::shrines_for(Id uid) const {
    std::vector<WarView::Shrine> own;
    for (std::size_t i = 0; i < common_.for_all.shrines.size(); ++i) {
        const Army* const share = camps_.shrine(common_.for_all.shrines[i].id)->donors.find(uid);
        if (!share) continue;
        // The shared list is copied only at the first shrine where the player has troops. With 300
        // men in the second shrine alone, i = 0 is passed over, i = 1 copies the whole list and
        // sets own[1].mine to 300. Indexes stay the same in both lists.
        if (own.empty()) own = common_.for_all.shrines;
        own[i].mine = rules::troops_total(*share);
    }
    // Still empty means that no share was found, and the common list is handed out without a copy.
    return own.empty() ? common_.for_all.shrines : SharedList(std::move(own));
}

WarView WarNews::view(const GameState& player) const {
    renew();
    WarView view = common_.for_all;
    // Must come before tell_of_camp(), which looks up its part by this id.
    view.camp = camps_.of(player);
    tell_of_camp(view);
    tell_of_alliance(view, player.alliance);
    view.shrines = shrines_for(player.uid);
    view.pts = camps_.season.points.get(player.uid);
    // Only those among the best need a list of their own with their row marked; all others keep
    // the common one.
    if (std::ranges::count(common_.best, player.uid, &standings::Player::uid) > 0)
        view.top = best_for(player.uid);
    view.on_map = player.map_id == MapName::war;
    view.town_hall = rules::building_level(player, rules::TOWN_HALL);
    return view;
}
