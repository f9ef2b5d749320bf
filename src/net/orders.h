#pragma once

#include <map>

#include "base/call.h"
#include "base/signal.h"
#include "base/task.h"
#include "protocol/messages.h"

/// What the player's client has sent to his kingdom on one connection, and what waits for an answer. Calls
/// and requests share their numbers, by which a state shows what it knows of.
class Orders {
  public:
    using Send = std::function<bool(std::string)>;
    explicit Orders(Send send) : send_(std::move(send)) {}

    /// Answers the number of the call, or 0 when it could not be sent.
    int call(std::string_view method, std::string arguments);
    void on_ack(int number, CallLink::Answer accepted, std::string fail_text);

    /// The number of a request, or 0. Its answer is fetched with `take_answer`.
    int ask(std::string_view method, std::string arguments);
    std::optional<json::Raw> take_answer(int number);
    /// Nobody waits for that answer any more.
    void give_up(int number) { answers_.erase(number); }

    void take(const AckMessage& message);
    void take(RequestAckMessage message);

    /// Whether a state of that number knows all that was sent.
    bool is_current(int state_seq) const { return state_seq >= sent_; }
    bool is_answered() const { return answered_ >= sent_; }

    /// The connection has ended. Tells whether calls went with it of which the player had been told.
    bool restart();

    /// Why a call was refused, or what is to be said of it.
    Signal<const std::string&> refused;

  private:
    struct Call {
        std::vector<CallLink::Answer> accepted;
        std::string fail_text;
    };

    Send send_;
    int sent_ = 0, answered_ = 0;
    std::map<int, Call> calls_;
    std::map<int, std::optional<json::Raw>> answers_;  ///< to requests that somebody waits for
};
