#pragma once

#include "protocol/requests.h"
#include "server/clients.h"
#include "server/realm.h"

/// Brings players their reports. One about a fight at the wall waits until that has been seen on the map.
class ReportNews {
  public:
    ReportNews(Realm& realm, Clients& clients);

    /// Sends all reports of a player in short.
    void send_heads(Client& client);
    ReportAnswer find(const GameState& player, Id report) const;

    /// Sends what has come since the last call, and what has waited long enough.
    void tell();

  private:
    struct Held {
        Id uid, report;
        std::int64_t until = 0;
    };
    struct New {
        Id report;
        int version = 0;  ///< of the player's reports, by which he knows whether he has them all
    };
    void add(const GameState& player, const Report& report);
    void tell(Client& client, const std::vector<New>& reports);

    Realm& realm_;
    Clients& clients_;
    std::vector<Held> held_;
    OrderedMap<Id, std::vector<New>> new_;  ///< by player
    Connection reported_;
};
