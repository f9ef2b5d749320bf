#include "game/march/report_head.h"

#include <fmt/format.h>

#include "base/format.h"
#include "base/text.h"
#include "base/zip.h"
#include "game/march/reports.h"

namespace {

std::string shortened(const std::string& line) {
    constexpr std::size_t LONGEST = 110, KEPT = 108;
    const std::u32string signs = text::decode(line);
    return signs.size() <= LONGEST ? line : text::encode(signs.substr(0, KEPT)) + "…";
}

std::string second_line(const Report& report) {
    if (report.kind == ReportKind::scout && report.scout) {
        double res = 0;
        for (const auto& [kind, amount] : report.scout->resources) res += amount;
        return text::filled("ресурсов ≈ %s · войск ≈ %s · стена %d ур. · героев %d", text::fmt(res),
                            text::fmt(army_size(report.scout->troops)), report.scout->wall,
                            report.scout->heroes.size());
    }
    const bool is_note = report.kind == ReportKind::market || report.kind == ReportKind::reinforce ||
                         report.kind == ReportKind::scouted || report.kind == ReportKind::scout_fail;
    return is_note && !report.extra.empty() ? shortened(report.extra.front()) : "";
}

/// Whether the report is what its text says.
bool is_text_new(const Report& report) {
    return report.text && report.text->read == report.read && report.text->hold_until == report.hold_until;
}

}  // namespace

Report::Text::Text(const Report& report) : id(report.id), read(report.read), hold_until(report.hold_until) {
    const std::string text = json::text(report, Form::store);
    size = text.size();
    packed = zip::pack(text, zip::Effort::fast);
    packed.shrink_to_fit();
}

std::string Report::Text::whole() const {
    return zip::unpack(packed, size).value();  // we packed it
}

void Report::write_json(json::Writer& out) const {
    if (is_text_new(*this)) return out.raw(text->whole());
    if (!text) return json::write_fields(out, *this);
    Report whole;
    static_cast<void>(json::parse(text->whole(), whole));  // we wrote it
    whole.read = read;
    whole.hold_until = hold_until;
    json::write_fields(out, whole);
}

std::string rules::event_of(const Report& report) {
    if (report.head) return report.head->event;
    // It can end sooner in one place than in the other, after an order.
    if (report.battle && !report.battle->march.empty())
        return fmt::format("{}@{}", report.battle->march.text(), report.time - report.battle->seconds);
    return fmt::format("{}:{}:{}@{}", name_of(report.kind), report.target_id.text(), report.target,
                       report.time);
}

ReportHeader rules::report_head(const Report& report) {
    constexpr std::size_t LONGEST_NAME = 40;
    if (report.head) {
        ReportHeader known = *report.head;
        known.read = report.read;
        known.hold_until = report.hold_until;
        return known;
    }
    ReportHeader head{.id = report.id,
                      .kind = report.kind,
                      .side = report.side,
                      .title = report.title,
                      .time = report.time,
                      .read = report.read,
                      .win = report.win,
                      .hold_until = report.hold_until,
                      .line = second_line(report),
                      .event = event_of(report)};
    if (!report.battle) return head;
    const BattleReport& battle = *report.battle;
    const LossSums sums = loss_sums(report);
    head.role = battle.role;
    head.is_defence = battle.role == FieldRole::def;
    head.seconds = battle.seconds;
    head.lost = sums.total();
    head.enemy_lost = enemy_loss(battle);
    head.hospital = sums.hospital;
    head.dead = sums.dead;
    head.light = sums.light;
    head.back = sums.back;
    head.enemy = {battle.enemy.kind, text::encode(text::decode(battle.enemy.name).substr(0, LONGEST_NAME)),
                  battle.enemy.race};
    return head;
}

Report rules::headed_report(const ReportHeader& head) {
    Report report{.id = head.id,
                  .kind = head.kind,
                  .side = head.side,
                  .title = head.title,
                  .time = head.time,
                  .read = head.read,
                  .win = head.win,
                  .hold_until = head.hold_until};
    report.head = head;
    return report;
}

void rules::keep_as_text(Report& report) {
    if (is_text_new(report)) return;
    auto text = std::make_shared<const Report::Text>(report);
    report = headed_report(report_head(report));
    report.text = std::move(text);
}

void rules::mark_read(GameState& state, Id id) {
    for (Report& report : state.reports)
        if (report.id == id) report.read = true;
    ++state.reports_v;
}
