#pragma once

#include "game/march/report_head.h"
#include "kit/palette.h"

// What reports say, without the controls that show it.

/// A line, in the colour that tells how good the news is. The name is for finding it on the screen.
struct ReportLine {
    std::string text;
    Colour colour = UI::CREAM;
    std::string name = {};

    bool operator==(const ReportLine&) const = default;
};

namespace report_text {

inline constexpr Colour VICTORY = Colour::hex("ffe27a"), DEFEAT = Colour::hex("ff8a7a"),
                        HURT = Colour::hex("ffd27a"), DIED = Colour::hex("ffb0a0"),
                        LIGHT = Colour::hex("9ad0ff"), SALMON = Colour::hex("ff9a7a");

// The list.

enum class Filter : std::uint8_t { all, win, loss, boss, defense, player };
inline constexpr std::array FILTERS{"Все", "Победы", "Поражения", "Бегемоты", "Оборона", "Игроки"};
/// Whether a report belongs there. Those that the player must not see yet belong nowhere.
bool passes(const ReportHeader& head, Filter filter, double now);
/// Whether somebody has fought.
bool is_battle(ReportKind kind);
bool is_defence(const ReportHeader& head);
ReportLine title(const ReportHeader& head);
/// "бой 34 с · потери −120 (…)", or a short summary.
std::string second_line(const ReportHeader& head, Race race);

/// "05.01 14:30"
std::string short_date(std::int64_t time, int utc_offset);
/// "05.01.2027 14:30 у вас · 11:30 UTC"
std::string full_date(std::int64_t time, int utc_offset);

// A battle.

ReportLine result(const Report& report);
/// Where it was, when, and how long it lasted.
std::string place(const Report& report, int utc_offset);
/// Who has won by endurance; "" when it didn't end that way.
std::string time_out(const Report& report);
/// What became of the player's soldiers.
std::vector<ReportLine> losses(const Report& report, Race race);
/// "Противник Стоянка гоблинов: 200 бойцов · выбыло 150 · осталось 50"
std::string enemy(const Report& report);
std::string commander_level(const CommanderRow& hero);

// Its details.

/// Critical hits, burning and shields.
std::vector<ReportLine> extras(const Replay& replay);

/// One second of a battle.
struct Second {
    int t = 0;
    std::string own, enemy, marks;
    bool has_gained = false;  ///< own soldiers have come back
};
std::vector<Second> course(const Replay& replay);

struct Event {
    int t = 0;
    std::string who, what;
    Colour colour;
};
std::vector<Event> events(const Replay& replay);

/// What a skill or an artifact did in all, and in which seconds whom it hit.
struct Skill {
    ReportLine line;
    std::vector<std::string> seconds;
};
std::vector<Skill> skills(const BattleReport& battle);

/// Whose blows were stronger for fighting the right type.
std::vector<ReportLine> counters(const BattleReport& battle);

/// Numbers in groups of three digits stay on one line.
std::string unbroken(std::string_view text);

// Reports that tell of no battle of the player's own.

std::vector<ReportLine> garrison(const Report& report, Race race);
std::string scouted_city(const Report& report, Race own, int utc_offset);
ReportLine note_title(const Report& report, Race race);

}  // namespace report_text
