#include "server/war/shrines.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "game/city/troops.h"

namespace {

using Kind = AllianceNews::Kind;

const char* camp_name(Id id) {
    const war::Camp* const camp = war::camp(id);
    return camp ? camp->name : "?";
}

std::string attackers_text(const Shrines::Assault& assault) {
    const std::size_t count = assault.players.size();
    return assault.is_rally || count > 1 ? text::filled("сбором (%s)", garrisons::squads_text(count))
                                         : "штурмом";
}

/// Whom the attackers have driven off or killed: all that they met, when they have won.
Army fallen_of(const BattleResult& result) {
    Army fallen;
    for (const BattleGroup& group : result.def)
        fallen[*group.key] += math::round(group.initial) - (result.att_win ? 0 : math::round(group.count));
    return fallen;
}

/// The garrison as it is now, without those.
Army rest_of(const Army& garrison, const Army& fallen) {
    Army rest;
    for (const auto& [troop, count] : garrison)
        if (const double n = count - fallen.get(troop); n >= 1) rest[troop] = n;
    return rest;
}

/// How many of the garrison an attack has killed. Others may have been faster.
std::int64_t killed_of(const Army& garrison, const BattleResult& result) {
    Army killed;
    for (const BattleGroup& group : result.def)
        killed[*group.key] += math::round(group.initial) - math::round(group.count);
    return rules::troops_total(garrison) - rules::troops_total(rest_of(garrison, killed));
}

Army fifth_of(const Army& guard) {
    constexpr double SHARE = 0.2;
    Army some = guard;
    for (auto& [troop, count] : some) count = math::round(count * SHARE);
    return some;
}

}  // namespace

std::string holder_text(const MapObject& shrine) {
    if (!shrine.alliance.empty())
        return text::filled("[%s] (%s)", shrine.holder_tag, camp_name(shrine.owner));
    return shrine.owner == war::nobody() ? "ничьё" : camp_name(shrine.owner);
}

Reply Shrines::reinforce(GameState& player, Id id, const Army& wanted) {
    constexpr std::int64_t SOLDIERS_A_POINT = 50;
    if (!camps_.is_war()) return Reply::refused("Война сейчас не идёт");
    const MapObject* const shrine = camps_.shrine(id);
    if (!shrine || shrine->owner != camps_.of(player))
        return Reply::refused("Укреплять можно только святилище своего лагеря");
    const garrisons::Chosen chosen = garrisons::choose(player, wanted);
    if (!chosen.why.empty()) return Reply::refused(chosen.why);
    const std::string name = shrine->name;
    garrisons::put_in(realm_, player, id, chosen.army);
    camps_.score_player(player.uid, chosen.count / SOLDIERS_A_POINT);
    camps_.log(text::filled("%s укрепил «%s»: %d бойцов", player.pname, name, chosen.count));
    realm_.log_news(player.alliance,
                    text::filled("%s укрепил гарнизон «%s»: +%d бойцов", player.pname, name, chosen.count));
    return Reply::done(text::filled("В гарнизоне «%s» +%d бойцов", name, chosen.count));
}

bool Shrines::holds_out(Id id, const BattleResult& result) const {
    const MapObject* const shrine = camps_.shrine(id);
    return shrine && rules::troops_total(rest_of(shrine->garrison, fallen_of(result))) >= 1;
}

garrisons::Outcome Shrines::end_attack(const Assault& assault, Id id, std::int64_t t) {
    constexpr std::int64_t KILLED_A_POINT = 10;
    const MapObject* const shrine = camps_.shrine(id);
    if (!shrine || camps_.season.is_over) return {};
    const MapObject before = *shrine;
    if (before.owner != camps_.of(assault.leader)) {  // otherwise an ally was faster
        const std::int64_t killed = killed_of(before.garrison, assault.result);
        for (const Id uid : assault.players)
            camps_.score_player(uid, killed / KILLED_A_POINT / std::ssize(assault.players));
        const Army left = rest_of(before.garrison, fallen_of(assault.result));
        if (assault.result.att_win && left.empty())
            capture(assault, before, t);
        else
            hold(assault, before, left);
        camps_.share_bonuses();
    }
    const MapObject& now = *camps_.shrine(id);
    const bool is_taken = now.owner == camps_.of(assault.leader);
    return {is_taken ? text::filled("Святилище взято: %s", now.bonus_text) : "Святилище устояло",
            garrisons::dead_of(now)};
}

void Shrines::change_hands(Id id, Id camp, const GameState* leader, Army garrison, std::int64_t t) {
    realm_.war->kingdom.objects.change(id, [&](MapObject& shrine) {
        shrine.owner = camp;
        shrine.alliance = leader ? leader->alliance : Id();
        shrine.holder_tag = leader ? leader->alliance_tag : "";
        shrine.garrison = std::move(garrison);
        shrine.since = t;
    });
}

void Shrines::capture(const Assault& assault, const MapObject& before, std::int64_t t) {
    constexpr std::int64_t TO_PLAYERS = 200, TO_CAMP = 100;
    const GameState& leader = assault.leader;
    const Id camp = camps_.of(leader);
    garrisons::fall(realm_, before.id, before.name);
    change_hands(before.id, camp, &leader, war::owners_guard(before.level), t);
    for (const Id uid : assault.players)
        camps_.score_player(uid, TO_PLAYERS * before.level / std::ssize(assault.players));
    camps_.score(camp, TO_CAMP * before.level);
    camps_.score_alliance(leader.alliance, TO_CAMP * before.level);

    const std::string who = garrisons::name_with_tag(leader), how = attackers_text(assault);
    const std::string from = before.owner == war::nobody() ? ", святилище было ничьим"
                             : before.alliance.empty()
                                 ? text::filled(" у королевства «%s»", camp_name(before.owner))
                                 : " у " + holder_text(before);
    const std::string line = text::filled("%s взял «%s» %s%s", who, before.name, how, from);
    camps_.log(line);
    camps_.alert(camp,
                 text::filled("Война королевств: %s взял «%s» — %s", who, before.name, before.bonus_text));
    if (before.owner != war::nobody())
        camps_.alert(before.owner,
                     text::filled("Война королевств: «%s» пало — его взял %s", before.name, who));
    realm_.log_news(leader.alliance, line, Kind::win);
    realm_.log_news(before.alliance,
                    text::filled("«%s» пало: его взял %s %s, гарнизон разбит", before.name, who, how),
                    Kind::lost);
}

void Shrines::hold(const Assault& assault, const MapObject& before, Army left) {
    const bool is_neutral = before.owner == war::nobody();
    if (left.empty())
        left = fifth_of(is_neutral ? war::neutral_guard(before.level) : war::owners_guard(before.level));
    garrisons::hold(realm_, before.id, before.garrison, left);
    const std::string who = garrisons::name_with_tag(assault.leader), how = attackers_text(assault);
    if (!before.alliance.empty()) {
        thank_defenders(before);
        realm_.log_news(before.alliance, text::filled("Гарнизон «%s» отбил %s (%s)", before.name, who, how),
                        Kind::held);
        camps_.log(text::filled("Гарнизон «%s» отбил %s", before.name, who));
    }
    realm_.log_news(
        assault.leader.alliance,
        text::filled("%s не взял «%s» (%s): святилище держит %s", who, before.name, how, holder_text(before)),
        Kind::fail);
}

/// Points for a garrison that has held, and for all whose soldiers stood in it.
void Shrines::thank_defenders(const MapObject& shrine) {
    constexpr std::int64_t TO_DONORS = 40, TO_CAMP = 30;
    camps_.score(shrine.owner, TO_CAMP * shrine.level);
    camps_.score_alliance(shrine.alliance, TO_CAMP * shrine.level);
    for (const auto& [uid, share] : shrine.donors) camps_.score_player(uid, TO_DONORS * shrine.level);
}

void Shrines::meet(const RivalMarch& rival, std::int64_t t) {
    constexpr std::int64_t TO_CAMP = 50, LEAST = 300;
    const MapObject* const shrine = camps_.shrine(rival.target);
    if (!shrine || shrine->owner == rival.camp) return;
    const MapObject before = *shrine;
    const std::string kingdom = camp_name(rival.camp);
    const bool is_guarded = rules::troops_total(before.garrison) >= 1;
    const BattleResult result =
        is_guarded ? BattleSim::fight({.groups = npc_groups(rival.army)},
                                      {.groups = npc_groups(before.garrison)}, {.quick = true})
                   : BattleSim::unopposed({.groups = npc_groups(rival.army)});
    if (result.att_win) {
        Army survivors = garrisons::survivors(result.att);
        if (rules::troops_total(survivors) < LEAST) survivors = war::owners_guard(before.level);
        garrisons::fall(realm_, before.id, before.name);
        change_hands(before.id, rival.camp, nullptr, std::move(survivors), t);
        camps_.score(rival.camp, TO_CAMP * before.level);
        camps_.log(text::filled("Королевство «%s» взяло «%s»", kingdom, before.name));
        if (before.owner != war::nobody())
            camps_.alert(before.owner, text::filled("Война королевств: «%s» пало, его взяло королевство «%s»",
                                                    before.name, kingdom));
        realm_.log_news(
            before.alliance,
            text::filled("Святилище «%s» взяло королевство «%s» — гарнизон разбит", before.name, kingdom),
            Kind::lost);
    } else {
        garrisons::hold(realm_, before.id, before.garrison, garrisons::survivors(result.def));
        if (before.owner != war::nobody() && !camps_.members(before.owner).empty()) {
            thank_defenders(before);
            camps_.log(text::filled("Гарнизон «%s» отбил королевство «%s»", before.name, kingdom));
            camps_.alert(before.owner,
                         text::filled("Война королевств: гарнизон «%s» отбил поход королевства «%s»",
                                      before.name, kingdom));
            realm_.log_news(before.alliance,
                            text::filled("Гарнизон «%s» отбил поход королевства «%s»", before.name, kingdom),
                            Kind::held);
        } else {
            camps_.log(text::filled("«%s» устояло против королевства «%s»", before.name, kingdom));
        }
    }
    camps_.share_bonuses();
}
