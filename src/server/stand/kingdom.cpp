/*
 * Acts on the kingdom as a whole: fills it with idle players, changes alliances, moves its clock
 * and asks for saving. Work on players and the map goes through the realm, while the clock,
 * saving, status and sending the world anew also need the gate. Both sides must hear of a jump in
 * time, so the two time commands share one path.
 */
#include "base/clock.h"
#include "base/format.h"
#include "content/object_traits.h"
#include "server/gate.h"
#include "server/services/alliances.h"
#include "server/stand/command.h"

// The kingdom as a whole: its players and alliances, its clock and its storage.

namespace {

using namespace stand;

struct BotsAnswer {
    bool ok = true;
    std::size_t players = 0, objects = 0;
    double ms = 0;
    static constexpr Fields fields{field("ok", &BotsAnswer::ok), field("players", &BotsAnswer::players),
                                   field("objs", &BotsAnswer::objects), field("ms", &BotsAnswer::ms)};
};
/// New players who do nothing, in so many alliances.
BotsAnswer bots(Server& server, GameState&, int count, int alliances) {
    Realm& realm = server.realm;
    const double start = clocks::steady();
    for (int i = 0; i < count; ++i) {
        // Each join adds a player, so the number grows with every turn and a second call continues
        // where the first ended. It keeps ids and names apart and deals out the races in turn.
        const std::size_t n = realm.players().size();
        const Race race = RACE_KEYS[n % RACE_KEYS.size()];
        GameState* const bot = realm.join(Id(text::filled("b0b0b0b0-%04d-0000-0000-%012d", i % 10'000, n)),
                                          race, text::filled("Бот %d", n));
        if (!bot) break;
        // Deals the players out evenly: 5 players in 2 alliances get 0, 1, 0, 1, 0. At least one
        // alliance is assumed, which also avoids dividing by zero.
        const int alliance = i % std::max(1, alliances);
        // Written straight into the player, without the alliance service. It is done before the
        // city is shown, so that the city is shown with its alliance set.
        bot->alliance = Id(text::filled("botal%d", alliance));
        bot->alliance_tag = text::filled("Б%d", alliance);
        realm.show_city(*bot);
        bot->touch();
    }
    return {.players = realm.players().size(),
            .objects = realm.home.kingdom.objects.size(),
            .ms = (clocks::steady() - start) * 1000};
}

/// He joins it at once, whether it exists or not.
Done join_alliance(Server& server, GameState& player, Id alliance, const std::string& tag) {
    server.realm.service<Alliances>()->enter(player, alliance, tag);
    return {};
}

/// The flags and the fort of the player's alliance are built.
Done finish_land(Server& server, GameState& player) {
    MapObjects& objects = server.realm.home.kingdom.objects;
    // Gathered first, so that the objects change only after the walk over them has ended.
    std::vector<Id> unfinished;
    for (const ObjectKind kind : kinds_with<&ObjectTraits::is_stronghold>)
        for (const MapObject* const object : objects.of(kind))
            if (!player.alliance.empty() && object->alliance == player.alliance &&
                object->built_at > player.now())
                unfinished.push_back(object->id);
    for (const Id id : unfinished)
        objects.change(id, [&](MapObject& object) { object.built_at = player.now(); });
    return {};
}

struct LeastClient {
    bool ok = true;
    int build = 0;
    static constexpr Fields fields{field("ok", &LeastClient::ok), field("min_client", &LeastClient::build)};
};
LeastClient least_client(Server& server, GameState&, int build) {
    // Negative builds become 0; the value kept in the realm's record is the one answered.
    return {.build = server.realm.record.min_client = std::max(0, build)};
}

struct Time {
    bool ok = true;
    std::int64_t now = 0;
    static constexpr Fields fields{field("ok", &Time::ok), field("now", &Time::now)};
};
/// All of it passes at once.
Time pass_time(Server& server, GameState&, std::int64_t seconds) {
    Realm& realm = server.realm;
    server.gate.time_passed(seconds);
    realm.play(realm.now() + seconds);
    for (const GameState* const player : realm.players()) realm.unsent.add(player->uid);
    return {.now = realm.now()};
}
Time pass_time_to(Server& server, GameState& player, std::int64_t second) {
    const std::int64_t now = server.realm.now();
    // The clock does not go back: an earlier second is refused with the present time. From 1000 to
    // 1600 passes 600 seconds.
    if (second < now) return {false, now};
    return pass_time(server, player, second - now);
}

Done save(Server& server, GameState&) {
    // Marks all players, not just those changed since the last save, before the gate is asked to
    // save.
    for (const GameState* const player : server.realm.players()) server.realm.unsaved.add(player->uid);
    server.gate.save_wanted();
    return {};
}
ServerStatus status(Server& server, GameState&) { return server.gate.status(); }

Done show_world(Server& server, GameState& player) {
    server.gate.show_world(player.uid);
    return {};
}

constexpr Command KINGDOM_COMMANDS[] = {
    {"bots", 1, run<&bots>},
    {"min_client", 1, run<&least_client>},
    {"time", 1, run<&pass_time>},
    {"time_to", 1, run<&pass_time_to>},
    {"alliance", 2, run<&join_alliance>},
    {"fort_ready", 0, run<&finish_land>},
    {"save", 0, run<&save>},
    {"status", 0, run<&status>},
    {"resend_world", 0, run<&show_world>},
};

}  // namespace

std::span<const Command> stand::of_kingdom() { return KINGDOM_COMMANDS; }
