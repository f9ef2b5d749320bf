#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/json_writer.h"

// How a player's state reaches the kingdom that decides. See `base/action.h` for what travels.

/// How an action ended. A refusal has a text for the player, or none where the reason is plain to see.
struct ActionResult {
    bool ok = true;
    std::string text;
    json::Raw got;  ///< what was drawn or given, for actions of chance

    explicit operator bool() const { return ok; }
    static ActionResult refused(std::string why = {}) { return {false, std::move(why), {}}; }
};

/// The way to the kingdom, as a client's rules see it.
class CallLink {
  public:
    /// Called with the kingdom's result, or with the rules' own where they decide themselves.
    using Answer = std::function<void(const ActionResult&)>;

    virtual ~CallLink() = default;
    /// Sends a call. Answers its number, from 1 on, or 0 when there is no connection, which the player has
    /// then been told.
    virtual int send_call(std::string_view method, std::string arguments) = 0;
    /// Files what follows when the call of that number is accepted, and what to say when it is refused
    /// without a text: the newest wish counts. Once there is an answer, or can't be any more, the link lets
    /// go of all that.
    virtual void on_ack(int call, Answer accepted, std::string fail_text) = 0;
};

/// A call whose answer is still to come; none where the rules decide themselves.
struct SentCall {
    CallLink* link = nullptr;
    int number = 0;
    bool has_fail_text = false;

    /// Runs what may only follow once the call is accepted, such as the announcement of a reward: when the
    /// kingdom's answer arrives, or at once where the rules decide. `fail_text` is for a refusal that has no
    /// text.
    void after_ok(CallLink::Answer then, std::string fail_text = {}, const ActionResult& own = {}) {
        has_fail_text |= !fail_text.empty();
        if (link)
            link->on_ack(number, std::move(then), std::move(fail_text));
        else
            then(own);
    }
};
