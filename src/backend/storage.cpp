#include "backend/storage.h"

#include <charconv>

#include "backend/refusal.h"

namespace {

/// A thousand pages hold the largest kingdom.
constexpr std::size_t PAGE = 2 << 20;

/// The core stands among the parts, under a key that no part has.
constexpr std::string_view CORE = "";

struct Item {
    std::string uid;
    json::Raw state;
    std::string salt;

    static constexpr Fields fields{field("uid", &Item::uid), field("state", &Item::state),
                                   field("salt", &Item::salt)};
};

struct Page {
    std::vector<Item> items;
    std::optional<json::Raw> world;
    OrderedMap<std::string, json::Raw> wparts;
    std::string cursor;

    static constexpr Fields fields{field("items", &Page::items), field("world", &Page::world),
                                   field("wparts", &Page::wparts), field("cursor", &Page::cursor)};
};

}  // namespace

// A cursor is "w" and the last part's key, or "p" and the last player's number.
std::string Storage::load(const std::string& cursor) {
    Page page;
    std::size_t size = 0;
    if (!cursor.starts_with('p')) {
        const std::string after = cursor.empty() ? "" : cursor.substr(1);
        Rows parts = database_.ask("SELECT key, value FROM world WHERE key > ? OR ? ORDER BY key", after,
                                   cursor.empty());
        while (parts.next()) {
            const std::string key = parts.text(0);
            json::Raw value{parts.text(1)};
            size += value.text.size();
            if (key == CORE)
                page.world = std::move(value);
            else
                page.wparts[key] = std::move(value);
            if (size < PAGE) continue;
            page.cursor = "w" + key;
            return json::text(page);
        }
    }

    std::int64_t after = 0;
    if (cursor.starts_with('p')) std::from_chars(cursor.data() + 1, cursor.data() + cursor.size(), after);
    Rows players =
        database_.ask("SELECT uid, state, salt, number FROM players WHERE number > ? ORDER BY number", after);
    while (players.next()) {
        page.items.push_back({players.text(0), {players.text(1)}, players.text(2)});
        size += page.items.back().state.text.size();
        if (size < PAGE) continue;
        page.cursor = "p" + std::to_string(players.whole(3));
        break;
    }
    return json::text(page);
}

int Storage::save(const SaveCall& call) {
    Transaction change(database_, Database::Safety::now);
    for (const SaveCall::Player& player : call.items)
        database_.change(
            "INSERT INTO players(uid, state, salt) VALUES(?1, ?2, ?3) "
            "ON CONFLICT(uid) DO UPDATE SET state = ?2, salt = CASE WHEN ?4 THEN ?3 ELSE salt END",
            player.uid, player.state.text, player.salt.value_or(""), player.salt.has_value());

    const auto put = [&](std::string_view key, const json::Raw& value) {
        database_.change("INSERT OR REPLACE INTO world(key, value) VALUES(?, ?)", key, value.text);
    };
    for (const SaveCall::Part& part : call.wparts) {
        if (part.key == CORE) throw Refusal(400, "a part needs a key");
        put(part.key, part.value);
    }
    if (call.world) put(CORE, *call.world);
    for (const std::string& key : call.del)
        if (key != CORE) database_.change("DELETE FROM world WHERE key = ?", key);

    for (const SaveCall::Copy& copy : call.backup)
        database_.change("INSERT OR REPLACE INTO backups(coll, key, uid, value) VALUES(?, ?, ?, ?)",
                         copy.coll, copy.key, copy.uid, copy.value.text);
    change.commit();
    return static_cast<int>(call.items.size() + call.wparts.size() + call.world.has_value() +
                            call.backup.size());
}
