#pragma once

#include "server/answers.h"
#include "server/entrance.h"
#include "server/paint_choice.h"
#include "server/realm.h"
#include "server/status.h"

struct GateRules {
    int port = 7360;         ///< for players; 0: any that is free
    int status_port = 7361;  ///< tells whoever asks how the kingdom is
    double pace = 50;        ///< messages a second that a client can send for long; 0: as many as it likes
    EntranceRules entrance;
    PaintRules paint;
};

/// Everything between the kingdom and its players' clients: who enters, what they call, and what they are
/// told.
///
///     Gate gate(wire, rules);      // before the kingdom is loaded: another one may have the ports
///     gate.open(realm);
///     for (;;) {
///         wire.wait(0.01);         // players' actions reach the kingdom
///         realm.play(now);
///         gate.tell();             // what came of it reaches them
///     }
class Gate {
  public:
    /// Throws when a port is taken.
    Gate(Wire& wire, GateRules rules);
    ~Gate();
    Gate(const Gate&) = delete;
    Gate& operator=(const Gate&) = delete;

    int port() const;
    int status_port() const;

    /// From now on players can enter. All services stand in the kingdom by then.
    void open(Realm& realm);
    /// Sends each player what is new for him.
    void tell();
    /// Nobody can do anything any more, and all clients go.
    void close();

    /// Takes a client, on whatever way it has come.
    void welcome(WebSocket socket);

    bool is_online(Id uid) const;
    /// Sends the player his map once more, and his state.
    void show_world(Id uid, bool moved = false);

    ServerStatus status();
    /// Lets others add what they know.
    Signal<ServerStatus&> status_asked;
    /// Something for a player who wasn't there, or whom it never reached.
    Signal<const Alert&> missed;
    /// A ruler has another name now.
    Signal<const GameState&> renamed;
    // A tester has let time pass, or wants everything to be saved: see `server/stand/`.
    Signal<std::int64_t /*seconds*/> time_passed;
    Signal<> save_wanted;

  private:
    struct Opened;
    struct Ports;

    std::unique_ptr<Ports> ports_;
    std::unique_ptr<Opened> opened_;
};
