#include "life/prizes_book.h"

#include "base/format.h"
#include "game/march/report.h"
#include "game/season/events.h"
#include "game/season/pass.h"
#include "server/season/live_view.h"

bool PrizesBook::give(Id player, const std::string& prize) {
    return given_.insert(std::string(player.text()) + ' ' + prize).second;
}

bool PrizesBook::hear(Id player, const std::string& text, std::int64_t now) {
    if (text.starts_with("Пропуск"))
        return give(player,
                    text::filled("%d %s", pass::season_at(now).number, text.substr(0, text.find(':'))));
    for (const char* const prize :
         {" очков — ", "-е место — ", "-м месте — ", " среди альянсов — ", " по очкам — "})
        if (const std::size_t end = text.find(prize); end != text.npos)
            return give(player, live::event_at(now).id + ' ' + text.substr(0, end));
    return true;
}

PrizesBook::Account& PrizesBook::account(Id player, std::int64_t now) {
    Account& account = accounts_[player];
    const std::int64_t season = pass::season_at(now).number;
    if (account.season != season) account = {.season = season};
    return account;
}

void PrizesBook::count(const GameState& player, const Report& report, std::int64_t now) {
    if (report.win && report.time >= live::event_at(now).start) ++account(player.uid, now).victories;
}

void PrizesBook::close_event(const Realm& realm) {
    for (const GameState* const player : realm.players())
        if (const auto event = live_view(realm, *player).event)
            account(player->uid, realm.now()).of_events += event->pts;
}

std::string PrizesBook::fault(const Realm& realm, const GameState& player) const {
    const LiveView view = live_view(realm, player);
    const Account known = accounts_.get(player.uid);
    const Account account = known.season == pass::season_at(realm.now()).number ? known : Account();
    const std::int64_t owed = account.of_events + view.event->pts + account.victories * pass::POINTS_PER_WIN;
    if (view.season->points == owed) return "";
    return text::filled("очков сезона %d вместо %d", view.season->points, owed);
}
