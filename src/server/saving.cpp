#include "base/clock.h"
#include "base/log.h"
#include "server/keeper.h"
#include "server/world_record.h"

// How a kingdom is saved. Its parts are written under keys of their own, and count from the moment at which
// the core that names them is stored. Only then the players' own records follow.

namespace {

bool is_long_ago(double failure) {
    constexpr double HOUR = 3600;
    return clocks::steady() - failure > HOUR;
}

std::string part_key(std::int64_t generation, std::size_t place) {
    return (generation % 2 == 1 ? "world_a" : "world_b") + std::to_string(place);
}

/// The core's call, which also deletes parts.
struct CoreCall {
    WorldCore world;
    std::vector<std::string> del;

    static constexpr Fields fields{field("world", &CoreCall::world), field("del", &CoreCall::del)};
};
struct DeleteCall {
    std::vector<std::string> del;

    static constexpr Fields fields{field("del", &DeleteCall::del)};
};

std::string part_call(const std::string& key, const WorldPart& part) {
    return "{\"wparts\":[{\"key\":" + json::text(key) + ",\"value\":" + json::text(part) + "}]}";
}

}  // namespace

/// The kingdom at one moment.
struct Keeper::Snapshot {
    std::vector<PlayerRecord> players;
    OrderedMap<std::string, json::Raw> world;
    WorldCore core;
};

Task<bool> Keeper::save(Realm& realm, bool always) {
    while (is_saving_) co_await saved_.next();
    if (is_detached_ || (realm.unsaved.empty() && !always)) co_return true;
    is_saving_ = true;
    const double start = clocks::steady();
    Snapshot snapshot = copy(realm);
    const bool good = co_await store(realm, std::move(snapshot));
    stat.ms = (clocks::steady() - start) * 1000;
    ++stat.saves;
    is_saving_ = false;
    saved_.come();
    co_return good;
}

Keeper::Snapshot Keeper::copy(Realm& realm) {
    Snapshot snapshot;
    for (const Id uid : realm.unsaved.take()) {
        GameState& player = *realm.player(uid);
        player.last_seen = std::max(player.last_seen, realm.now());  // all that was due has happened
        snapshot.players.push_back(PlayerRecord::of(player, realm.salt_of(uid)));
        snapshot.players.back().state.insert(1, mark_);
    }
    snapshot.world = world_texts(realm, objects_);
    stat.world_bytes = 0;
    for (const auto& [key, value] : snapshot.world) stat.world_bytes += value.text.size();
    stat.object_bytes = snapshot.world.at("objs").text.size();
    static_cast<RealmRecord&>(snapshot.core) = realm.record;
    snapshot.core.next_id = realm.spawn.next_id;
    snapshot.core.now = realm.now();
    return snapshot;
}

Task<bool> Keeper::store(Realm& realm, Snapshot snapshot) {
    std::vector<std::string> keys;
    bool good = co_await store_parts(snapshot, keys);
    if (good) good = co_await store_core(snapshot, keys);
    if (good) {
        stat.world_fail = 0;
        good = co_await store_players(realm, std::move(snapshot.players));
    } else {
        for (const PlayerRecord& player : snapshot.players) realm.unsaved.add(player.uid);
        constexpr int MANY = 3;
        if (++stat.world_fail >= MANY)
            logs::error("dalvorn: ERROR мир не сохраняется {} раз подряд, {} байт, частей {}",
                        stat.world_fail, stat.world_bytes, stat.parts);
    }
    co_return good;
}

Task<bool> Keeper::store_parts(Snapshot& snapshot, std::vector<std::string>& keys) {
    Packer packer(stat.generation + 1);
    stat.parts = stat.part_max_bytes = 0;
    co_await store_.pause(0);  // the copy was enough for one frame
    co_await pause_at("world");
    std::vector<WorldPiece> pieces;
    for (auto& [key, value] : snapshot.world) cut({"d", key}, std::exchange(value.text, {}), pieces);
    for (auto player = snapshot.players.begin();; ++player) {
        for (WorldPiece& piece : pieces)
            if (const auto full = packer.add(std::move(piece)))
                if (!co_await store_part(*full, keys)) co_return false;
        if (player == snapshot.players.end()) break;
        pieces.clear();
        cut({"players", std::string(player->uid.text())}, player->part(reports_[player->uid]), pieces);
    }
    const auto last = packer.finish();
    co_return !last || co_await store_part(*last, keys);
}

Task<bool> Keeper::store_part(const WorldPart& part, std::vector<std::string>& keys) {
    const std::size_t place = stat.parts++;
    const std::string& key = keys.emplace_back(part_key(part.generation, place));
    keys_.insert(key);
    std::string call = part_call(key, part);
    const std::size_t size = call.size();
    stat.part_max_bytes = std::max(stat.part_max_bytes, size);
    const StoreAnswer answer = co_await store_.call("ks_save", std::move(call));
    if (!answer.ok()) {
        note_failure(fmt::format("часть мира {} ({} байт): {}", keys.back(), size, answer.error));
        co_return false;
    }
    co_await pause_at("part:" + std::to_string(place));
    co_return true;
}

/// An answer that never came may belong to a core that is stored. Its parts must stay as they are then, so
/// this asks until it knows.
Task<bool> Keeper::store_core(Snapshot& snapshot, const std::vector<std::string>& keys) {
    constexpr double PAUSE = 2;
    snapshot.core.generation = stat.generation + 1;
    snapshot.core.parts = keys;
    std::vector<std::string> stale;
    std::ranges::set_difference(keys_, std::set(keys.begin(), keys.end()), std::back_inserter(stale));
    const bool pauses = rules_.pause_at == "core";
    const CoreCall call{snapshot.core, pauses ? std::vector<std::string>{} : stale};
    const std::string text = json::text(call, Form::store);
    StoreAnswer answer = co_await store_.call("ks_save", text);
    while (!answer.ok()) {
        note_failure("ядро мира: " + answer.error);
        if (answer.is_known) co_return false;
        co_await store_.pause(PAUSE);
        answer = co_await store_.call("ks_save", text);
    }
    stat.generation = snapshot.core.generation;
    stat.core = keys.size();
    keys_ = std::set(keys.begin(), keys.end());
    stat.orphans = 0;
    if (pauses) {
        co_await pause_at("core");
        std::string old = json::text(DeleteCall{stale});
        co_await store_.call("ks_save", std::move(old));
    }
    co_return true;
}

Task<bool> Keeper::store_players(Realm& realm, std::vector<PlayerRecord> players) {
    bool good = true;
    for (std::size_t next = 0; next < players.size();) {
        const std::size_t first = next;
        std::string items;
        while (next < players.size()) {
            PlayerRecord& player = players[next];
            if (player.size() > RECORD_LIMIT) player.slim();
            if (player.size() > RECORD_LIMIT)
                logs::warning("dalvorn: состояние игрока {} — {} байт даже без старых отчётов",
                              player.uid.text(), player.size());
            if (next > first && items.size() + player.size() > rules_.batch) break;
            if (next > first) items += ',';
            items += player.item();
            // Until the answer comes the storage has either the old reports or the new ones.
            std::erase_if(reports_[player.uid], [&player](const auto& report) {
                return std::ranges::find(player.reports, report) == player.reports.end();
            });
            ++next;
        }
        const std::size_t size = items.size();
        std::string call = "{\"items\":[" + std::move(items) + "]}";
        const StoreAnswer answer = co_await store_.call("ks_save", std::move(call));
        if (!answer.ok())
            note_failure(fmt::format("пачка из {} игроков: {} ({} Б)", next - first, answer.error, size));
        for (std::size_t i = first; i < next; ++i)
            if (answer.ok())
                reports_[players[i].uid] = std::move(players[i].reports);
            else
                realm.unsaved.add(players[i].uid);
        good = good && answer.ok();
    }
    co_return good;
}

Task<> Keeper::pause_at(std::string_view step) {
    constexpr double PAUSE = 10;
    if (rules_.pause_at != step) co_return;
    logs::info("dalvorn: SAVE_PAUSE {} gen {}", step, stat.generation);
    co_await store_.pause(PAUSE);
}

void Keeper::note_failure(std::string_view what) {
    logs::error("dalvorn: сохранение не удалось — {}", what);
    std::erase_if(stat.fails, is_long_ago);
    stat.fails.push_back(clocks::steady());
}

std::int64_t SaveStat::fails_of_last_hour() const {
    return static_cast<std::int64_t>(fails.size()) - std::ranges::count_if(fails, is_long_ago);
}
