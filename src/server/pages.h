#pragma once

#include "base/id.h"
#include "base/json_reader.h"
#include "base/ordered_map.h"
#include "server/store.h"

/// A player's own record.
struct StoredPlayer {
    Id uid;
    json::Raw state;
    std::string salt;

    static constexpr Fields fields{field("uid", &StoredPlayer::uid, required),
                                   field("state", &StoredPlayer::state, required),
                                   field("salt", &StoredPlayer::salt)};
};

struct Page {
    std::vector<StoredPlayer> players;
    std::optional<json::Raw> world;  ///< its core
    OrderedMap<std::string, json::Raw> parts;
    std::string cursor;

    static constexpr Fields fields{field("items", &Page::players), field("world", &Page::world),
                                   field("wparts", &Page::parts), field("cursor", &Page::cursor)};
};

/// All that a kingdom's storage has, one page after the other: together they would take too much memory.
///
///     Pages pages(store);
///     while (co_await pages.next())
///         for (const StoredPlayer& player : pages.page.players) …
class Pages {
  public:
    static constexpr const char* FIRST = R"({"cursor":""})";  ///< the call for the first one

    explicit Pages(Store& store) : store_(store) {}

    /// Whether there is another page, which then stands in `page`. Throws `Keeper::Refused` when the storage
    /// doesn't give it.
    Task<bool> next();

    Page page;

  private:
    Store& store_;
    int number_ = 0;
};
