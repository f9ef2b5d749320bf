#pragma once

#include <functional>
#include <unordered_set>

#include "base/clock.h"
#include "base/task.h"
#include "game/march/others.h"
#include "game/tick.h"
#include "kingdom/area_filler.h"
#include "kingdom/reaper.h"
#include "kingdom/repair.h"
#include "nav/nav_grid.h"
#include "protocol/alliance.h"
#include "server/alliance_land.h"
#include "server/ears.h"
#include "server/player_index.h"
#include "server/purse.h"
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

/// How long the steps of a second take.
class StepTimes {
  public:
    void begin() {
        ms_.clear();
        last_ = clocks::steady();
    }
    /// The time since the step before belongs to this one.
    void end(std::string_view step) {
        const double now = clocks::steady(), ms = (now - std::exchange(last_, now)) * 1000;
        const auto known = std::ranges::find(ms_, step, &Step::first);
        known == ms_.end() ? ms_.emplace_back(step, ms).second : known->second += ms;
    }
    using Step = std::pair<std::string_view, double>;
    const std::vector<Step>& ms() const { return ms_; }

  private:
    std::vector<Step> ms_;
    double last_ = 0;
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

/// What a player is told although he may be away.
struct Alert {
    Id uid;
    std::string text;
    std::int64_t until = 0;  ///< afterwards it needs no telling any more; 0: it always does
    std::int64_t now = 0;    ///< the second in which he is told

    static constexpr Fields fields{field("uid", &Alert::uid), field("text", &Alert::text),
                                   field("until", &Alert::until, omit_empty),
                                   field("now", &Alert::now, omit_empty)};
};

/// Seconds in which no server was running, until just before `end`. They are played later like all others.
struct Outage {
    std::int64_t begin = 0, end = 0;

    /// Whether a time lies in it as a whole, so that no player was there.
    bool covers(std::int64_t from, std::int64_t to) const { return begin <= from && to <= end; }
};

/// The kingdom with all its players, second by second. It knows neither sockets nor storage: who owns it
/// moves its clock, and listens to what it has to tell. The rules of each player reach the others through it.
///
///     Realm realm({.seed = 4217, .map_v = 2, .size = 1200, .created = now}, digest::random_bytes);
///     realm.found();
///     GameState* anna = realm.join("u1", Race::elves, "Анна");
///     realm.play(now + 60);
class Realm : public World {
  public:
    /// Secure random bytes, for what players must not foresee.
    using Secret = std::function<std::string(std::size_t size)>;

    /// An empty land. Its clock shows the second in which the kingdom was created.
    Realm(const RealmRecord& record, Secret secret);
    ~Realm() override;
    Realm(const Realm&) = delete;
    Realm& operator=(const Realm&) = delete;

    RealmRecord record;
    GameClock clock;  ///< of all players; it shows the second that is played

    std::int64_t now() const { return static_cast<std::int64_t>(clock.now()); }

    // How it begins. A new kingdom is founded; a stored one gets its objects, its clock and its players.

    /// Puts onto the map all that a new kingdom has.
    void found();
    /// To be called once, when all players stand in it and before time goes on.
    void begin();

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
    /// Lets the map show a player's city as it is.
    void show_city(const GameState& player);
    /// Whether a march, a rally or a service aims at an object, which then has to stay.
    bool is_needed(Id object) const;

    // The players.

    GameState* player(Id uid) const { return index_.find(uid); }
    /// In the order in which they came. Players are never removed, and stay where they are.
    std::span<GameState* const> players() const { return index_.all(); }
    /// A newcomer with his city and what belongs to it. Null when the kingdom is full.
    GameState* join(Id uid, Race race, const std::string& name);
    /// A player as he was stored; `salt` is the secret of his summons, or empty. Answers the fault when his
    /// record can't be read.
    std::optional<json::Fault> add(Id uid, std::string_view state, const std::string& salt);
    /// The secret of a player's summons, for the storage alone.
    const std::string& salt_of(Id uid) const { return salts_.at(uid); }

    /// The members of an alliance; none for the empty id.
    std::vector<GameState*> members(Id alliance) const { return index_.members(alliance); }
    /// Those of whom a march that is not on its way home heads for an object, or is busy there.
    std::vector<GameState*> those_aiming_at(Id object) const { return index_.those_aiming_at(object); }
    /// Lets a player play up to the present second, for whoever is about to deal with him.
    void catch_up(GameState& player);

    // Time.

    /// Plays every second up to `now`, each for all players, in its order.
    void play(std::int64_t now);
    Outage outage;  ///< the last one
    struct Refilled {
        std::vector<Id> gone, added;
    };
    /// Takes off the map at once what players have beaten or emptied, and fills it up again.
    Refilled refill_now();
    /// Keeps the ground around cities free. What armies are busy with stays until they have left.
    repair::ZoneFix clear_cities();
    /// Looks at the maps in advance, for about so many milliseconds: the first ways of armies take less time
    /// then. False when nothing is left to do.
    bool prepare(double budget_ms);

    StepTimes steps;       ///< of the last second
    std::size_t late = 0;  ///< players for whom that second had not ended when it was broken off

    // What players hear. Nobody has to be there to hear it.

    /// Tells a player something, who may be away. Of whoever is too loud he hears nothing.
    void alert(Alert told);
    void alert(Id uid, std::string text) { alert({uid, std::move(text)}); }
    /// Tells a player of an attack. He always hears it: else some scouts beforehand would hide it.
    void warn(Alert told);
    Signal<const Alert&> alerted;
    /// Lets something happen of which nobody must hear yet. Answers what players were told meanwhile, for
    /// `alert` once they may know.
    std::vector<Alert> hush(const std::function<void()>& deed);
    /// What happens to a player by itself. His client foresees most of it, and leaves out what it has told.
    Signal<Id /*uid*/, const std::string& /*text*/> toasted;
    /// Whose order is being carried out: of that his client tells in its own way.
    const GameState* ordering = nullptr;

    /// While it lasts, whatever others are told is the doing of this player.
    class Deed {
      public:
        Deed(Realm& realm, const GameState& player)
            : realm_(realm), player_(player), outer_(std::exchange(realm.deed_, this)) {}
        ~Deed() {
            realm_.deed_ = outer_;
            if (told_ > 0) realm_.purse.pay(player_.uid, told_, realm_.now());
        }
        Deed(const Deed&) = delete;
        Deed& operator=(const Deed&) = delete;

      private:
        friend class Realm;
        Realm& realm_;
        const GameState& player_;
        Deed* outer_;
        int told_ = 0;  ///< others
    };
    Purse purse;
    /// A message for one player's clients, or for all who are there when the id is empty.
    Signal<Id /*uid*/, const std::string& /*message*/> messaged;
    Signal<GameState&, const Report&> reported;
    /// A fight that others can watch has been reported.
    Signal<GameState&, const Report&> fight_seen;
    /// A garrison has fought. Until its next fight its `donor_losses` tell what that has cost.
    Signal<const MapObject&> garrison_fought;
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

    /// Answers what the rules of one player ask and tell of others.
    World* meetings = &NO_OTHERS;

    struct AllianceName {
        std::string name, tag;
        bool is_known = true;  ///< false: nobody answers, and it has to be asked again
    };
    /// Asks who keeps the alliances for one to which the player belongs; nothing when he doesn't.
    std::function<Task<std::optional<AllianceName>>(Id uid, std::string alliance)> ask_alliance;

    template <class Kind, class... Args>
    Kind& add_service(Args&&... args) {
        auto made = std::make_unique<Kind>(*this, std::forward<Args>(args)...);
        Kind& service = *made;
        services_.push_back(std::move(made));
        return service;
    }
    std::span<const std::unique_ptr<Service>> services() const { return services_; }
    /// The service of that kind, or null.
    template <class Kind>
    Kind* service() const {
        for (const auto& each : services_)
            if (Kind* const found = dynamic_cast<Kind*>(each.get())) return found;
        return nullptr;
    }

    /// What an alliance has lived through, the newest first.
    OrderedMap<Id, std::vector<AllianceNews>> alliance_log;
    /// Adds to it. Nothing happens without an alliance. All but mere information is also told to each member
    /// who comes until then; 0: within a day.
    void log_news(Id alliance, std::string text, AllianceNews::Kind kind = AllianceNews::Kind::info,
                  std::int64_t until = 0);

    std::optional<FieldMarch> field_obj(const GameState& viewer, const MarchTarget& march) const override {
        return meetings->field_obj(viewer, march);
    }
    GoneWhy gone_why(const MarchTarget& march, std::optional<MarchPhase> last) const override {
        return meetings->gone_why(march, last);
    }
    int reinforce_room(Id uid) const override { return meetings->reinforce_room(uid); }
    std::vector<Reinforcer> reinforcers(Id uid, std::int64_t t) override {
        return meetings->reinforcers(uid, t);
    }
    void arrive_player(GameState& player, Id march, Id city, std::int64_t t) override {
        meetings->arrive_player(player, march, city, t);
    }
    void arrive_flag(GameState& player, Id march, Id flag, std::int64_t t) override {
        meetings->arrive_flag(player, march, flag, t);
    }
    void arrive_field(GameState& player, Id march, std::int64_t t) override {
        meetings->arrive_field(player, march, t);
    }
    void arrive_rally(GameState& player, Id march, std::int64_t t) override {
        meetings->arrive_rally(player, march, t);
    }
    bool field_retreat(GameState& player, Id march) override {
        return meetings->field_retreat(player, march);
    }
    bool rally_retreat(GameState& player, Id march) override {
        return meetings->rally_retreat(player, march);
    }
    void march_gone(GameState& player, Id march) override { meetings->march_gone(player, march); }
    bool shrine_holds_out(const GameState& player, Id shrine, const BattleResult& result) const override {
        return meetings->shrine_holds_out(player, shrine, result);
    }
    void shrine_fight(GameState& player, Id shrine, const BattleResult& result, std::int64_t t) override {
        meetings->shrine_fight(player, shrine, result, t);
    }
    void relocate_city(GameState& player, std::int64_t t) override { meetings->relocate_city(player, t); }
    bool season_claim(GameState& player, int level) override { return meetings->season_claim(player, level); }

  private:
    GameState& enter(std::unique_ptr<GameState> made, std::string salt);
    void count_told(Id uid) {
        if (deed_ && deed_->player_.uid != uid) ++deed_->told_;
    }

    // What the rules of players tell and ask.
    void report_new(GameState& player, const Report& report) override;
    void seen_fight(GameState& player, const Report& report) override { fight_seen(player, report); }
    void alert(GameState& player, const std::string& text) override { alert(player.uid, text); }
    std::string summon_salt(GameState& player) override { return salt_of(player.uid); }

    // What has to be put right.
    void raise_next_id();
    void follow_moved(std::span<const Id> moved);

    // A second of the world, in its order.
    void play_second(std::int64_t t);
    void play_players(std::int64_t t);
    void watch_gates(std::int64_t t);
    void lead_around(Land& land, std::int64_t t);
    PlayerFacts facts() const;
    void refill(std::int64_t t);
    void fill_areas(std::int64_t t);
    void show_players(std::int64_t t);

    std::vector<std::unique_ptr<GameState>> states_;
    std::vector<Connection> heard_;
    Deed* deed_ = nullptr;  ///< the one under way
    Ears ears_;
    std::vector<Alert>* hushed_ = nullptr;  ///< what nobody must hear yet
    PlayerIndex index_;
    std::unordered_map<Id, std::string> salts_;
    std::vector<std::unique_ptr<Service>> services_;
    Secret secret_;

    Reaper reaper_{home.kingdom, spawn};
    AreaFiller filler_{home.kingdom, spawn};
    bool is_playing_ = false;  ///< a second is under way
    int refused_ = 0;          ///< newcomers; whoever comes next looks at other places

    std::int64_t next_clearing_ = NEVER;  ///< the second in which to look again around cities
    std::int64_t next_fill_ = 0;          ///< the second of the next pass over the areas

    AllianceLand land_{home.kingdom.objects};
    std::uint64_t gates_seen_ = 0;  ///< the place in the list of changes up to which gates were watched
    bool throne_open_ = false;
};
