/*
 * Turns the report of a lost attack into words for the player: why it was lost, what to do next
 * and where his soldiers went. Advice on a defeat first filters out reports that don't qualify,
 * then sums both sides' rows and tries its tips in order: a better troop type, a larger army, and
 * last a general hint. The account of losses is separate and works from the counts by cause in the
 * report, with another wording for reports that have no loss kind. Nothing here changes game
 * state; everything is worked out from the report, the race and the content tables.
 */
#include "game/march/advice.h"

#include "base/format.h"
#include "base/text.h"
#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/troops.h"
#include "game/heroes/forces.h"
#include "game/march/reports.h"

namespace {

/// By troop type: whose strength the enemy had the answer to.
constexpr std::array OWN_GENITIVE{"вашей пехоты", "вашей кавалерии", "ваших лучников",
                                  "ваших магов",  "ваших летунов",   "ваших осадных"};

// Totals of one side over all its rows. `army` holds the numbers at the start of the battle, so
// strength computed from it is that of the army that set out, not of the survivors.
struct SideSums {
    int before = 0, left = 0, dead = 0, light = 0;
    Army army;

    // Share still in the ranks, rounded: 1 left of 3 gives 33. The divisor is at least 1, so a
    // side without soldiers gives 0 instead of dividing by zero.
    int percent() const { return math::to_int(math::round(100.0 * left / std::max(before, 1))); }
};

// Lightly wounded come from the row where it has them, as enemy rows do; for the player's rows,
// which leave that at 0, they are looked up in `light` by troop. The caller passes an empty army
// for the enemy.
SideSums sums_of(const std::vector<TroopRow>& rows, const Army& light) {
    SideSums sums;
    for (const TroopRow& row : rows) {
        sums.before += row.initial;
        sums.left += row.left;
        sums.dead += row.dead;
        sums.light += row.light > 0 ? row.light : math::to_int(light.get(row.key));
        // Added rather than assigned, so that two rows with the same troop sum up.
        sums.army[row.key] += row.initial;
    }
    return sums;
}

/// What a column of the report's table holds.
std::string rest_line(int dead, int rest) {
    // Without dead, the gap between those who set out and `rest` can only be wounded, so the
    // sentence says that instead of naming a zero.
    if (dead == 0)
        return text::filled("Погибших нет: выбывшие из строя ранены, в «Осталось» таблицы — %d.", rest);
    return text::filled("Погибли %d, в «Осталось» таблицы — %d: уцелевшие и легко раненые.", dead, rest);
}

// `rest` is what the report's table shows as remaining and can exceed `me.left`: with 40 in the
// ranks and 15 lightly wounded it is 55, while the percentage still counts only the 40.
std::string why_lost(const BattleReport& battle, const SideSums& me, const SideSums& enemy, int rest) {
    switch (battle.why) {
        case BattleEnd::rout:
            // The enemy's share is left out when he had no soldier rows, since his 0 % would read
            // as if he had been wiped out.
            return text::filled("Отряд разбит: в строю на поле боя у вас осталось %d %% бойцов%s. %s",
                                me.percent(),
                                enemy.before > 0 ? text::filled(", у врага — %d %%", enemy.percent()) : "",
                                rest_line(me.dead, rest));
        case BattleEnd::time:
            if (enemy.before == 0)
                return "Время вышло: для победы у вас должно остаться больше, чем у врага.";
            return text::filled(
                "Время вышло: в строю у вас осталось %d %%, у врага %d %% — для победы нужно "
                "больше, чем у врага. %s",
                me.percent(), enemy.percent(), rest_line(me.dead, rest));
        // Only a retreat gets here, because `defeat_advice` returns early for any end but rout,
        // time and `retreat_a`. Another end let through there needs its own case here.
        default:
            return text::filled("Вы отвели отряд на %d с.", battle.seconds);
    }
}

/// The soldiers who beat that type, if any do it well.
std::optional<TroopType> answer_to(TroopType enemy) {
    // A factor of 1 is the fallback for a pair that the table lacks, so such a pair never reaches
    // this threshold. The first type in the order below that reaches it is taken, even if a later
    // one has a higher factor.
    constexpr double WELL = 1.3;
    for (const TroopType type : {TroopType::infantry, TroopType::cavalry, TroopType::archer, TroopType::mage})
        if (data().troops.counter[type].get(enemy, 1) >= WELL) return type;
    return {};
}

/// Whom to take along, when the enemy mostly struck those whom he beats.
bool advise_type(const BattleReport& battle, Race race, DefeatAdvice& advice) {
    constexpr double MATTERS = 0.1;
    // With `taken` at 0 the threshold below would be 0 too, and any counter would pass as
    // important.
    if (battle.counters_enemy.empty() || battle.taken <= 0) return false;
    const CounterStats& worst = battle.counters_enemy.front();
    // The extra damage must be at least a tenth of all that was taken: of 5000 taken, a bonus of
    // 400 is under 500 and gives no tip.
    if (worst.bonus < MATTERS * battle.taken) return false;
    const std::optional<TroopType> answer = answer_to(worst.pair.attacker);
    if (!answer) return false;
    // `advice` is written only after all checks have passed, so a refusal leaves it untouched for
    // the next tip.
    advice.train = data().troops.units[*answer].building;
    advice.todo = text::filled(
        "Враг бил контрой: его %s сильнее %s. Возьмите %s — %s.",
        BattleSim::TYPE_NAMES[place_of(worst.pair.attacker)], OWN_GENITIVE[place_of(worst.pair.target)],
        BattleSim::TYPE_ACC[place_of(*answer)], data().building_name(advice.train, race));
    return true;
}

/// More soldiers, when the army was the weaker one.
bool advise_number(const BattleReport& battle, const SideSums& me, const SideSums& enemy, Race race,
                   DefeatAdvice& advice) {
    const double mine = rules::army_power(me.army), theirs = rules::army_power(enemy.army);
    // The tip names the building for the type of which the player brought most; among equal rows
    // the first counts.
    const auto largest = std::ranges::max_element(battle.troops_me, {}, &TroopRow::initial);
    // An army at least as strong as the enemy's did not lose for lack of soldiers, so the caller
    // falls back to the general hint.
    if (largest == battle.troops_me.end() || mine >= theirs) return false;
    advice.train = data().troops.units[largest->key.type].building;
    advice.todo = text::filled("Возьмите больше бойцов: сила врага %s, у вас %s. Обучить — %s.",
                               text::fmt(theirs), text::fmt(mine), data().building_name(advice.train, race));
    return true;
}

// Still without the player's race: callers put it into their text and pass the result through
// `race_words`.
std::string rookie_rule() {
    const RookieRules& rookie = data().game.rookie;
    return text::filled("защита новичка: ратуша ≤ %d ур. или первые %d ч", rookie.th_max,
                        math::to_int(rookie.hours));
}

/// In reports from before losses had kinds.
std::string old_loss_reason(const Report& report, bool has_hospital) {
    int dead = 0, wounded = 0;
    for (const TroopRow& row : report.battle->troops_me) dead += row.dead, wounded += row.wounded;
    const int back = math::to_int(army_size(report.back_city));
    // Wounded sent back to the city come first: when there are any, the branch for those who died
    // without a bed is not reached.
    if (back > 0)
        return text::filled(
            "Тяжело ранены: %d. Места в госпитале не хватило %d из них — %s — вернула их в "
            "город. Погибли: %d.",
            wounded, back, rookie_rule(), dead);
    if (report.dead_no_bed.empty()) return "";
    return text::filled("Погибли: %d, из них %d — раненые, которым не нашлось места в госпитале. %s", dead,
                        math::to_int(army_size(report.dead_no_bed)),
                        has_hospital ? "Улучшите госпиталь." : "Постройте госпиталь (с ратуши 2).");
}

bool recovers(ObjectKind enemy) {
    return enemy == ObjectKind::mana || enemy == ObjectKind::camp || enemy == ObjectKind::roam;
}

}  // namespace

std::optional<DefeatAdvice> rules::defeat_advice(const Report& report, Race race) {
    const bool was_attack =
        !report.win && report.battle && report.kind != ReportKind::boss && report.side != ReportSide::defense;
    // `battle` must be known to exist before it is dereferenced, and `was_attack` has checked
    // that. Victories, boss fights and defences end here as well.
    if (!was_attack || report.battle->troops_me.empty()) return {};
    const BattleReport& battle = *report.battle;
    if (battle.why != BattleEnd::rout && battle.why != BattleEnd::time && battle.why != BattleEnd::retreat_a)
        return {};
    // An empty army stands for the enemy's lightly wounded, whose numbers are in his own rows.
    const SideSums me = sums_of(battle.troops_me, report.light), enemy = sums_of(battle.troops_enemy, {});
    // Lightly wounded are added to the remaining only when the report has a loss kind; without
    // one, `left` is shown as it is.
    DefeatAdvice advice{.why = why_lost(battle, me, enemy, me.left + (report.loss_kind ? me.light : 0)),
                        .wounded = loss_sums(report).hospital};
    // The order matters: the tip on numbers is tried only when the one on type refuses. With the
    // general hint `train` stays empty, as no single building would help.
    if (!advise_type(battle, race, advice) && !advise_number(battle, me, enemy, race, advice))
        advice.todo = "Возьмите героя выше уровнем или больше бойцов: этот бой при такой силе проигрывается.";
    if (advice.wounded > 0)
        advice.todo += text::filled(" Вылечите %s раненых — %s.", text::fmt(advice.wounded),
                                    data().building_name("hospital", race));
    if (recovers(battle.enemy.kind))
        advice.guard = "Охрана восстановилась полностью — её нужно разбить за один бой.";
    return advice;
}

std::string rules::rookie_note(Race race) { return data().race_words(rookie_rule(), race); }

std::string rules::loss_reason(const Report& report, Race race, bool has_hospital) {
    if (!report.battle) return "";
    // Reports without a loss kind lack the split by cause used below and get the shorter
    // explanation.
    if (!report.loss_kind) return data().race_words(old_loss_reason(report, has_hospital), race);
    int dead = 0, wounded = 0;
    for (const TroopRow& row : report.battle->troops_me) dead += row.dead, wounded += row.wounded;
    const auto sum = [](const Army& army) { return math::to_int(army_size(army)); };
    // `back` is part of the wounded, not added to them, as the subtraction further down shows.
    const int by_rule = sum(report.dead_rule), no_bed = sum(report.dead_no_bed), back = sum(report.back_city),
              light = sum(report.light);
    const bool is_pve = report.loss_kind == LossKind::pve;

    std::vector<std::string> told;
    // The sentences are joined first and adapted to the race once as a whole, including the
    // newcomer's rule inside them.
    const auto answer = [&] { return data().race_words(text::join(told, " "), race); };
    if (light > 0) told.push_back(text::filled("Легко ранены %d — вернулись в строй.", light));
    if (dead > 0) {
        std::vector<std::string> causes;
        if (by_rule > 0)
            causes.push_back(text::filled("%s — %d",
                                          report.loss_kind == LossKind::assault ? "штурм"
                                          : report.loss_kind == LossKind::half
                                              ? "бой у союзника (гибнет половина)"
                                              : "по виду боя",
                                          by_rule));
        if (no_bed > 0) causes.push_back(text::filled("не хватило места в госпитале — %d", no_bed));
        // The rest that no cause explains, so that the parts add up to the total: 30 dead, 20 by
        // rule and 6 without a bed leave 4.
        if (const int others = dead - by_rule - no_bed; others > 0)
            causes.push_back(text::filled("прочие — %d", others));
        told.push_back(text::filled("Погибли %d: %s.", dead, text::join(causes, ", ")));
        if (no_bed > 0)
            told.emplace_back(has_hospital ? "Улучшите госпиталь." : "Постройте госпиталь (с ратуши 2).");
    } else if (wounded > 0 || back > 0) {
        if (is_pve) {
            told.emplace_back("Погибших нет: в бою с гоблинами и нежитью никто не гибнет.");
        } else if (back > 0) {
            // Of 50 wounded with 12 sent back, 38 are told as being in the hospital. The
            // difference is kept from going below 0.
            told.push_back(
                text::filled("Погибших нет: в госпитале %d, ещё %d тяжело раненым места не хватило "
                             "— они вернулись в город (%s).",
                             std::max(wounded - back, 0), back, rookie_rule()));
            // Leaves at once, since the sentence after this block would tell of the same returned
            // wounded a second time.
            return answer();
        } else {
            told.emplace_back("Погибших нет: все тяжело раненые в госпитале.");
        }
    }
    // Reached when some died as well, or after a fight of the `pve` kind, where the newcomer's
    // rule is not given as the reason.
    if (back > 0)
        told.push_back(
            text::filled("Места в госпитале не хватило %d тяжело раненым — они вернулись в город%s.", back,
                         is_pve ? "" : " (" + rookie_rule() + ")"));
    return answer();
}
