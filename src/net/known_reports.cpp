#include "net/known_reports.h"

#include <algorithm>

#include "game/march/reports.h"
#include "game/numbered.h"

namespace {

constexpr std::size_t WHOLE = 10, TOLD = 80;

}  // namespace

void KnownReports::attach(GameState& game) {
    game_ = &game;
    // Also those that were foreseen here, before the kingdom sends them.
    added_ = game.report_added.connect([this](const Report& report) {
        told_.push_back({is_foreseen(report) ? Id() : report.id, report.time, rules::event_of(report)});
    });
}

void KnownReports::clear() {
    restart();
    version_ = -1;
    whole_.clear();
    told_.clear();
}

bool KnownReports::lacks_heads(int before) {
    // A report that was read here has raised the number at both ends.
    if (version_ >= 0) version_ = std::max(version_, before);
    if (!has_heads_ || asks_heads_ || game_->reports_v <= version_) return false;
    return asks_heads_ = true;
}

void KnownReports::take(const HeadsMessage& message) {
    std::vector<Report> all;
    for (const ReportHeader& head : message.heads) {
        const auto known = std::ranges::find(game_->reports, head.id, &Report::id);
        // What was foreseen here may have ended otherwise in the kingdom, or have another number there.
        const bool is_same = known != game_->reports.end() && !is_foreseen(*known) &&
                             known->title == head.title && known->time == head.time;
        // He may have read it while these heads were on their way.
        const bool is_read = head.read || (has_heads_ && is_same && known->read);
        all.push_back(is_same && !known->head ? std::move(*known) : rules::headed_report(head));
        all.back().read = is_read;
        if (!rules::report_held(all.back(), game_->sys_time()))
            told_.push_back({head.id, head.time, head.event});
    }
    // Nothing of it is only foreseen any more.
    whole_.clear();
    for (const Report& report : all)
        if (!report.head) whole_.insert(whole_.begin(), report.id);
    game_->reports = std::move(all);
    version_ = message.version;
    has_heads_ = true;
    asks_heads_ = false;
    shorten();
    game_->touch();
}

void KnownReports::take(const ReportMessage& message, Report report) {
    version_ = std::max(version_, message.version);
    renumber(report);
    std::vector<Report>& all = game_->reports;
    auto known = std::ranges::find(all, report.id, &Report::id);
    report.read = message.head.read || (known != all.end() && known->read);
    const bool has_place = known != all.end() && !is_foreseen(*known);
    if (known == all.end()) known = all.insert(all.begin(), rules::headed_report(message.head));
    // Their numbers tell which is newer, whatever came first here.
    if (!has_place) {
        Report moved = std::move(*known);
        all.erase(known);
        all.insert(std::ranges::find_if(
                       all, [&](const Report& each) { return number_in(each.id) < number_in(report.id); }),
                   std::move(moved));
    }
    rules::forget_oldest(all, report.side);
    keep(report);
    if (!is_told(report)) game_->report_added(report);
    game_->touch();
}

/// What was foreseen here may have got another number in the kingdom, where more had happened. Then two
/// reports exchange theirs, or one makes room. What is foreseen from now on gets a later one.
void KnownReports::renumber(const Report& real) {
    game_->next_id = std::max(game_->next_id, number_in(real.id) + 1);
    std::vector<Report>& all = game_->reports;
    const auto holder = std::ranges::find(all, real.id, &Report::id);
    const auto foreseen = std::ranges::find_if(all, [&](const Report& known) {
        return is_foreseen(known) && rules::event_of(known) == rules::event_of(real);
    });
    if (holder == foreseen) return;
    if (holder != all.end() && !is_foreseen(*holder)) {
        if (foreseen != all.end()) all.erase(foreseen);  // its head came first
        return;
    }
    const Id free = foreseen != all.end() ? foreseen->id : Id("r" + std::to_string(game_->next_id++));
    for (Report& known : all)
        if (known.id == real.id)
            known.id = free;
        else if (known.id == free)
            known.id = real.id;
}

bool KnownReports::is_foreseen(const Report& known) const {
    return !known.head && std::ranges::count(whole_, known.id) == 0;
}

/// Whether the player has heard of it: when it was foreseen, or by the same report.
bool KnownReports::is_told(const Report& real) {
    const std::string event = rules::event_of(real);
    const auto told = std::ranges::find_if(told_, [&](const Told& each) {
        if (each.event.empty()) return each.report == real.id;  // an older kingdom's head
        const bool is_same = each.report == real.id && each.time == real.time;
        return each.event == event && (each.report.empty() || is_same);
    });
    if (told == told_.end()) return false;
    told->report = real.id, told->time = real.time;
    return true;
}

bool KnownReports::knows(const std::string& event) const {
    const auto tells_it = [&](const Report& known) { return rules::event_of(known) == event; };
    return std::ranges::find(told_, event, &Told::event) != told_.end() ||
           std::ranges::any_of(game_->reports, tells_it);
}

void KnownReports::keep(Report report) {
    const auto place = std::ranges::find(game_->reports, report.id, &Report::id);
    if (place == game_->reports.end()) return;
    std::erase(whole_, report.id);
    whole_.push_back(report.id);
    report.read = report.read || place->read;
    *place = std::move(report);
    shorten();
    game_->touch();
}

void KnownReports::drop(Id report) {
    std::erase_if(game_->reports, [&](const Report& known) { return known.id == report; });
    game_->touch();
}

/// Of all but the latest only the heads stay: whole ones are large.
void KnownReports::shorten() {
    std::erase_if(whole_, [this](Id id) {
        const auto known = std::ranges::find(game_->reports, id, &Report::id);
        return known == game_->reports.end() || known->head;
    });
    while (whole_.size() > WHOLE) {
        const auto id = std::ranges::find_if(whole_, [this](Id each) { return each != open; });
        Report& oldest = *std::ranges::find(game_->reports, *id, &Report::id);
        oldest = rules::headed_report(rules::report_head(oldest));
        whole_.erase(id);
    }
    if (told_.size() > TOLD) told_.erase(told_.begin(), told_.end() - TOLD);
}
