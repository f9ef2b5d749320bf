#include "server/report_news.h"

namespace {

const Report* report_of(const GameState& player, Id id) {
    const auto found = std::ranges::find(player.reports, id, &Report::id);
    return found == player.reports.end() ? nullptr : &*found;
}

}  // namespace

ReportNews::ReportNews(Realm& realm, Clients& clients) : realm_(realm), clients_(clients) {
    // Fights at walls may still have been shown when the kingdom stopped.
    for (const GameState* const player : realm.players())
        for (const Report& report : player->reports)
            if (report.hold_until > realm.now()) add(*player, report);
    reported_ = realm.reported.connect(
        [this](const GameState& player, const Report& report) { add(player, report); });
}

void ReportNews::add(const GameState& player, const Report& report) {
    if (report.hold_until > realm_.now())
        held_.push_back({player.uid, report.id, report.hold_until});
    else
        new_[player.uid].push_back({report.id, player.reports_v});
}

void ReportNews::tell() {
    std::erase_if(held_, [this](const Held& held) {
        if (held.until > realm_.now()) return false;
        new_[held.uid].push_back({held.report, realm_.player(held.uid)->reports_v});
        return true;
    });
    for (const auto& [uid, reports] : std::exchange(new_, {})) {
        if (Client* const client = clients_.of(uid)) tell(*client, reports);
        // Now rather than all at once when they are saved.
        for (Report& report : realm_.player(uid)->reports) rules::keep_as_text(report);
    }
}

void ReportNews::tell(Client& client, const std::vector<New>& reports) {
    constexpr std::size_t MOST = 5;  ///< more of them come in short
    if (client.protocol < 2) return;
    if (reports.size() > MOST) return send_heads(client);
    for (const auto& [id, version] : reports)
        if (const Report* const report = report_of(*client.player, id))
            clients_.send(client,
                          ReportMessage{version, rules::report_head(*report), Written<Report>(*report)});
}

void ReportNews::send_heads(Client& client) {
    HeadsMessage message{.version = client.player->reports_v};
    for (const Report& report : client.player->reports) message.heads.push_back(rules::report_head(report));
    clients_.send(client, message);
}

ReportAnswer ReportNews::find(const GameState& player, Id id) const {
    if (const Report* const report = report_of(player, id)) return {.report = *report};
    return {.ok = false, .text = ReportAnswer::GONE};
}
