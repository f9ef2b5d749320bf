#pragma once

#include "protocol/social.h"
#include "server/realm.h"

/// Carts take goods from one ally's market to another's. Each market has a limit for what it sends in a day,
/// and for what it receives, and keeps a tax.
class Market : public Service {
  public:
    explicit Market(Realm& realm) : realm_(realm) {}

    MarketView view(const GameState& player) const;
    Reply send(GameState& player, Id to, const Resources& load);
    /// A cart has reached the other's city.
    void deliver(GameState& player, Id cart, GameState& owner, std::int64_t t);

    std::string_view key() const override { return "market"; }
    json::Raw stored() const override { return {json::text(days_)}; }
    std::optional<json::Fault> take(std::string_view stored) override { return json::parse(stored, days_); }
    void offer(Answers& answers) override;

  private:
    /// What has gone through a market on a day.
    struct Traffic {
        std::int64_t day = 0;
        double sent = 0, received = 0;

        static constexpr Fields fields{field("day", &Traffic::day), field("sent", &Traffic::sent),
                                       field("recv", &Traffic::received)};
    };
    Traffic today(Id uid) const;

    Realm& realm_;
    OrderedMap<Id, Traffic> days_;
};
