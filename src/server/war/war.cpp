#include "server/war/war.h"

#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "game/city/buildings.h"
#include "game/city/sight.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/progress/rewards.h"
#include "kingdom/homes.h"
#include "kingdom/new_object.h"
#include "kingdom/province.h"
#include "nav/city_edge.h"
#include "server/answers.h"
#include "server/war/standings.h"
#include "server/war/war_map.h"
#include "server/war/war_rewards.h"

namespace {

/// Keeps a city's place on the home map while it is away.
Id plot_of(const GameState& player) { return Id("plot_" + std::string(player.uid.text())); }

}  // namespace

// Cities.

WarMoveAnswer War::move_in(GameState& player) {
    const auto refused = [](std::string why) { return WarMoveAnswer{Reply::refused(std::move(why)), {}}; };
    if (!camps_.is_war()) return refused("Земли раздора открыты только во время войны");
    if (player.map_id == MapName::war) return refused("Город уже на землях раздора");
    if (rules::building_level(player, rules::TOWN_HALL) < war::MIN_TOWN_HALL)
        return refused(text::filled("Перенос города — с ратуши %d", war::MIN_TOWN_HALL));
    if (!player.marches.empty()) return refused("Сначала верните все отряды в город");
    const Id camp = camps_.offered_to(player);
    const auto place = war_map::city_place(realm_, camp);
    if (!place) return refused("На землях раздора пока нет места — попробуйте позже");

    WarState& season = camps_.season;
    // Whoever comes again finds what was put there before, unless he is the first of another camp. To look
    // for more room takes long.
    const bool has_land = season.members.contains(player.uid) && camps_.of(player) == camp;
    if (!player.alliance.empty() && !season.camps.contains(player.alliance))
        camps_.swear(player.alliance, player.alliance_tag, camp);
    season.homes[player.uid] = player.home_pos();
    season.members[player.uid] = true;
    MapObject plot{.id = plot_of(player), .kind = ObjectKind::plot};
    plot.put_at(player.home_pos());
    player.fog_back = std::exchange(player.fog, {});
    move_city(player, MapName::war, *place);
    realm_.home.kingdom.objects.put(std::move(plot));

    Kingdom& land = realm_.war->kingdom;
    if (!has_land)
        spawn::add_province(land, realm_.spawn, province(land, *place, realm_.city(player.uid)->id),
                            player.uid, realm_.now());
    rules::reveal_home(player);
    for (const ObjectKind kind : {ObjectKind::shrine, ObjectKind::fort})
        for (const MapObject* const site : land.objects.of(kind)) rules::reveal(player, site->at(), 6);
    camps_.log(text::filled("%s перенёс город на земли раздора", player.pname));
    realm_.moved(player.uid, false);
    return {
        Reply::done(text::filled("Город перенесён на земли раздора, к лагерю «%s»", war::camp(camp)->name)),
        camp};
}

Reply War::move_home(GameState& player) {
    if (player.map_id != MapName::war) return Reply::refused("Город и так дома");
    if (!player.marches.empty()) return Reply::refused("Сначала верните все отряды в город");
    bring_home(player);
    return Reply::done("Город вернулся в родное королевство");
}

void War::bring_home(GameState& player) {
    if (player.map_id != MapName::war) return;
    player.marches.clear();
    const Vec2* const known = camps_.season.homes.find(player.uid);
    Vec2 cell = known ? *known : player.home_pos();
    if (!known)
        if (const auto found =
                cities_.find_place(player, new_object::city(player.uid, player.race), realm_.now()))
            cell = *found;
    realm_.home.kingdom.objects.remove(plot_of(player));
    player.fog = std::exchange(player.fog_back, {});
    move_city(player, MapName::home, cell);
    rules::fog_fit(player);
    rules::reveal_home(player);
    realm_.moved(player.uid, false);
}

void War::break_off(const std::string& /*why*/) {
    for (GameState* const player : realm_.players()) bring_home(*player);
}

/// Whoever was in the city, or on his way to it, goes home.
void War::move_city(GameState& player, MapName map, Vec2 cell) {
    cities_.clear_out(player, realm_.now());
    const MapObject* const known = realm_.city(player.uid);
    MapObject city = known ? *known : new_object::city(player.uid, player.race);
    realm_.land_of(player).kingdom.objects.remove(city.id);
    city.put_at(cell);
    player.map_id = map;
    player.home_cell = cell;
    player.flags.clear();
    ++player.fog_v;
    if (map == MapName::war) war_map::make_room(realm_.war->kingdom, cell);
    realm_.land_of(player).kingdom.objects.put(std::move(city));
    realm_.settle(player);
    player.touch();
}

bool War::swear(const GameState& player, Id camp) {
    if (player.alliance.empty() || !war::camp(camp) || camps_.season.number < 0) return false;
    camps_.swear(player.alliance, player.alliance_tag, camp);
    return true;
}

void War::rivals_march_at(std::int64_t t) {
    for (auto& [camp, next] : camps_.season.next_march) next = t;
}

// Seasons.

void War::second(std::int64_t t) {
    const WarSeason now = war::season_at(t);
    const WarState& season = camps_.season;
    if (now.number < season.number) return;  // the clock went back
    const bool has_ended =
        season.number >= 0 && !season.is_over && (now.number > season.number || now.phase == WarPhase::end);
    if (has_ended) finish(t);
    if (now.number > season.number && now.phase != WarPhase::end) begin_season(now, t);
    if (!camps_.is_war()) return;
    count_holdings(t);
    rivals_.second(t);
}

void War::begin_season(const WarSeason& now, std::int64_t t) {
    constexpr std::int64_t FACTOR = 13, FIRST = 7001, STEP = 97;
    const std::int64_t seed = realm_.record.seed * FACTOR + FIRST + now.number * STEP;
    realm_.war = war_map::land(seed);
    war_map::found(realm_.war->kingdom, t);
    camps_.season = {.number = now.number, .seed = seed};
    for (const war::Camp& camp : war::camps()) camps_.season.score[camp.id] = 0;
    counted_at_ = 0;
    rivals_.get_ready(t);
    camps_.share_bonuses();
    logs::info("war: сезон {}, карта {}, святилищ {}", now.number + 1, seed, war::places().size());
}

/// Each minute, whoever holds a holy place gains its level; but not in an outage, when nobody could take it.
void War::count_holdings(std::int64_t t) {
    constexpr std::int64_t MINUTE = 60;
    if (t - counted_at_ < MINUTE) return;
    const std::int64_t minutes = counted_at_ == 0 ? 1 : (t - counted_at_) / MINUTE;
    counted_at_ = t;
    if (realm_.outage.covers(t, t + 1)) return camps_.share_bonuses();
    for (const MapObject* const shrine : realm_.war->kingdom.objects.of(ObjectKind::shrine)) {
        if (shrine->owner == war::nobody()) continue;
        camps_.score(shrine->owner, shrine->level * minutes);
        camps_.score_alliance(shrine->alliance, shrine->level * minutes);
    }
    camps_.share_bonuses();
}

void War::finish(std::int64_t t) {
    clear_field(t);
    camps_.season.is_over = true;
    camps_.season.marches.clear();
    std::vector<Id> shrines;
    for (const MapObject* const shrine : realm_.war->kingdom.objects.of(ObjectKind::shrine))
        shrines.push_back(shrine->id);
    for (GameState* const player : realm_.players()) {
        for (const Id shrine : shrines)
            if (camps_.shrine(shrine)->donors.contains(player->uid))
                garrisons::take_back(realm_, *player, shrine);
        bring_home(*player);
    }
    give_rewards();
    camps_.share_bonuses();
}

/// Armies that are still out are lost. Those at their own wall get in.
void War::clear_field(std::int64_t t) {
    rallies_.cancel_on(MapName::war, t, "Война королевств окончена — сбор распущен");
    for (GameState* const player : realm_.players()) {
        if (player->map_id != MapName::war || player->marches.empty()) continue;
        for (March& march : player->marches) {
            const Vec2 place = rules::march_pos(*player, march, static_cast<double>(t));
            if (march.phase == MarchPhase::back && city_edge::in_city_edge(place, player->home_pos(), 0.1))
                march.back_end = t;
        }
        player->touch();
        realm_.catch_up(*player);
    }
    for (GameState* const player : realm_.players()) {
        if (player->map_id != MapName::war || player->marches.empty()) continue;
        double lost = 0;
        for (const March& march : std::exchange(player->marches, {})) lost += army_size(march.troops);
        player->touch();
        if (lost > 0)
            realm_.alert(player->uid,
                         text::filled("Война королевств окончена: %s бойцов не вернулись в город и потеряны",
                                      text::fmt(lost)));
    }
}

void War::give_rewards() {
    const WarState& season = camps_.season;
    const auto camps = standings::camps(season);
    const auto alliances = standings::alliances(season);
    const auto best = standings::players(season, war_rewards::of_players().size());

    for (GameState* const player : realm_.players()) {
        const Id uid = player->uid;
        if (season.points.get(uid) > 0 || season.members.contains(uid)) {
            const auto own = std::ranges::find(camps, camps_.of(*player), &war::Camp::id);
            const auto place = static_cast<std::size_t>(own - camps.begin());
            const std::string given = rules::give_reward(*player, war_rewards::of_camps().at(place));
            realm_.alert(uid, text::filled("Война королевств окончена: лагерь «%s» на %d-м месте — %s",
                                           (*own)->name, place + 1, given));
            player->touch();
        }
        const auto own = std::ranges::find(alliances, player->alliance, &standings::Alliance::id);
        const auto place = static_cast<std::size_t>(own - alliances.begin());
        if (own == alliances.end() || place >= war_rewards::of_alliances().size()) continue;
        const std::string given = rules::give_reward(*player, war_rewards::of_alliances()[place]);
        realm_.alert(uid, text::filled("Война королевств: альянс [%s] %d-й среди альянсов — %s",
                                       player->alliance_tag, place + 1, given));
        player->touch();
    }
    for (std::size_t place = 0; place < best.size(); ++place) {
        GameState* const player = realm_.player(best[place].uid);
        if (!player) continue;
        const std::string given = rules::give_reward(*player, war_rewards::of_players()[place]);
        realm_.alert(player->uid, text::filled("Война королевств: вы %d-й по очкам — %s", place + 1, given));
        player->touch();
    }
    camps_.last = standings::result(realm_, season);
    std::vector<std::string> places;
    for (const war::Camp* const camp : camps) places.emplace_back(camp->id.text());
    logs::info("war: сезон {} окончен, места {}", season.number + 1, text::join(places, ", "));
}

// What is told of it.

WarView War::view(const GameState& player) const { return news_.view(player); }

void War::show_season(const GameState& player, LiveView& view) const { view.war = news_.view(player); }

void War::offer(Answers& answers) {
    answers.offer(request::war, [this](const GameState& player) { return view(player); });
    answers.offer(request::war_move, [this](GameState& player) { return move_in(player); });
    answers.offer(request::war_home, [this](GameState& player) { return move_home(player); });
    answers.offer(request::war_reinforce, [this](GameState& player, Id shrine, const Army& army) {
        return shrines_.reinforce(player, shrine, army);
    });
}

namespace {

struct WarStatus {
    WarPhase phase = WarPhase::prep;
    OrderedMap<Id, std::int64_t> score;
    OrderedMap<Id, int> shrines;  ///< by owner
    std::size_t on_map = 0, marches = 0, camps = 0;

    static constexpr Fields fields{
        field("phase", &WarStatus::phase),        field("score", &WarStatus::score),
        field("shrines", &WarStatus::shrines),    field("on_map", &WarStatus::on_map),
        field("ai_marches", &WarStatus::marches), field("camps", &WarStatus::camps)};
};

}  // namespace

json::Raw War::status() const {
    const WarState& season = camps_.season;
    if (season.number < 0) return {"{}"};
    WarStatus status{.phase = war::season_at(realm_.now()).phase,
                     .score = season.score,
                     .on_map = season.members.size(),
                     .marches = season.marches.size(),
                     .camps = season.camps.size()};
    for (const MapObject* const shrine : realm_.war->kingdom.objects.of(ObjectKind::shrine))
        ++status.shrines[shrine->owner];
    return {json::text(status)};
}
