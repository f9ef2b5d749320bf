#include "life/soldiers_book.h"

#include "base/format.h"
#include "game/city/troops.h"
#include "game/march/squads.h"
#include "server/services/garrisons.h"

void SoldiersBook::open(const Realm& realm, const GameState& player) {
    accounts_[player.uid] = {all_of(realm, player), player.train_queue};
}

void SoldiersBook::follow(const GameState& player) {
    Account* const account = accounts_.find(player.uid);
    if (!account || account->recruits == player.train_queue) return;
    for (const TrainEntry& batch : account->recruits) {
        const bool still_learns = std::ranges::any_of(player.train_queue, [&](const TrainEntry& each) {
            return each.building == batch.building && each.start == batch.start;
        });
        if (still_learns) continue;
        account->owed[batch.key] += batch.count;
        trained[batch.key] += batch.count;
    }
    account->recruits = player.train_queue;
}

void SoldiersBook::bury(const GameState& player, const Report& report) {
    bury(player.uid, report.dead_rule);
    bury(player.uid, report.dead_no_bed);
}

void SoldiersBook::bury(Id player, const Army& fallen) {
    Account* const account = accounts_.find(player);
    if (!account) return;
    for (const auto& [troop, n] : fallen) {
        account->owed[troop] -= n;
        dead[troop] += n;
    }
}

void SoldiersBook::bury(const MapObject& garrison) {
    if (garrison.kind != ObjectKind::shrine) return;
    for (const auto& [uid, loss] : garrison.donor_losses) {
        bury(uid, loss.dead_rule);
        bury(uid, loss.dead_no_bed);
    }
}

void SoldiersBook::give(const GameState& player, const Army& before, const Army& after) {
    Account* const account = accounts_.find(player.uid);
    if (!account) return;
    rules::add_to(account->owed, after);
    for (const auto& [troop, n] : before) account->owed[troop] -= n;
}

Army SoldiersBook::all_of(const Realm& realm, const GameState& player) {
    Army all = player.troops;
    rules::add_to(all, player.wounded);
    rules::add_to(all, player.heal_queue.troops);
    for (const March& march : player.marches) rules::add_to(all, rules::own_troops(player, march));
    rules::add_to(all, garrisons::lent(realm, player));
    return all;
}

std::string SoldiersBook::fault(const Realm& realm, const GameState& player) const {
    const Army* const owed = accounts_.contains(player.uid) ? &accounts_.at(player.uid).owed : nullptr;
    if (!owed) return "о нём ничего не записано";
    const Army all = all_of(realm, player);
    for (const Army* const army : {owed, &all})
        for (const auto& [troop, n] : *army)
            if (std::abs(owed->get(troop) - all.get(troop)) > 0.5)
                return text::filled("%s: должно быть %.0f, есть %.0f", troop.text(), owed->get(troop),
                                    all.get(troop));
    return "";
}
