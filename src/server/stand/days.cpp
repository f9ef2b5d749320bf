/*
 * Shows and shifts the days by which daily things are counted, for one player and for the services
 * that keep days of their own. Service records are never touched in place: they are read as the
 * service would store them, changed as copies and handed back for the service to take. The largest
 * command makes three snapshots with the same reader: before the shift, right after it, and once
 * the player's state and two of the services have been loaded or begun anew. A smaller one moves
 * the creation time of the kingdom.
 */
#include "game/save.h"
#include "server/season/live_events.h"
#include "server/social/social_state.h"
#include "server/stand/command.h"

// What renews daily, and the age of the kingdom.

namespace {

using namespace stand;

// The key must belong to a service of the realm, since the result of the search is dereferenced
// unchecked.
Service& service_of(const Server& server, std::string_view key) {
    return **std::ranges::find_if(server.realm.services(),
                                  [key](const auto& one) { return one->key() == key; });
}

/// What the service of that key would store now.
template <class Record>
Record record_of(const Server& server, std::string_view key) {
    // This is a copy, so changes to it reach the service only through `give`. The result of the
    // parse is dropped, and the caller is not told whether it failed.
    Record record;
    static_cast<void>(json::parse(service_of(server, key).stored().text, record, {.form = Form::store}));
    return record;
}

/// The service goes on as if it had stored that.
template <class Record>
bool give(const Server& server, std::string_view key, const Record& record) {
    // `take` answers with something true when it fails, so the negation makes true mean that the
    // record was accepted.
    return !service_of(server, key).take(json::text(record, Form::store));
}

// Mirrors one entry of what the market service stores, so that its record can be read and written
// back here. The keys must match those of the service, "recv" included.
struct MarketDay {
    std::int64_t day = -1;
    double sent = 0, received = 0;
    static constexpr Fields fields{field("day", &MarketDay::day), field("sent", &MarketDay::sent),
                                   field("recv", &MarketDay::received)};
};
using MarketDays = OrderedMap<Id, MarketDay>;

// One snapshot of all day marks, flat so that two of them can be compared key by key. Marks that
// the player has no record for keep their defaults, such as -1 for `arena_day`.
struct DayKeys {
    bool ok = true;
    Day activity, last, shop, gold, expedition;  ///< when each was used last
    NumberSet opened;
    int tries = 0, bought = 0, streak = 0;
    std::int64_t arena_day = -1, market_day = -1;
    int arena_tries = 0;
    Id time_zone, social_zone, events_zone;
    int day_left = 0;
    std::int64_t now = 0, day_number = 0;
    Day today;
    std::string event;
    std::int64_t event_start = 0, event_end = 0, event_points = 0;
    std::int64_t season = -1, season_start = 0, season_end = 0, season_points = 0;

    static constexpr Fields fields{field("ok", &DayKeys::ok),
                                   field("act", &DayKeys::activity),
                                   field("got", &DayKeys::opened),
                                   field("last", &DayKeys::last),
                                   field("shop", &DayKeys::shop),
                                   field("gold", &DayKeys::gold),
                                   field("exp", &DayKeys::expedition),
                                   field("exp_tries", &DayKeys::tries),
                                   field("exp_bought", &DayKeys::bought),
                                   field("streak", &DayKeys::streak),
                                   field("arena_day", &DayKeys::arena_day),
                                   field("arena_tries", &DayKeys::arena_tries),
                                   field("market_day", &DayKeys::market_day),
                                   field("tz", &DayKeys::time_zone),
                                   field("wtz", &DayKeys::social_zone),
                                   field("etz", &DayKeys::events_zone),
                                   field("day_left", &DayKeys::day_left),
                                   field("now", &DayKeys::now),
                                   field("key", &DayKeys::today),
                                   field("day_no", &DayKeys::day_number),
                                   field("ev_id", &DayKeys::event),
                                   field("ev_start", &DayKeys::event_start),
                                   field("ev_end", &DayKeys::event_end),
                                   field("ev_pts", &DayKeys::event_points),
                                   field("season_n", &DayKeys::season),
                                   field("season_start", &DayKeys::season_start),
                                   field("season_end", &DayKeys::season_end),
                                   field("sp", &DayKeys::season_points)};
};
// Joins two sources: the live state of the player, and the stored form of the social, market and
// events services. It changes nothing, so it can be called again between the steps of a longer
// command.
DayKeys day_keys(Server& server, GameState& player) {
    const DailyState& daily = player.daily;
    const auto now = static_cast<double>(player.now());
    DayKeys keys{.last = daily.last,
                 .gold = daily.summon.gold_day,
                 .streak = daily.streak,
                 .time_zone = daily.time_zone,
                 .day_left = day_left(now),
                 .now = player.now(),
                 .day_number = Day::at(now).number,
                 .today = Day::at(now)};
    // The comma keeps both assignments under the one condition; activity, shop and expedition are
    // optional parts of the daily state, and an absent one leaves its keys at their defaults.
    if (daily.activity) keys.activity = daily.activity->day, keys.opened = daily.activity->opened;
    if (daily.shop) keys.shop = daily.shop->day;
    if (daily.expedition) {
        keys.expedition = daily.expedition->day;
        keys.tries = daily.expedition->tries;
        keys.bought = static_cast<int>(daily.expedition->bought.size());
    }
    const auto social = record_of<SocialState>(server, "social");
    // A player without an arena record keeps day -1 and zero tries.
    if (const ArenaRecord* const arena = social.arena.find(player.uid))
        keys.arena_day = arena->day, keys.arena_tries = arena->tries;
    keys.social_zone = social.time_zone;
    keys.market_day = record_of<MarketDays>(server, "market").get(player.uid).day;
    const auto events = record_of<EventsRecord>(server, "events");
    keys.events_zone = events.time_zone;
    keys.event = events.event.id;
    keys.event_start = events.event.start, keys.event_end = events.event.end;
    keys.event_points = events.event.points.get(player.uid);
    keys.season = events.pass.number;
    keys.season_start = events.pass.start, keys.season_end = events.pass.end;
    keys.season_points = events.pass.points.get(player.uid);
    return keys;
}

// The same player seen three times: untouched, with the shifted days, and after loading them
// again. `ok` turns false when a service refuses its record or the player's state does not load.
struct LegacyAnswer {
    bool ok = true;
    DayKeys before, legacy, after;
    static constexpr Fields fields{field("ok", &LegacyAnswer::ok), field("before", &LegacyAnswer::before),
                                   field("legacy", &LegacyAnswer::legacy),
                                   field("after", &LegacyAnswer::after)};
};
/// Gives the player and the kingdom the days of an older version, which began three hours earlier, and reads
/// all again as if it had been stored so. "next": the next event had begun already.
LegacyAnswer days_of_old(Server& server, GameState& player, const std::string& order) {
    constexpr int EARLIER = 3 * 3600;
    auto* const events = server.realm.service<LiveEvents>();
    // Comes before the first snapshot, so that "before" already shows the event that was begun.
    if (order == "next") events->begin_next();
    LegacyAnswer answer{.before = day_keys(server, player)};
    auto record = record_of<EventsRecord>(server, events->key());
    // All four bounds move by the same 10800 seconds, so the event and the season keep their
    // lengths.
    for (std::int64_t* const time :
         {&record.event.start, &record.event.end, &record.pass.start, &record.pass.end})
        *time -= EARLIER;
    record.time_zone = {};
    answer.ok = give(server, events->key(), record);
    // Looking three hours ahead gives the day that the earlier boundary would have reached. One
    // hour before the day changes, `then` is already the next day; ten hours before, it equals
    // today and the replacements below alter nothing.
    const Day today = player.today(), then = Day::at(player.sys_time() + EARLIER);
    auto social = record_of<SocialState>(server, "social");
    // This goes over the arena records of all players, as does the market loop below, while the
    // daily state further down is changed for this player alone. Only marks of today move; older
    // days stay as they are.
    for (auto& [uid, arena] : social.arena)
        if (arena.day == today.number) arena.day = then.number;
    social.time_zone = {};
    auto market = record_of<MarketDays>(server, "market");
    for (auto& [uid, traffic] : market)
        if (traffic.day == today.number) traffic.day = then.number;
    // `answer.ok` stands last so that an earlier refusal of the events record does not keep these
    // two from being given. If the social record is refused, the market record is not given at
    // all.
    answer.ok = give(server, "social", social) && give(server, "market", market) && answer.ok;
    DailyState& daily = player.daily;
    // Replaces a mark only when it names today, so a gift taken last week does not turn into one
    // taken just now.
    const auto change = [&](Day& day) {
        if (day == today) day = then;
    };
    change(daily.last);
    change(daily.summon.gold_day);
    change(daily.summon.card_day);
    if (daily.activity) change(daily.activity->day);
    if (daily.shop) change(daily.shop->day);
    if (daily.expedition) change(daily.expedition->day), change(daily.expedition->bought_day);
    daily.time_zone = {};
    // Must be taken before the reload below, which may change the marks again.
    answer.legacy = day_keys(server, player);
    // The state goes through its stored form and back, so the player is loaded from text that
    // holds the shifted days and no time zone. `apply_state` answers with something true on
    // failure, hence the negation.
    const std::string stored = state_text(player, Form::store);
    answer.ok &= !apply_state(player, stored, Form::store);
    // The events and social services begin again on the records given above. The last snapshot has
    // to wait for both.
    events->begin();
    service_of(server, "social").begin();
    answer.after = day_keys(server, player);
    return answer;
}

struct AgeAnswer {
    bool ok = true;
    std::int64_t created = 0;
    static constexpr Fields fields{field("ok", &AgeAnswer::ok), field("created", &AgeAnswer::created)};
};
// Days may be a fraction: 0.5 puts the creation half of `DAY_S` before now. The spawn record holds
// its own copy of the time, so both are set together and stay equal.
AgeAnswer grow_old(Server& server, GameState&, double days) {
    Realm& realm = server.realm;
    realm.record.created = realm.now() - math::to_int<std::int64_t>(days * DAY_S);
    realm.spawn.created = realm.record.created;
    return {.created = realm.record.created};
}

// The number is the fewest arguments the command accepts, checked before it runs. "legacy_msk" has
// 0 because its "next" may be left out.
constexpr Command DAY_COMMANDS[] = {
    {"daykeys", 0, run<&day_keys>},
    {"legacy_msk", 0, run<&days_of_old>},
    {"world_age", 1, run<&grow_old>},
};

}  // namespace

std::span<const Command> stand::of_days() { return DAY_COMMANDS; }
