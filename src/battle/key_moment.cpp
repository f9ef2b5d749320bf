/*
 * Tells in up to three short statements what decided a battle. The frames yield the last turn of
 * the lead, the log yields the event that explains it and the strongest one, and the counters
 * yield the best match of types. A retreat is told first, then the turn, the strongest event and
 * the counter; plain numbers are blamed only if all of these are silent. Wording and thresholds
 * for each kind of event come from row_of.
 */
#include "base/format.h"
#include "base/text.h"
#include "battle/battle_sim.h"
#include "battle/troops.h"

namespace {

constexpr double LEAD = 0.03;     ///< by which a side must be ahead to lead
constexpr int NEAR_THE_TURN = 3;  ///< seconds

struct Turn {
    int t = 0;
    SideKey leader{};
};

/// The last change of the leading side. Who leads first has not turned anything.
std::optional<Turn> last_turn(const BattleState& st) {
    // At least 1, so that a side that began with nobody does not divide by zero.
    const double all_a = std::max(1.0, st.side(SideKey::a).initial),
                 all_b = std::max(1.0, st.side(SideKey::b).initial);
    std::optional<SideKey> leader;
    std::optional<Turn> turn;
    for (const BattleFrame& frame : st.frames) {
        // Each side is measured by its own start: 600 of 1000 against 450 of 500 gives 0.6 - 0.9 =
        // -0.3, so b leads despite its fewer troops.
        const double ahead = frame.troops_a / all_a - frame.troops_b / all_b;
        // A lead of at most 0.03 leaves the leader as it was, so wavering around an even fight is
        // no turn.
        if (frame.second == 0 || std::abs(ahead) <= LEAD) continue;
        const SideKey now = ahead > 0 ? SideKey::a : SideKey::b;
        // A later turn overwrites an earlier one, and it is dated to the first second in which the
        // new leader is clearly ahead.
        if (leader && *leader != now) turn = {frame.second, now};
        leader = now;
    }
    return turn;
}

/// What may have turned the battle.
const BattleEvent* event_near(const BattleState& st, int t) {
    const auto counts = [&](const BattleEvent& event) {
        return std::abs(event.second - t) <= NEAR_THE_TURN && event.value >= row_of(event.kind).turns_from;
    };
    // Searched from the end of the log: the last fitting event wins, not the nearest or the
    // largest. For a turn at 20 it may lie from 17 to 23.
    const auto found = std::find_if(st.log.rbegin(), st.log.rend(), counts);
    return found == st.log.rend() ? nullptr : &*found;
}

const BattleEvent* strongest_event(const BattleState& st) {
    const auto score = [](const BattleEvent& event) { return row_of(event.kind).weight * event.value; };
    const BattleEvent* best = nullptr;
    // Ties keep the earlier event. A weight of 2 lets a join of 300 score 600 and beat a skill of
    // 500.
    for (const BattleEvent& event : st.log)
        if (event.value >= 1 && (!best || score(event) > score(*best))) best = &event;
    return best;
}

/// "" when no side fought the right type.
std::string best_counter(const BattleState& st) {
    double most = 0;
    std::string sentence;
    for (const SideKey side : {SideKey::a, SideKey::b})
        for (const TroopType attacker : TROOP_TYPES)
            for (const TroopType target : TROOP_TYPES) {
                const double bonus = st.side(side).counters[place_of(attacker)][place_of(target)];
                // Starting from zero, only a positive bonus makes a sentence; on equal bonuses
                // side a stays, as it is walked first.
                if (bonus <= most) continue;
                most = bonus;
                sentence = text::filled(
                    "Контра: %s %s били %s с перевесом.", side == SideKey::a ? "ваши" : "вражеские",
                    BattleSim::TYPE_NAMES[place_of(attacker)], BattleSim::TYPE_ACC[place_of(target)]);
            }
    return sentence;
}

}  // namespace

// Reports for side "b" exchange "к вам" with "к врагу" and "ваши" with "вражеские": these words serve nothing
// else here.
std::string BattleSim::key_moment(const BattleState& st) {
    std::vector<std::string> sentences;
    const BattleSide& own = st.side(SideKey::a);
    if (st.why == BattleEnd::retreat_a)
        sentences.push_back(
            text::filled("На %d с отряд отступил, сохранив %d%% бойцов.", st.t,
                         math::to_int(100 * battle::count(own) / std::max(1.0, own.initial))));

    const std::optional<Turn> turn = last_turn(st);
    if (turn) {
        const BattleEvent* const cause = event_near(st, turn->t);
        sentences.push_back(
            cause ? text::filled("Перелом на %d с: %s.", cause->second, row_of(cause->kind).in_short(*cause))
                  : text::filled("Перелом на %d с: перевес перешёл к %s.", turn->t,
                                 turn->leader == SideKey::a ? "вам" : "врагу"));
    }
    const BattleEvent* const strongest = strongest_event(st);
    if (strongest && (!turn || strongest->second != turn->t))
        sentences.push_back(text::filled("Самое сильное — на %d с %s.", strongest->second,
                                         row_of(strongest->kind).in_short(*strongest)));
    if (sentences.size() < 3)
        if (std::string counter = best_counter(st); !counter.empty()) sentences.push_back(std::move(counter));
    if (sentences.empty())
        sentences.push_back(
            text::filled("Бой решила численность: %s", st.winner == SideKey::a
                                                           ? text::filled("враг разбит на %d с.", st.t)
                                                           : text::filled("отряд разбит на %d с.", st.t)));
    return text::join(sentences, " ");
}
