#pragma once

#include "net/account.h"
#include "net/awake.h"
#include "net/patience.h"
#include "net/session_rules.h"
#include "wire/web_socket.h"

/// The line to the kingdom. Once opened, it finds back by itself whatever happens to it; when the other end
/// falls silent, it is given up and tried again.
class KingdomLine {
  public:
    using State = Net::State;

    /// Without an account it leads to a kingdom that knows none.
    KingdomLine(Wire& wire, const SessionRules& rules, std::string url, Account* account, Awake& awake);

    State state() const { return state_; }
    double retry_in() const;

    /// Begins anew.
    void open();
    void close();
    void retry_now();

    bool send(std::string text) { return state_ == State::open && socket_ && socket_->send(std::move(text)); }
    /// Answers the number that will come back.
    int ping();

    // What the kingdom has said.

    void take(const WorldMessage& world);
    /// It waits for the player.
    void wait_for_player();
    /// All is well: the pauses between tries are short again.
    void succeed() { tries_ = 0; }
    /// It has refused the player, but may not for ever.
    void refuse() { state_ = State::off, end_ = End::lost; }
    /// It wants to hear no more until the player has done something.
    void stop(State as) { state_ = as, end_ = End::over; }
    /// It has said something that makes no sense.
    void give_up(std::string why) { end_ = lose(std::move(why)); }

    /// What is said first on each connection. It tells whether the client has the forest already.
    std::function<AuthMessage()> greeting;
    Signal<const std::string&> heard;
    Signal<> heard_all;  ///< that has come by this frame
    /// A connection is over; `true`: by itself.
    Signal<bool> ended;

    Signal<> admitted;  ///< by the backend, before each connection
    Signal<> expired;   ///< the player has to sign in
    Signal<const std::string&> status_changed;
    Signal<std::string_view> lost;

  private:
    /// How a connection has ended.
    enum class End : std::uint8_t {
        none,
        lost,  ///< try again
        over,  ///< something has to happen first
    };

    Task<> keep_open();
    Task<End> connect();
    Task<End> sign_in();
    Task<End> listen();
    void greet();
    End watch();
    End lose(std::string why);
    Task<> wait_for_retry();

    Wire& wire_;
    const SessionRules& rules_;
    const std::string url_;
    Account* const account_;
    Awake& awake_;

    State state_ = State::off;
    std::optional<WebSocket> socket_;
    End end_ = End::none;  ///< of this connection, as soon as the message is read that ends it
    int connections_ = 0;
    int tries_ = 0;
    double retry_at_ = 0;  ///< by the steady clock; 0: not now

    std::optional<double> asked_world_at_, pinged_at_;  ///< in seconds awake
    double world_wait_;
    double heard_at_ = 0;    ///< by the steady clock: after a sleep the other end is asked at once
    std::size_t bytes_ = 0;  ///< of the message that is being read
    Patience patience_;
    int pings_ = 0;
    bool is_watched_ = false;
    Task<> open_;
};
