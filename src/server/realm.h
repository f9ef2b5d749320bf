#pragma once

#include <functional>
#include <unordered_set>

#include "game/tick.h"
#include "kingdom/area_filler.h"
#include "kingdom/reaper.h"
#include "nav/nav_grid.h"
#include "protocol/alliance.h"
#include "server/service.h"

/// A map of the kingdom, with the grid on which all who live there find their ways.
struct Land {
    Kingdom kingdom;
    NavGrid grid{kingdom};

    template <class... Args>
    explicit Land(Args&&... args) : kingdom(std::forward<Args>(args)...) {}
};

/// Players of whom something has to be saved or sent, each once, in the order in which that came up.
class Marks {
  public:
    void add(Id uid) {
        if (known_.insert(uid).second) list_.push_back(uid);
    }
    bool empty() const { return list_.empty(); }
    std::vector<Id> take() {
        known_.clear();
        return std::exchange(list_, {});
    }

  private:
    std::vector<Id> list_;
    std::unordered_set<Id> known_;
};

/// What the kingdom was when it began. Its players, objects and services are stored beside this.
struct RealmRecord {
    std::int64_t seed = 0;
    int map_v = 1;
    int size = 0;
    std::int64_t created = 0;      ///< 0: unknown
    std::int64_t migrated_at = 0;  ///< when it last moved to another map; 0: never
    int min_client = 0;            ///< the oldest build that may enter

    static constexpr Fields fields{field("seed", &RealmRecord::seed),
                                   field("map_v", &RealmRecord::map_v),
                                   field("size", &RealmRecord::size, omit_empty),
                                   field("created", &RealmRecord::created, omit_empty),
                                   field("migrated_at", &RealmRecord::migrated_at, omit_empty),
                                   field("min_client", &RealmRecord::min_client)};
};

/// The kingdom with all its players, second by second. It knows neither sockets nor storage: who owns it
/// moves its clock, and listens to what it has to tell. The rules of each player reach the others through it.
///
///     Realm realm(record, secret);
///     GameState* anna = realm.join("u1", Race::elves, "Анна");
///     realm.play(now);
class Realm : public World {
  public:
    /// Secure random bytes, for what players must not foresee.
    using Secret = std::function<std::string(std::size_t size)>;

    Realm(const RealmRecord& record, Secret secret);
    ~Realm() override;
    Realm(const Realm&) = delete;
    Realm& operator=(const Realm&) = delete;

    RealmRecord record;
    GameClock clock;  ///< of all players; it shows the second that is played

    std::int64_t now() const { return static_cast<std::int64_t>(clock.now()); }

    // The maps.

    Land home;
    std::unique_ptr<Land> war;  ///< of the war between kingdoms, while there is one
    SpawnRecord spawn;          ///< the home map's; it also numbers whatever the kingdom makes

    Land& land_of(const GameState& player);
    /// An object of the home map, else of the war's, or null.
    const MapObject* object(Id id) const;
    const MapObject* city(Id uid) const;
    /// A new id: the prefix and the next number.
    Id new_id(std::string_view prefix);
    /// Puts a player onto the map that `map_id` names.
    void settle(GameState& player);
    /// Whether a march, a rally or a service aims at an object, which then has to stay.
    bool is_needed(Id object) const;

    // The players.

    GameState* player(Id uid) const;
    /// In the order in which they came. Players are never removed, and stay where they are.
    std::span<GameState* const> players() const { return players_; }
    /// A newcomer with his city and what belongs to it. Null when the kingdom is full.
    GameState* join(Id uid, Race race, const std::string& name);
    /// A player as he was stored; `salt` is the secret of his summons, or empty. Answers the fault when his
    /// record can't be read.
    std::optional<json::Fault> add(Id uid, std::string_view state, const std::string& salt);

    /// The members of an alliance; none for the empty id.
    std::vector<GameState*> members(Id alliance) const;

    // Time.

    /// Plays every second up to `now`, each for all players, in its order.
    void play(std::int64_t now);

    // What players hear. Nobody has to be there to hear it.

    /// A text for a player, who may be away.
    Signal<Id /*uid*/, const std::string& /*text*/> alerted;
    /// A toast for a player who is there.
    Signal<Id /*uid*/, const std::string& /*text*/> toasted;
    /// A message for one player's clients, or for all who are there when the id is empty.
    Signal<Id /*uid*/, const std::string& /*message*/> messaged;
    Signal<GameState&, const Report&> reported;
    /// A fight that others can watch has been reported.
    Signal<GameState&, const Report&> fight_seen;
    /// The player's city stands elsewhere now, on this map or on another.
    Signal<Id /*uid*/, bool /*on_the_same_map*/> moved;

    Marks unsaved;  ///< players whose record is to be stored
    Marks unsent;   ///< players whose state is to be sent
    /// For what changes a player without his rules telling it.
    void mark(const GameState& player) {
        unsaved.add(player.uid);
        unsent.add(player.uid);
    }

    // What happens between players.

    template <class Kind, class... Args>
    Kind& add_service(Args&&... args) {
        auto made = std::make_unique<Kind>(*this, std::forward<Args>(args)...);
        Kind& service = *made;
        services_.push_back(std::move(made));
        return service;
    }
    std::span<const std::unique_ptr<Service>> services() const { return services_; }

    /// What an alliance has lived through, the newest first.
    OrderedMap<Id, std::vector<AllianceNews>> alliance_log;
    void log_news(Id alliance, std::string text, AllianceNews::Kind kind = AllianceNews::Kind::info);

  private:
    std::vector<GameState*> players_;
    std::vector<std::unique_ptr<Service>> services_;
    Secret secret_;
    struct Inside;
    std::unique_ptr<Inside> inside_;
};
