#include "screens/shell/report_cards.h"

#include "engine/frames.h"
#include "game/march/battle_report.h"
#include "kit/sound.h"
#include "screens/shell/toasts.h"

ReportCards::ReportCards(Shell& shell) : shell_(shell) {
    added_ = shell.game.report_added.connect([this](const Report& report) { take(report); });
    passed_ = frames::passed().connect([this](double) { pass(); });
}

void ReportCards::take(const Report& report) {
    const bool goes_on = report.battle && report.battle->live && !report.battle->replay.empty();
    if (!goes_on || report.hold_until > 0) return announce(report);
    const auto seconds = static_cast<double>(report.battle->replay.frames.size()) - 1;
    waiting_.push_back({report.id, shell_.game.sys_time() + seconds});
}

void ReportCards::pass() {
    const double now = shell_.game.sys_time();
    std::vector<Id> due;
    std::erase_if(waiting_, [&](const Waiting& one) {
        if (one.at > now) return false;
        due.push_back(one.report);
        return true;
    });
    for (const Id id : due) {
        const auto report = std::ranges::find(shell_.game.reports, id, &Report::id);
        if (report != shell_.game.reports.end()) announce(*report);
    }
}

void ReportCards::announce(const Report& report) {
    shell_.sound.play(report.win ? "victory" : "defeat");
    const bool seen = report.battle && !report.battle->replay.empty();
    const bool fight = report.kind == ReportKind::field ||
                       (seen && (report.side == ReportSide::attack || report.hold_until > 0));
    if (fight && show_card) return show_card(report);
    shell_.toasts.show(report.title + " — отчёт в разделе «Отчёты»");
}
