#pragma once

#include <memory>

#include "base/call.h"
#include "base/clock.h"
#include "base/signal.h"
#include "content/data.h"
#include "game/save_state.h"
#include "game/toast.h"
#include "game/world.h"

class Kingdom;
struct MapObject;

class NavGrid;

/// What a player's rules tell whoever listens.
struct GameSignals {
    Signal<> changed;
    Signal<const Toast&> toast;
    Signal<const Report&> report_added;
    Signal<const Report&> wall_fight;
    /// "collect", "build", "built", "done", "help", "march" or "battle".
    Signal<std::string_view> sound;
    Signal<BuildingId, Resource, double> collected;
};

/// One player: all that is saved of him, and what ties it to this process. The rules are functions on it; see
/// `game/city/` and its neighbours.
///
///     GameState player(clock);
///     new_game(player, Race::elves);
///     action::start_upgrade(player, "farm");
struct GameState : SaveState, GameSignals {
    enum class Mode : std::uint8_t {
        offline,     ///< this device decides, and saves
        predicting,  ///< a client of a kingdom: what it does here holds until the server's next state
        deciding,    ///< on the kingdom's server
    };

    /// Nothing happens by itself before this second; 0: to be looked up again.
    std::int64_t due = 0;
    /// The second of the last thing that did.
    std::int64_t happened_at = 0;

    explicit GameState(const GameClock& clock, Mode mode = Mode::offline);
    GameState(const GameState&) = delete;
    ~GameState();
    GameState& operator=(const GameState&) = delete;

    const GameClock& clock;
    Mode mode;
    bool ticking = false;         ///< see `tick`
    std::int64_t playing = 0;     ///< the second that a tick plays; 0: the present
    bool unsaved = false;         ///< something happened that an offline game saves at once
    Kingdom* kingdom = nullptr;   ///< the map that the city stands on
    NavGrid* nav = nullptr;       ///< finds ways over it, for all who live there; see `rules::nav`
    World* world = &NO_OTHERS;    ///< never null
    CallLink* net = nullptr;      ///< a client's way to its kingdom
    SentCall call;                ///< the one that is being tried here
    std::int64_t ordered_at = 0;  ///< since then the kingdom has not told what came of orders; 0: it has
    std::unique_ptr<Kingdom> own_kingdom;  ///< of a game on one device
    std::unique_ptr<NavGrid> own_nav;      ///< over it

    std::int64_t zone_fix_at = std::numeric_limits<std::int64_t>::max();  ///< see `rules::fix_city_zone`

    int fog_v = 0;                 ///< grows with every change of the fog
    std::uint32_t gates_seen = 0;  ///< whom the gates let through when marches were last stopped at them
    Army last_back_city;           ///< losses of the last fight that went home for want of a hospital bed

    bool has_game() const { return race != Race::none; }
    bool is_offline() const { return mode == Mode::offline; }

    /// While a tick plays what has become due, this is the second in which it happens.
    double sys_time() const { return playing > 0 ? static_cast<double>(playing) : clock.now(); }
    /// The second that rules stamp. It never runs back behind what has been played.
    std::int64_t now() const {
        return playing > 0 ? playing : std::max(static_cast<std::int64_t>(clock.now()), last_seen);
    }

    Day today() const { return Day::at(sys_time()); }

    Vec2 home_pos() const;

    /// Where actions have to travel before they are tried here; null where the rules decide.
    CallLink* link() const { return mode == Mode::predicting ? net : nullptr; }

    /// Lets the player live on somebody's map, whose grid serves all who live there.
    void settle_on(Kingdom& land, NavGrid& grid);
    /// Gives him a land of his own.
    void settle_on(std::unique_ptr<Kingdom> land);

    /// To be called after every change: lets the screen know, and the next tick look again for what is due.
    void touch() {
        due = 0;
        changed();
    }
    /// The same for what the player would miss: an offline game is saved before the frame ends.
    void commit() {
        unsaved = true;
        touch();
    }

    /// The offline game also saves what stands on its map.
    void write_other(json::Keys& keys) const;

    /// A text in the words of the player's race.
    std::string bw(std::string_view text) const;
};
