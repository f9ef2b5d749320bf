#include "server/war/camps.h"

#include "base/format.h"
#include "base/log.h"
#include "server/war/war_map.h"

namespace {

/// All that is stored of the war. Its map is that of the season.
struct Stored {
    WarState season;
    json::Raw objects{"[]"};
    WarResult last;

    static constexpr Fields fields{field("season", &Stored::season, required),
                                   field("objs", &Stored::objects), field("last", &Stored::last)};
};

}  // namespace

json::Raw Camps::stored() const {
    Stored all{.season = season, .last = last};
    if (realm_.war) all.objects.text = json::text(realm_.war->kingdom.objects, Form::store);
    return {json::text(all, Form::store)};
}

std::optional<json::Fault> Camps::take(std::string_view stored) {
    constexpr json::Rules AS_STORED{.form = Form::store};
    Stored all;
    if (auto fault = json::parse(stored, all, AS_STORED)) return fault;
    season = std::move(all.season);
    last = std::move(all.last);
    if (season.number < 0) return std::nullopt;
    realm_.war = war_map::land(season.seed);
    return json::parse(all.objects.text, realm_.war->kingdom.objects, AS_STORED);
}

bool Camps::is_war() const {
    const WarSeason now = war::season_at(realm_.now());
    return realm_.war && !season.is_over && now.number == season.number && now.phase == WarPhase::war;
}

const MapObject* Camps::shrine(Id id) const {
    const MapObject* const found = realm_.war ? realm_.war->kingdom.objects.find(id) : nullptr;
    return found && found->kind == ObjectKind::shrine ? found : nullptr;
}

Id Camps::of(const GameState& player) const {
    const Id* const sworn = player.alliance.empty() ? nullptr : season.camps.find(player.alliance);
    return sworn ? *sworn : war::camps().front().id;
}

Id Camps::offered_to(const GameState& player) const {
    if (player.alliance.empty() || season.camps.contains(player.alliance)) return of(player);
    const auto sworn = [this](const war::Camp& camp) {
        return std::ranges::count_if(season.camps, [&](const auto& each) { return each.second == camp.id; });
    };
    return std::ranges::min_element(war::camps(), {}, sworn)->id;
}

void Camps::swear(Id alliance, const std::string& tag, Id camp) {
    season.camps[alliance] = camp;
    season.tags[alliance] = tag;
    log(text::filled("Альянс [%s] присягнул лагерю «%s»", tag, war::camp(camp)->name));
    share_bonuses();
}

std::vector<GameState*> Camps::members(Id camp) const {
    std::vector<GameState*> members;
    for (GameState* const player : realm_.players())
        if (of(*player) == camp) members.push_back(player);
    return members;
}

void Camps::alert(Id camp, const std::string& text) const {
    for (const GameState* const player : members(camp))
        realm_.alert({player->uid, text, realm_.now() + DAY_S});
}

void Camps::log(std::string text) {
    constexpr std::size_t MOST = 30;
    logs::info("war: {}", text);
    season.log.insert(season.log.begin(), {realm_.now(), std::move(text)});
    if (season.log.size() > MOST) season.log.resize(MOST);
    ++version;
}

void Camps::score(Id camp, std::int64_t points) {
    season.score[camp] += points;
    ++version;
}

void Camps::score_alliance(Id alliance, std::int64_t points) {
    if (alliance.empty() || points == 0) return;
    season.alliance_points[alliance] += points;
    ++version;
}

void Camps::score_player(Id uid, std::int64_t points) {
    if (points == 0) return;
    season.points[uid] += points;
    ++version;
}

Bonuses Camps::bonuses(Id camp) const {
    constexpr double PARTS = 1000;
    Bonuses sum;
    if (!realm_.war) return sum;
    for (const MapObject* const shrine : realm_.war->kingdom.objects.of(ObjectKind::shrine))
        if (shrine->owner == camp)
            for (const auto& [bonus, share] : shrine->bonus) sum[bonus] += share;
    for (auto& [bonus, share] : sum) share = math::round(share * PARTS) / PARTS;
    return sum;
}

void Camps::share_bonuses() {
    bonuses_.clear();
    if (is_war())
        for (const war::Camp& camp : war::camps()) bonuses_[camp.id] = bonuses(camp.id);
    for (GameState* const player : realm_.players()) changed(*player, realm_.now());
    ++version;
}

/// Who has been told of his camp's bonuses needs no saving for them: the next start shares them again.
void Camps::changed(GameState& player, std::int64_t /*t*/) {
    static const Bonuses NONE;
    const Id camp = of(player);
    const Bonuses* const known = bonuses_.find(camp);
    const Bonuses& bonuses = known ? *known : NONE;
    if (player.war_camp == camp && player.war_buffs == bonuses) return;
    player.war_camp = camp;
    player.war_buffs = bonuses;
    realm_.unsent.add(player.uid);
}
