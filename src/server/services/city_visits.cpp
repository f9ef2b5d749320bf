#include "server/services/city_visits.h"

#include "base/format.h"
#include "game/defence/assault.h"
#include "game/defence/scouting.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "server/services/garrisons.h"

namespace {

void attack(Realm& realm, GameState& attacker, Id march, GameState& owner, std::int64_t t) {
    if (rules::pvp_battle(attacker, march, owner, t))
        realm.warn(
            {owner.uid, text::filled("На ваш город напал %s — смотрите отчёт", attacker.pname), t + DAY_S});
}

void scout(Realm& realm, GameState& player, Id id, GameState& owner, std::int64_t t) {
    const Id city = rules::march_by_id(player, id)->target.object;
    const Vec2 at = owner.home_pos();
    rules::start_return(player, *rules::march_by_id(player, id), t);
    player.touch();
    if (t < owner.shield_until) {
        rules::add_report(player, {.kind = ReportKind::scout_fail,
                                   .side = ReportSide::attack,
                                   .title = text::filled("Разведка не удалась: %s", owner.pname),
                                   .time = t,
                                   .target = owner.pname,
                                   .extra = {"У города щит — разведчики вернулись ни с чем"}});
        return;
    }
    rules::add_scout_report(player, city, at, rules::scout_view(owner, rules::scout_acc(player), t), t);
    std::string title = text::filled("Ваш город разведал %s", player.pname);
    rules::add_report(owner, {.kind = ReportKind::scouted,
                              .side = ReportSide::scouted,
                              .title = title,
                              .time = t,
                              .target = player.pname,
                              .extra = {text::filled("Разведчики %s увидели ваши ресурсы, войска и стены",
                                                     garrisons::name_with_tag(player))}});
    realm.alert({owner.uid, title, t + DAY_S});
    for (const auto& service : realm.services()) service->scouted(player, owner, t);
}

}  // namespace

void visit_city(const Hosts& hosts, GameState& player, Id id, Id city, std::int64_t t) {
    const MapObject* const object = hosts.realm.object(city);
    GameState* const owner = object ? hosts.realm.player(object->uid) : nullptr;
    if (!owner) return;  // it goes home
    if (rules::march_by_id(player, id)->kind == MarchKind::rally_join)
        return hosts.rallies.arrive_member(player, id, t);
    hosts.realm.catch_up(*owner);
    // His city may have moved just now, and called off whoever was there.
    const March* const march = rules::march_by_id(player, id);
    if (!march || march->phase != MarchPhase::srv) return;
    switch (march->kind) {
        case MarchKind::scout:
            return scout(hosts.realm, player, id, *owner, t);
        case MarchKind::cart:
            return hosts.market.deliver(player, id, *owner, t);
        case MarchKind::reinforce:
            return hosts.reinforcements.arrive(player, id, *owner, t);
        case MarchKind::attack:
        case MarchKind::gather:
        case MarchKind::ruins:
        case MarchKind::move:
        case MarchKind::rally:
        case MarchKind::rally_go:
        case MarchKind::rally_join:
            return attack(hosts.realm, player, id, *owner, t);
    }
}
