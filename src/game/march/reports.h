#pragma once

#include "game/events.h"
#include "game/march/battle_report.h"
#include "game/state.h"

// What happened to a player's armies and city is told in reports, of which he keeps the last ones.

/// How the player saw a battle.
struct ReportedSide {
    SideKey side = SideKey::a;  ///< on which he fought
    Race race = Race::none;
    EnemyInfo enemy;
    Army enemy_wounded, enemy_light;  ///< what is known of the enemy's hurt
    /// Which groups of his side are his own; all, when he fought alone.
    std::function<bool(const BattleGroup&)> is_own = nullptr;
};

/// What became of the player's losses, in numbers.
struct LossSums {
    int light = 0;
    int hospital = 0, back = 0;  ///< the heavily wounded, by where they went
    int dead = 0;

    int heavy() const { return hospital + back; }
    int total() const { return heavy() + dead; }
};

namespace rules {

inline constexpr std::size_t MOST_REPORTS = 40;
/// Lets the oldest report go when there are too many since one of that side has come. Others can send scouts
/// and carts all day: beyond a few, their reports take each other's places only.
void forget_oldest(std::vector<Report>& reports, ReportSide newest);

/// Puts a report before all others, unless it is the kingdom that tells it.
void add_report(GameState& state, Report report);

/// Notes in a report that its leading hero has risen by the fight that it tells.
void note_new_level(const GameState& state, Report& report);

/// Tells a battle. The report already says what became of the player's losses.
BattleReport battle_report(const Report& report, const BattleResult& result, const ReportedSide& view);

LossSums loss_sums(const Report& report);
int enemy_loss(const BattleReport& battle);
/// "потери −120 (погибли 20, тяжело ранены 100 — в госпиталь)".
std::string loss_text(const LossSums& sums, Race race, int enemy_loss = 0);

/// Whether the player must not see it yet, since the fight is still shown to him.
inline bool report_held(const Report& report, double now) {
    return static_cast<double>(report.hold_until) > now;
}
/// A fight that was decided at its first blow; null when its player has seen the end. Until then nothing may
/// tell him who is left, though his march is on its way home already.
const Report* watched_fight(const GameState& state, const March& march);
/// What he sees of it now.
const BattleFrame* watched_second(const GameState& state, const March& march);
/// Lets the player see reports whose fight he has seen.
void offer_held_reports(const GameState& state, NextEvent& next);

}  // namespace rules
