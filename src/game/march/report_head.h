#pragma once

#include "game/march/battle_report.h"

struct GameState;

/// A report as lists show it. Whole ones are large, so a kingdom sends these, and a report only when the
/// player opens it.
struct ReportHeader {
    struct Enemy {
        ObjectKind kind{};
        std::string name;
        Race race = Race::none;

        static constexpr Fields fields{field("kind", &Enemy::kind), field("name", &Enemy::name),
                                       field("race", &Enemy::race, omit_empty)};
    };

    Id id;
    ReportKind kind = ReportKind::none;
    ReportSide side = ReportSide::none;
    std::string title;
    std::int64_t time = 0;
    bool read = false, win = false;
    std::optional<FieldRole> role;
    std::int64_t hold_until = 0;
    std::optional<int> seconds;  ///< of a battle with own soldiers
    int lost = 0, enemy_lost = 0;
    int hospital = 0, dead = 0, light = 0, back = 0;
    std::optional<Enemy> enemy;
    bool is_defence = false;  ///< for the list's filter
    std::string line;         ///< the second line
    std::string event;        ///< see `rules::event_of`; older kingdoms don't say

    static constexpr Fields fields{field("id", &ReportHeader::id),
                                   field("kind", &ReportHeader::kind),
                                   field("side", &ReportHeader::side),
                                   field("title", &ReportHeader::title),
                                   field("t", &ReportHeader::time),
                                   field("read", &ReportHeader::read),
                                   field("win", &ReportHeader::win),
                                   field("role", &ReportHeader::role),
                                   field("hold_until", &ReportHeader::hold_until, omit_empty),
                                   field("sec", &ReportHeader::seconds),
                                   field("lm", &ReportHeader::lost, omit_empty),
                                   field("le", &ReportHeader::enemy_lost, omit_empty),
                                   field("lw", &ReportHeader::hospital, omit_empty),
                                   field("ld", &ReportHeader::dead, omit_empty),
                                   field("ll", &ReportHeader::light, omit_empty),
                                   field("lb", &ReportHeader::back, omit_empty),
                                   field("en", &ReportHeader::enemy),
                                   field("fd", &ReportHeader::is_defence, omit_empty),
                                   field("l2", &ReportHeader::line, omit_empty),
                                   field("ev", &ReportHeader::event, omit_empty)};
};

namespace rules {

/// What a report tells of, in words on which a client and its kingdom agree before either has told the other:
/// an army and when its fight began, else who came and when.
std::string event_of(const Report& report);

ReportHeader report_head(const Report& report);
/// A report that the kingdom has not sent yet.
Report headed_report(const ReportHeader& head);
/// Leaves of a report only its text and what lists show. It is written as before.
void keep_as_text(Report& report);
void mark_read(GameState& state, Id report);

}  // namespace rules
