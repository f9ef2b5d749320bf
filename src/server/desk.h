#pragma once

#include "server/answers.h"
#include "server/clients.h"
#include "server/rate_limit.h"
#include "server/realm.h"
#include "server/summon_audit.h"

/// Takes what players want: their own actions, and requests to the kingdom. Their new state follows by
/// itself.
class Desk {
  public:
    Desk(Realm& realm, Clients& clients, Answers& answers, std::string update_text)
        : realm_(realm), clients_(clients), answers_(answers), update_text_(std::move(update_text)) {}

    void call(Client& client, const CallMessage& message);
    void request(Client& client, const RequestMessage& message);

    std::int64_t calls = 0;  ///< since the start
    /// Those of the last minute.
    std::size_t calls_of_minute();

    SummonAudit audit;

  private:
    AckMessage run(Client& client, const CallMessage& message);
    const char* refusal(const GameState& player, std::string_view order);
    Task<> answer(GameState& player, int seq, const Answers::Offer& offer, std::string arguments);
    void answer(Client& client, int seq, const Reply& reply);
    void forget_old_calls();

    Realm& realm_;
    Clients& clients_;
    Answers& answers_;
    std::string update_text_;
    RateLimit limit_;
    std::deque<double> call_times_;
    Tasks tasks_;
};
