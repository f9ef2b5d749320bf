#pragma once

#include <map>
#include <span>
#include <vector>

#include "base/call.h"
#include "base/signal.h"
#include "net/awake.h"
#include "protocol/messages.h"

/// What the player's client has sent to his kingdom on one connection, and what waits for an answer. Calls
/// and requests share their numbers, by which a state shows what it knows of.
class Orders {
  public:
    using Send = std::function<bool(std::string)>;
    Orders(Awake& awake, Send send) : awake_(awake), send_(std::move(send)) {}

    /// A call whose effect no state has shown so far.
    struct Unseen {
        int number = 0;
        std::int64_t given_at = 0;
        std::string method, arguments;
    };

    /// Answers the number of the call, or 0 when it could not be sent. `now`: the player's second.
    int call(std::string_view method, std::string arguments, std::int64_t now);
    void on_ack(int number, CallLink::Answer accepted, std::string fail_text);

    /// Sends a request, and waits so many seconds for what it answers. Whoever has none gets a refusal.
    Task<json::Raw> ask(std::string method, std::string arguments, double wait_s);
    /// A request was answered. Perhaps nobody waits for that any more.
    Signal<const std::string& /*method*/, const json::Raw&, bool /*is_awaited*/> answered;

    void take(const AckMessage& message);
    void take(RequestAckMessage message);

    /// The kingdom's newest word on the player's state.
    void take(StateMessage message);
    /// That word, once it may take effect. `happened_at`: the second of what has ended last here.
    std::optional<StateMessage> release_state(std::int64_t happened_at);
    /// The calls that the released state doesn't know.
    std::span<const Unseen> unseen() const { return unseen_; }
    /// For how many seconds the last call travelled that a released state knows.
    std::int64_t trip() const { return trip_; }

    /// The connection has ended. Tells whether calls went with it of which the player had been told.
    bool restart();

    /// Why a call was refused, or what is to be said of it.
    Signal<const std::string&> refused;

  private:
    struct Call {
        std::vector<CallLink::Answer> accepted;
        std::string fail_text;
    };
    /// It is shared with whoever waits.
    struct Question {
        std::string method;
        std::optional<json::Raw> answer;
        bool is_lost = false;
    };

    Awake& awake_;
    Send send_;
    int sent_ = 0;
    std::map<int, Call> calls_;
    std::map<int, std::shared_ptr<Question>> questions_;
    std::optional<StateMessage> state_;
    double state_at_ = 0;  ///< when it came
    std::vector<Unseen> unseen_;
    std::int64_t trip_ = 0;
};
