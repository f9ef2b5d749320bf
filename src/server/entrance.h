#pragma once

#include "server/clients.h"
#include "server/rate_limit.h"
#include "server/realm.h"

struct EntranceRules {
    std::string session_key;   ///< with which the backend signs who somebody is; empty: nobody can enter
    std::string download_url;  ///< where the newest client is to be had
    bool is_stand = false;     ///< the kingdom's time isn't that of the day
    bool is_patient = false;   ///< players may enter as often as they like, for tests
};

/// Lets players in, each with one client: whoever signs in again, or changes his password, closes the others.
class Entrance {
  public:
    Entrance(Wire& wire, Realm& realm, Clients& clients, EntranceRules rules)
        : wire_(wire), realm_(realm), clients_(clients), rules_(std::move(rules)) {}

    /// Tells whether the client has entered; otherwise it has been told why not.
    bool enter(Client& client, const AuthMessage& message);
    /// Other clients of the player have to sign in again.
    void cut_sessions(Client& client, const SessionCutMessage& message);
    /// Hangs up on those who have been here for long and still have no player.
    void close_idle();

    /// What the player of an older version is told.
    std::string update_text() const;

  private:
    struct Identity {
        Id uid;
        std::int64_t since = 0;  ///< when the token was made
    };
    std::optional<Identity> identify(std::string_view token) const;
    std::int64_t least_since(Id uid) const;
    GameState* newcomer(Client& client, Id uid, const AuthMessage& message);
    void kick_others(Client& staying, Id uid, std::string_view why);
    Task<> say_goodbye(Client& client, std::string reason);

    Wire& wire_;
    Realm& realm_;
    Clients& clients_;
    EntranceRules rules_;
    RateLimit limit_;
    std::unordered_map<Id, std::int64_t> cut_at_;  ///< of those who have signed in, but have no city yet
};

/// Whether a dotted version comes before another: "1.4" comes before "1.35", and no version before any.
bool is_older(std::string_view version, std::string_view than);
