#include "server/services/garrisons.h"

#include "base/format.h"
#include "base/tagged.h"
#include "game/city/hospital.h"
#include "game/city/troops.h"
#include "game/march/report.h"

namespace {

std::int64_t count_of(const Army& army, Troop troop) { return math::to_int<std::int64_t>(army.get(troop)); }

/// What donors have lost when of the garrison `before` only `left` stand: all together their part of the
/// fallen, each as his share is. Who loses the odd soldiers changes from one second to the next.
OrderedMap<Id, Army> donors_losses(const OrderedMap<Id, Army>& donors, const Army& before, const Army& left,
                                   std::int64_t t) {
    Army donated;
    for (const auto& [uid, share] : donors) rules::add_to(donated, share);
    OrderedMap<Id, Army> losses;
    for (const auto& [troop, sum] : donated) {
        const std::int64_t all = math::to_int<std::int64_t>(sum);
        if (all < 1) continue;
        const std::int64_t stood = std::max(all, count_of(before, troop));
        const std::int64_t fallen = std::max<std::int64_t>(0, stood - count_of(left, troop)) * all / stood;
        const auto lost_by_first = [&, odd = t % all](std::int64_t n) { return (n * fallen + odd) / all; };
        std::int64_t passed = 0;
        for (const auto& [uid, share] : donors) {
            const std::int64_t first = std::exchange(passed, passed + count_of(share, troop));
            if (const std::int64_t lost = lost_by_first(passed) - lost_by_first(first); lost > 0)
                losses[uid][troop] = static_cast<double>(lost);
        }
    }
    return losses;
}

/// Splits what a player has lost in a garrison: the lightly wounded go back into his city, the others to bed
/// as far as there is any.
DonorLoss settle(GameState& player, const Army& lost) {
    const LossSplit split = rules::loss_split(lost, LossKind::half);
    rules::add_to(player.troops, split.light);
    DonorLoss loss{.lost = split.heavy,
                   .wounded = split.wounded,
                   .dead_no_bed = rules::add_wounded(player, split.wounded, LossKind::half),
                   .light = split.light,
                   .dead_rule = split.dead_rule};
    loss.back_city = player.last_back_city;
    player.touch();
    return loss;
}

void change(Realm& realm, Id object, const std::function<void(MapObject&)>& edit) {
    Land& land = realm.home.kingdom.objects.find(object) || !realm.war ? realm.home : *realm.war;
    land.kingdom.objects.change(object, edit);
}

}  // namespace

garrisons::Chosen garrisons::choose(const GameState& player, const Army& wanted) {
    Chosen chosen;
    for (const auto& [troop, count] : wanted) {
        const double n = math::round_down(count);
        if (!(n >= 0) || player.troops.get(troop) < n) return {.why = "В городе нет столько войск"};
        if (n < 1) continue;
        chosen.army[troop] = n;
        chosen.count += math::to_int<std::int64_t>(n);
    }
    if (chosen.count < 1) chosen.why = "Выберите войска";
    return chosen;
}

void garrisons::put_in(Realm& realm, GameState& player, Id object, const Army& army) {
    for (const auto& [troop, n] : army) player.troops[troop] -= n;
    change(realm, object, [&](MapObject& held) {
        rules::add_to(held.garrison, army);
        rules::add_to(held.donors[player.uid], army);
    });
    player.touch();
}

std::int64_t garrisons::take_back(Realm& realm, GameState& player, Id object) {
    const Army share = realm.object(object)->donors.get(player.uid);
    Army back;
    change(realm, object, [&](MapObject& held) {
        for (const auto& [troop, n] : share) {
            const double there = held.garrison.get(troop);
            back[troop] = std::min(n, there);
            if (there - n >= 1)
                held.garrison[troop] = there - n;
            else
                held.garrison.erase(troop);
        }
        held.donors.erase(player.uid);
    });
    rules::add_to(player.troops, back);
    player.touch();
    return rules::troops_total(back);
}

Army garrisons::lent(const Realm& realm, const GameState& player) {
    Army army;
    const auto add = [&](const Land& land) {
        for (const ObjectKind kind :
             {ObjectKind::afort, ObjectKind::gate, ObjectKind::holy, ObjectKind::shrine})
            for (const MapObject* const object : land.kingdom.objects.of(kind))
                if (const Army* const share = object->donors.find(player.uid)) rules::add_to(army, *share);
    };
    add(realm.home);
    if (realm.war) add(*realm.war);
    return army;
}

OrderedMap<Id, std::int64_t> garrisons::shares(const MapObject& object) {
    OrderedMap<Id, std::int64_t> shares;
    for (const auto& [uid, army] : object.donors) shares[uid] = rules::troops_total(army);
    return shares;
}

Army garrisons::survivors(const std::vector<BattleGroup>& groups) {
    Army army;
    for (const BattleGroup& group : groups)
        if (group.key && group.count >= 1) army[*group.key] += math::round(group.count);
    return army;
}

void garrisons::hold(Realm& realm, Id id, const Army& before, const Army& left) {
    const MapObject object = *realm.object(id);
    const bool has_guard = object.kind != ObjectKind::afort;  // a fort's own is always whole
    const OrderedMap<Id, Army> fallen = donors_losses(object.donors, before, left, realm.now());
    OrderedMap<Id, Army> donors;
    OrderedMap<Id, DonorLoss> losses;
    Army donated;
    for (const auto& [uid, share] : object.donors) {
        const Army lost = fallen.get(uid);
        Army kept = share;
        for (const auto& [troop, n] : lost) kept[troop] -= n;
        kept.erase_if([](const auto& entry) { return entry.second < 1; });
        rules::add_to(donated, kept);
        if (!kept.empty()) donors[uid] = std::move(kept);
        GameState* const donor = realm.player(uid);
        if (donor && !lost.empty()) losses[uid] = settle(*donor, lost);
    }
    change(realm, id, [&](MapObject& held) {
        held.garrison = has_guard ? left : donated;
        held.donors = std::move(donors);
        held.donor_losses = std::move(losses);
    });
    realm.garrison_fought(*realm.object(id));
}

void garrisons::fall(Realm& realm, Id id, std::string_view name) {
    const MapObject object = *realm.object(id);
    OrderedMap<Id, DonorLoss> losses;
    for (const auto& [uid, share] : object.donors) {
        GameState* const donor = realm.player(uid);
        if (!donor || rules::troops_total(share) < 1) continue;
        losses[uid] = settle(*donor, share);
        const Toll toll = garrisons::toll(losses[uid]);
        realm.alert(uid, text::filled("Ваши войска в гарнизоне «%s» разбиты: в госпитале %d, погибли %d",
                                      name, toll.hospital, toll.dead));
    }
    change(realm, id, [&](MapObject& held) {
        held.garrison.clear();
        held.donors.clear();
        held.donor_losses = std::move(losses);
    });
    realm.garrison_fought(*realm.object(id));
}

std::int64_t garrisons::dead_of(const MapObject& object) {
    std::int64_t dead = 0;
    for (const auto& [uid, loss] : object.donor_losses)
        dead += rules::troops_total(loss.dead_rule) + rules::troops_total(loss.dead_no_bed);
    return dead;
}

garrisons::Toll garrisons::toll(const DonorLoss& loss) {
    const std::int64_t hospital = rules::troops_total(loss.wounded) - rules::troops_total(loss.dead_no_bed);
    return {hospital, rules::troops_total(loss.lost) - hospital, rules::troops_total(loss.light)};
}

std::string garrisons::toll_text(const DonorLoss* loss, std::string_view where) {
    if (!loss) return "Потерь нет";
    const auto [hospital, dead, light] = toll(*loss);
    const auto number = [](std::int64_t n) { return text::fmt(static_cast<double>(n)); };
    std::string line = text::filled("Потери: в госпитале %s, погибли %s (%s гибнет половина тяжело раненых)",
                                    number(hospital), number(dead), where);
    if (light > 0) line += text::filled(", легко раненые %s вернулись в город", number(light));
    return line;
}

void garrisons::note_loss(Report& report, const DonorLoss* loss) {
    if (!loss) return;
    report.lost = loss->lost;
    report.wounded = loss->wounded;
    report.dead_no_bed = loss->dead_no_bed;
    report.back_city = loss->back_city;
    report.loss_kind = loss->loss_kind;
    report.light = loss->light;
    report.dead_rule = loss->dead_rule;
}

std::string garrisons::squads_text(std::size_t n) {
    return text::counted(static_cast<int>(n), "отряд", "отряда", "отрядов");
}

std::string garrisons::name_with_tag(const GameState& player) {
    return text::tagged(player.alliance_tag, player.pname);
}
