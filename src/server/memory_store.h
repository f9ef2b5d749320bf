/*
 * Serves the calls of a Store from plain containers, so that code which loads and saves can run
 * without a database and meet a failure at a chosen save. call() answers ks_load with a page of
 * `data` and takes each other operation as a save. Whether a save changes the data, and what its
 * caller hears of it, is ruled by `good` and `end`. restore() turns copies made by earlier saves
 * back into live records.
 */
#pragma once

#include <cstdlib>

#include "base/json_reader.h"
#include "server/store.h"

/// A storage in memory, which can fail in every way.
class MemoryStore : public Store {
  public:
    // Crosses two questions: whether the data changes, and what the caller hears. lost and done
    // give the same answer, so a caller can't tell them apart and has to cope with both.
    enum class End {
        refused,  ///< not done, and it says so
        lost,     ///< not done, and no answer
        done,     ///< done, but no answer
        died,     ///< not done, and whoever asks is gone
        last,     ///< done, and whoever asks is gone
    };

    struct Player {
        std::string uid;
        json::Raw state;
        std::string salt;

        static constexpr Fields fields{field("uid", &Player::uid), field("state", &Player::state),
                                       field("salt", &Player::salt)};
    };
    struct Copy {
        std::string key, uid;
        json::Raw value;

        static constexpr Fields fields{field("key", &Copy::key), field("uid", &Copy::uid),
                                       field("value", &Copy::value)};
    };
    struct Data {
        std::optional<json::Raw> world;
        OrderedMap<std::string, json::Raw> parts;
        OrderedMap<std::string, Player> players;
        std::vector<Copy> backups;
    };
    Data data;
    std::vector<std::string> calls;  ///< that save something, in short
    bool is_away = false;            ///< nothing can be loaded
    std::size_t page_size = 1000;    ///< records that are loaded at once
    int good = -1;                   ///< so many of them go well; -1: all
    End end = End::refused;          ///< what becomes of the next one

    Task<StoreAnswer> call(std::string_view operation, std::string payload) override {
        StoreAnswer answer;
        if (operation == "ks_load") {
            if (is_away)
                answer = {.error = "http 0 ", .is_known = false};
            else
                answer.body = page(payload);
            co_return answer;
        }
        // With `good` at 2 the third save fails. The countdown then goes from 0 to -1, so the
        // saves after it go well again. Loads are not counted.
        const bool fails = good == 0;
        if (good >= 0) --good;
        // The data changes before any waiting or failing answer, which is what makes done and last
        // differ from lost and died.
        if (!fails || end == End::done || end == End::last) answer.body = save(payload);
        // Nothing in this class wakes never_, so the caller's coroutine stays suspended here as if
        // its program had ended.
        if (fails && (end == End::died || end == End::last)) co_await never_.next();
        if (fails) co_return StoreAnswer{.error = "http 0 ", .is_known = end == End::refused};
        co_return answer;
    }
    /// Puts a copy back under the keys that it had.
    void restore(const std::string& tag) {
        // Only the players are cleared; the world and the parts are overwritten where the copy has
        // them, and other parts stay. The exact world key is tested before its prefix, since it
        // matches both: for tag 7, bk_world_7 is the world and bk_world_7_1 a part. Players come
        // back without a salt.
        data.players.clear();
        for (const Copy& copy : data.backups) {
            if (copy.key == "bk_state_" + tag)
                data.players[copy.uid] = {copy.uid, copy.value, {}};
            else if (copy.key == "bk_world_" + tag)
                data.world = copy.value;
            else if (copy.key.starts_with("bk_world_" + tag))
                data.parts[copy.key] = copy.value;
        }
    }
    // Returns at once, so nobody has to sit through a real delay.
    Task<> pause(double) override { co_return; }

  private:
    struct Part {
        std::string key;
        json::Raw value;
        static constexpr Fields fields{field("key", &Part::key), field("value", &Part::value)};
    };
    struct SaveCall {
        std::vector<Player> items;
        std::vector<Part> wparts;
        std::optional<json::Raw> world;
        std::vector<std::string> del;
        std::vector<Copy> backup;
        static constexpr Fields fields{field("items", &SaveCall::items), field("wparts", &SaveCall::wparts),
                                       field("world", &SaveCall::world), field("del", &SaveCall::del),
                                       field("backup", &SaveCall::backup)};
    };
    struct LoadCall {
        std::string cursor;
        static constexpr Fields fields{field("cursor", &LoadCall::cursor)};
    };
    struct Page {
        std::vector<Player> items;
        std::optional<json::Raw> world;
        OrderedMap<std::string, json::Raw> wparts;
        std::string cursor;
        static constexpr Fields fields{field("items", &Page::items), field("world", &Page::world),
                                       field("wparts", &Page::wparts), field("cursor", &Page::cursor)};
    };

    /// The cursor is the number of records before the page.
    std::string page(const std::string& payload) const {
        LoadCall call;
        static_cast<void>(json::parse(payload, call));
        // A missing cursor, or one that is no number, gives 0 and so the first page.
        const auto first = static_cast<std::size_t>(std::atoi(call.cursor.c_str()));
        // Parts and players are counted in one row, parts first. With a page size of 3, 2 parts
        // and 4 players, the first page holds both parts and one player and the second the other
        // three.
        std::size_t place = 0;
        const auto is_here = [&] { return place >= first && place < first + page_size; };
        Page page;
        // The world is not counted as a record and comes with the first page only.
        if (first == 0) page.world = data.world;
        for (const auto& [key, part] : data.parts) {
            if (is_here()) page.wparts[key] = part;
            ++place;
        }
        for (const auto& [uid, player] : data.players) {
            if (is_here()) page.items.push_back(player);
            ++place;
        }
        // Strictly more: in that example 6 records are not more than 3 + 3, so the second page has
        // no cursor and is the last.
        if (place > first + page_size) page.cursor = std::to_string(first + page_size);
        return json::text(page);
    }
    std::string save(const std::string& payload) {
        SaveCall call;
        if (const auto fault = json::parse(payload, call)) throw std::runtime_error(fault->text());
        // One short name for each call, the first that fits: a call with both a world and parts is
        // noted as "core".
        calls.push_back(call.world             ? "core"
                        : !call.wparts.empty() ? call.wparts[0].key
                        : !call.backup.empty() ? call.backup[0].key
                                               : "players");
        for (Player& player : call.items) data.players[player.uid] = player;
        for (const Part& part : call.wparts) data.parts[part.key] = part.value;
        if (call.world) data.world = call.world;
        // Deleting comes after writing, so a key that is in both lists ends up gone.
        for (const std::string& key : call.del) data.parts.erase(key);
        // Copies are only added, never replaced, and the answer counts those of this call alone.
        data.backups.insert(data.backups.end(), call.backup.begin(), call.backup.end());
        return "{\"ok\":true,\"n\":" + std::to_string(call.backup.size()) + "}";
    }

    Moment never_;
};
