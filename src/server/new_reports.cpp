#include "server/new_reports.h"

#include <charconv>

#include "game/march/battle_report.h"

namespace {

/// Reports are numbered as they come.
int number_of(const Report& report) {
    const std::string_view id = report.id.text();
    int number = -1;
    if (id.starts_with('r')) std::from_chars(id.data() + 1, id.data() + id.size(), number);
    return number;
}

/// Reports that have been told are kept as their text.
Report whole(const Report::Text& text) {
    Report report;
    static_cast<void>(json::parse(text.whole(), report, {.form = Form::store}));  // we wrote it
    return report;
}

}  // namespace

void look_at_new_reports(const GameState& player, OrderedMap<Id, int>& seen,
                         const std::function<void(const Report&)>& look) {
    const int last = player.reports.empty() ? 0 : number_of(player.reports.front());
    int* const known = seen.find(player.uid);
    if (!known) seen[player.uid] = last;
    if (!known || *known >= last) return;
    const int before = std::exchange(*known, last);
    for (const Report& report : player.reports) {
        if (number_of(report) <= before) return;
        if (report.text)
            look(whole(*report.text));
        else
            look(report);
    }
}
