#include "server/player_record.h"

#include <algorithm>
#include <cassert>

#include "base/base64.h"
#include "base/zip.h"
#include "game/march/report_head.h"
#include "game/save.h"

namespace {

std::string with_reports(std::string_view state, std::string_view reports) {
    std::string whole;
    whole.reserve(state.size() + reports.size() + 16);
    return whole.append("{\"reports\":[").append(reports).append("],").append(state.substr(1));
}

std::string without_reports(GameState& player) {
    constexpr std::string_view NONE = "\"reports\":[],";
    std::vector<Report> reports = std::exchange(player.reports, {});
    std::string state = state_text(player, Form::store);
    player.reports = std::move(reports);
    const std::size_t at = state.find(NONE);
    assert(at != std::string::npos);
    return state.erase(at, NONE.size());
}

std::shared_ptr<const Report::Text> without_replay(const Report::Text& text) {
    Report report;
    static_cast<void>(json::parse(text.whole(), report, {.form = Form::store}));
    if (report.battle) report.battle->replay = {};
    rules::keep_as_text(report);
    return report.text;
}

/// Its size when it is whole, and what it is packed to.
using PackedReport = std::pair<std::size_t, std::string>;

/// A broken one stays as it is, and whoever reads the player then refuses him.
std::string unpacked(const json::Raw& report) {
    PackedReport packed;
    static_cast<void>(json::parse(report.text, packed));
    const auto stream = base64::decode(packed.second);
    return (stream ? zip::unpack(*stream, packed.first) : std::nullopt).value_or(report.text);
}

/// Looks no further than it has to: they are long.
Id id_of(const json::Raw& report) {
    Id id;
    json::Reader in(report.text);
    in.object([&](std::string_view key) {
        if (key != "id") return in.skip();
        static_cast<void>(json::read(in, id));
        return false;
    });
    return id;
}

}  // namespace

PlayerRecord PlayerRecord::of(GameState& player, const std::string& salt) {
    PlayerRecord record{.uid = player.uid, .salt = salt};
    for (Report& report : player.reports) {
        rules::keep_as_text(report);
        record.reports.push_back(report.text);
    }
    record.state = without_reports(player);
    return record;
}

std::size_t PlayerRecord::size() const {
    std::size_t size = state.size();
    for (const auto& report : reports) size += report->size + 1;
    return size;
}

std::string PlayerRecord::item() const {
    std::string list;
    for (const auto& report : reports) (list.empty() ? list : list += ',') += report->whole();
    return "{\"uid\":" + json::text(uid) + ",\"salt\":" + json::text(salt) +
           ",\"state\":" + with_reports(state, list) + "}";
}

std::string PlayerRecord::part(const Reports& stored) const {
    PlayerPart part{.state = {state}, .salt = salt};
    for (const auto& report : reports) {
        const bool is_stored = std::ranges::find(stored, report) != stored.end();
        part.reports.push_back(
            {is_stored ? json::text(report->id)
                       : json::text(PackedReport{report->size, base64::encode(report->packed)})});
    }
    return json::text(part, Form::store);
}

void PlayerRecord::slim() {
    constexpr std::size_t WHOLE = 10, MOST = 60'000;
    for (std::size_t i = WHOLE; i < reports.size(); ++i) reports[i] = without_replay(*reports[i]);
    while (reports.size() > WHOLE && size() - state.size() > MOST) reports.pop_back();
    for (std::size_t i = reports.size(); i > 0 && size() > RECORD_LIMIT; --i)
        reports[i - 1] = without_replay(*reports[i - 1]);
}

RecordGlimpse glimpse_of(std::string_view record) {
    RecordGlimpse glimpse;
    return record.empty() || json::parse(record, glimpse) ? RecordGlimpse() : glimpse;
}

std::string PlayerPart::whole(const RecordGlimpse& own) const {
    OrderedMap<Id, const std::string*> stored;
    for (const json::Raw& report : own.reports) stored[id_of(report)] = &report.text;

    std::string list;
    const auto add = [&list](std::string_view report) { (list.empty() ? list : list += ',') += report; };
    for (const json::Raw& report : reports) {
        Id id;
        if (report.text.starts_with('"') && !json::parse(report.text, id)) {
            if (const std::string* const text = stored.get(id)) add(*text);
        } else {
            add(report.text.starts_with('[') ? unpacked(report) : report.text);
        }
    }
    return with_reports(state.text, list);
}
