#include "server/new_reports.h"

#include "game/march/battle_report.h"
#include "game/numbered.h"

namespace {

/// Reports that have been told are kept as their text.
Report whole(const Report::Text& text) {
    Report report;
    static_cast<void>(json::parse(text.whole(), report, {.form = Form::store}));  // we wrote it
    return report;
}

}  // namespace

void look_at_new_reports(const GameState& player, OrderedMap<Id, int>& seen,
                         const std::function<void(const Report&)>& look) {
    // They are numbered as they come.
    const int last = player.reports.empty() ? 0 : number_in(player.reports.front().id);
    int* const known = seen.find(player.uid);
    if (!known) seen[player.uid] = last;
    if (!known || *known >= last) return;
    const int before = std::exchange(*known, last);
    for (const Report& report : player.reports) {
        if (number_in(report.id) <= before) return;
        if (report.text)
            look(whole(*report.text));
        else
            look(report);
    }
}
