/*
 * Puts reports and marches into Russian lines for a player to read. `report_lines` sums up the two
 * sides with `side_line`, and `army_line` takes its verb from `deed`; neither changes the game.
 */
#include "players/news.h"

#include "base/format.h"
#include "game/city/troops.h"
#include "game/march/battle_report.h"
#include "game/march/orders.h"
#include "game/march/position.h"
#include "game/march/targets.h"

namespace {

// Adds up all rows into one, so a side without rows reads as four zeros.
std::string side_line(const char* who, const std::vector<TroopRow>& rows) {
    TroopRow all;
    for (const TroopRow& row : rows) {
        all.initial += row.initial, all.left += row.left;
        all.wounded += row.wounded, all.dead += row.dead;
    }
    return text::filled("%s: было %d, осталось %d, ранено %d, погибло %d", who, all.initial, all.left,
                        all.wounded, all.dead);
}

std::string deed(const March& march, const std::string& target) {
    switch (march.phase) {
        case MarchPhase::out:
            return target.empty() ? "идёт" : "идёт — " + target;
        case MarchPhase::idle:
            return "стоит";
        case MarchPhase::work:
            return "работает — " + target;
        case MarchPhase::back:
            return "возвращается";
        case MarchPhase::fight:
            return "в бою — " + target;
        case MarchPhase::fight_join:
            return "помогает в бою — " + target;
        case MarchPhase::rally:
        case MarchPhase::srv:
        case MarchPhase::garrison:
            // Named one by one without a `default`, so that a compiler can warn when a new phase
            // is not handled here. They share the general word below.
            break;
    }
    return "ждёт";
}

}  // namespace

std::vector<std::string> news::report_lines(const Report& report) {
    std::vector<std::string> lines{"✉ " + report.title};
    if (const auto& battle = report.battle) {
        lines.push_back(side_line("Свои", battle->troops_me));
        // Without rows for the enemy the line is left out, where `side_line` would show zeros.
        if (!battle->troops_enemy.empty()) lines.push_back(side_line("Враг", battle->troops_enemy));
        if (!battle->key_moment.empty()) lines.push_back(battle->key_moment);
    }
    if (const std::string loot = data().res_line(report.loot); !loot.empty())
        lines.push_back("Добыча: " + loot);
    lines.insert(lines.end(), report.extra.begin(), report.extra.end());
    return lines;
}

std::string news::army_line(const GameState& state, const March& march) {
    // May be null. The name is then empty, and `deed` drops the dash for an army on its way out.
    const MapObject* const target = rules::obj(state, march.target);
    const Vec2 here = rules::march_pos(state, march);
    const auto [left, end] = rules::phase_eta(march, state.now());
    // A phase without an end has no time left to show, so this part falls away together with its
    // comma.
    const std::string rest =
        end == PhaseEnd::none ? "" : ", ещё " + text::fmt_time(static_cast<double>(left));
    return text::filled("%s, %d: %s%s (%.1f, %.1f)", march.id.text(), rules::troops_total(march.troops),
                        deed(march, target ? rules::obj_name(*target) : ""), rest, here.x, here.y);
}
