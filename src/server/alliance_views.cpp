#include "server/alliance_views.h"

#include "base/digest.h"
#include "content/game.h"
#include "game/city/buildings.h"
#include "game/city/troops.h"
#include "game/defence/assault.h"

namespace {

/// Buildings of an ally with which the player could still help.
int can_help_with(const GameState& ally, Id uid) {
    const int most = data().game.kingdom.help_max;
    return static_cast<int>(std::ranges::count_if(ally.build_queue, [&](const BuildEntry& entry) {
        return entry.help_ask && entry.helps < most && std::ranges::count(entry.helpers, uid) == 0;
    }));
}

}  // namespace

std::optional<Written<AllianceView>> AllianceViews::news(const GameState& player, Client::Alliance& known,
                                                         Version told) {
    AllianceView own;
    std::string digest;
    if (!player.alliance.empty()) {
        own.id = player.alliance;
        digest = common(player.alliance).digest;
        add_own(own, player);
    }
    std::string now = digest + json::text(own, Form::wire);
    if (now == known.signature) return std::nullopt;
    const bool is_other = std::exchange(known, {player.alliance, std::move(now)}).id != player.alliance;
    if (player.alliance.empty()) return Written<AllianceView>(own);
    AllianceView view = common(player.alliance).since(is_other ? 0 : told);
    add_own(view, player);
    return Written<AllianceView>(view);
}

const AllianceViews::Common& AllianceViews::common(Id alliance) {
    Common& common = common_[alliance];
    if (!std::exchange(common.is_current, true)) common.take(all_see(alliance), version_);
    return common;
}

void AllianceViews::Common::take(AllianceView now, Version version) {
    using Member = AllianceView::Member;
    if (!std::ranges::equal(now.members, view.members, {}, &Member::uid, &Member::uid)) {
        list = version;
        members.assign(now.members.size(), version);
    } else {
        for (std::size_t i = 0; i < members.size(); ++i)
            if (now.members[i] != view.members[i]) members[i] = version;
    }
    if (now.war_log != view.war_log) log = version;
    view = std::move(now);
    digest = digest::md5(json::text(view, Form::wire));
}

/// All of it for one who knows nothing, or whose list of members is another.
AllianceView AllianceViews::Common::since(Version told) const {
    if (told < list) return view;
    AllianceView news = view;
    news.is_part = true;
    news.members.clear();
    for (std::size_t i = 0; i < members.size(); ++i)
        if (members[i] > told) news.members.push_back(view.members[i]);
    if (log <= told) news.war_log.clear();
    return news;
}

AllianceView AllianceViews::all_see(Id alliance) const {
    constexpr std::size_t MOST_NEWS = 15;
    AllianceView view{.id = alliance};
    for (const GameState* const player : realm_.members(alliance)) {
        view.tag = player->alliance_tag;
        view.members.push_back(member(*player));
    }
    add_land(view);
    if (const auto* const log = realm_.alliance_log.find(alliance))
        view.war_log.assign(log->begin(),
                            log->begin() + static_cast<std::ptrdiff_t>(std::min(MOST_NEWS, log->size())));
    return view;
}

AllianceView::Member AllianceViews::member(const GameState& player) const {
    const MapObject* const city = realm_.city(player.uid);
    const Vec2 home = player.home_pos();
    return {.uid = player.uid,
            .name = player.pname,
            .power = city ? math::to_int<std::int64_t>(city->power) : 0,
            .level = rules::building_level(player, rules::TOWN_HALL),
            .race = player.race,
            .map = player.map_id,
            .x = home.x,
            .y = home.y,
            .online = is_online_(player.uid),
            .room = realm_.reinforce_room(player.uid),
            .cap = rules::embassy_cap(player)};
}

/// The fort, and flags that somebody has damaged.
void AllianceViews::add_land(AllianceView& view) const {
    const MapObjects& objects = realm_.home.kingdom.objects;
    for (const MapObject* const flag : objects.of(ObjectKind::flag))
        if (flag->alliance == view.id && flag->durability < flag->durability_max)
            view.flags_hit.push_back({flag->x, flag->y, math::to_int<std::int64_t>(flag->durability),
                                      math::to_int<std::int64_t>(flag->durability_max)});
    for (const MapObject* const fort : objects.of(ObjectKind::afort)) {
        if (fort->alliance != view.id) continue;
        view.fort = {.id = fort->id,
                     .x = fort->x,
                     .y = fort->y,
                     .durability = math::to_int<std::int64_t>(fort->durability),
                     .durability_max = math::to_int<std::int64_t>(fort->durability_max),
                     .built_at = fort->built_at,
                     .garrison = rules::troops_total(fort->garrison),
                     .guard = rules::troops_total(data().game.kingdom.fort_guard)};
        for (const auto& [uid, army] : fort->donors) {
            const GameState* const donor = realm_.player(uid);
            view.fort->donors.push_back({donor ? donor->pname : "?", rules::troops_total(army)});
        }
    }
}

/// What depends on who looks.
void AllianceViews::add_own(AllianceView& view, const GameState& player) const {
    for (const GameState* const ally : realm_.members(player.alliance))
        if (ally != &player) view.help += can_help_with(*ally, player.uid);
    if (view.fort)
        if (const MapObject* const fort = realm_.object(view.fort->id))
            view.fort->mine = rules::troops_total(fort->donors.get(player.uid));
    for (const auto& service : realm_.services()) service->show(player, view);
}
