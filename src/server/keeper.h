#pragma once

#include <fmt/core.h>

#include <set>

#include "server/growth/growth.h"
#include "server/player_record.h"
#include "server/realm.h"
#include "server/store.h"
#include "server/world_parts.h"
#include "server/world_record.h"

struct StoredKingdom;
struct StoredPlayer;

/// Older clients never enter, whatever the kingdom has stored.
inline constexpr int BUILD_MIN_CLIENT = 73;

struct KeeperRules {
    /// What a new kingdom is; 0: as the tables say.
    int map_v = 0, size = 0;
    int min_client = 0;  ///< raises what the kingdom asks of its players' clients

    // What a stored one is to become.
    int resize_to = 0;   ///< a smaller map of rings gets this side
    int migrate_to = 0;  ///< 2: the old map gives way to the rings

    // For tests only.
    bool is_stand = false;             ///< can begin without a storage, and then never saves anything
    std::size_t batch = RECORD_LIMIT;  ///< bytes of players in one call
    double growth_pause = 0;           ///< seconds before a kingdom on a new map is saved
    std::string pause_at;  ///< a step of the save at which it stops for a while: "world", "part:2", "core"
};

/// What has been saved, for those who run the server.
struct SaveStat {
    std::int64_t generation = 0;
    std::int64_t saves = 0;
    double ms = 0;              ///< of the last one
    int world_fail = 0;         ///< times in a row that the world could not be saved
    std::vector<double> fails;  ///< when a save failed, by the steady clock
    std::size_t world_bytes = 0, object_bytes = 0, part_max_bytes = 0;
    std::size_t parts = 0;    ///< of the last attempt
    std::size_t core = 0;     ///< of the stored world
    std::size_t orphans = 0;  ///< parts in the storage that belong to none

    std::int64_t fails_of_last_hour() const;
};

/// Keeps a kingdom in its storage. Players and world are copied in one moment and count together: whatever
/// ends the program, it comes back as it was at one moment.
///
///     Keeper keeper(store, rules);
///     std::unique_ptr<Realm> realm = co_await keeper.load(now, add_services);
///     co_await keeper.save(*realm);
class Keeper {
  public:
    Keeper(Store& store, KeeperRules rules) : store_(store), rules_(std::move(rules)) {}

    /// Why a kingdom can't begin. The storage is as it was.
    struct Refused : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    template <class... Args>
    static Refused refused(fmt::format_string<Args...> reason, const Args&... args) {
        return Refused(fmt::vformat(reason, fmt::make_format_args(args...)) +
                       " — старт отменён, база не тронута");
    }

    /// The stored kingdom, at the second of its last save, or a new one. `add_services` is called before the
    /// kingdom gets what was stored of it. Throws `Refused`.
    Task<std::unique_ptr<Realm>> load(std::int64_t now, std::function<void(Realm&)> add_services);

    /// Saves the world and the players who have changed since the last time. Where none has, it does so only
    /// when it shall `always`. False when something could not be stored; it stays marked then. One save waits
    /// for another.
    Task<bool> save(Realm& realm, bool always = false);
    bool is_saving() const { return is_saving_; }

    SaveStat stat;
    std::optional<GrowthCounts> grown;  ///< when this start has brought the kingdom to another map

  private:
    struct Snapshot;

    Task<bool> has_storage();
    Task<std::optional<StoredKingdom>> load_world();
    std::unique_ptr<Realm> found(std::int64_t now);
    std::optional<Growth> check(const WorldCore& core, std::int64_t now) const;
    Task<> back_up_before(const Growth& growth, const StoredKingdom& stored);
    std::unique_ptr<Realm> restore(const StoredKingdom& stored, const std::optional<Growth>& growth,
                                   std::int64_t now, const std::function<void(Realm&)>& add_services);
    Task<> take_players(Realm& realm, StoredKingdom& kingdom);
    void take_player(Realm& realm, StoredPlayer stored, const PlayerPart& part);
    Task<> save_grown(Realm& realm, const Growth& growth);
    int least_client(int stored) const;

    Snapshot copy(Realm& realm);
    Task<bool> store(Realm& realm, Snapshot snapshot);
    Task<bool> store_parts(Snapshot& snapshot, std::vector<std::string>& keys);
    Task<bool> store_part(const WorldPart& part, std::vector<std::string>& keys);
    Task<bool> store_core(Snapshot& snapshot, const std::vector<std::string>& keys);
    Task<bool> store_players(Realm& realm, std::vector<PlayerRecord> players);
    Task<> pause_at(std::string_view step);
    void note_failure(std::string_view what);

    Store& store_;
    const KeeperRules rules_;

    bool is_detached_ = false;  ///< the stored kingdom is another one
    bool is_saving_ = false;
    std::string mark_;  ///< of players' records while a kingdom on a new map is saved
    Moment saved_;
    StoredObjects objects_;
    std::set<std::string> keys_;                             ///< of parts that may be in the storage
    std::unordered_map<Id, PlayerRecord::Reports> reports_;  ///< that are in players' own records for sure
};
