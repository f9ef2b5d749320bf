#pragma once

#include "server/realm.h"
#include "server/services/market.h"
#include "server/social/alliance_goods.h"
#include "server/social/social_state.h"

/// What the members of an alliance do for each other: they study technologies, whose bonuses all have, spend
/// in its shop what they have earned by that, and find a chest when one of them has won a great battle.
class AllianceLife {
  public:
    AllianceLife(Realm& realm, const Market& market, SocialState& state)
        : realm_(realm), market_(market), state_(state) {}

    AllianceSocialView view(const GameState& player) const;
    Reply donate(GameState& player, Id technology);
    Reply recommend(const GameState& player, Id technology);
    Reply buy(GameState& player, Id item);
    Reply open(GameState& player, const std::string& gift);

    /// Leaves a chest for each member, once for each key.
    void add_gift(Id alliance, const std::string& why, const std::string& who, const std::string& key);
    int unopened(const GameState& player) const;

    /// The stored state has been read.
    void begin();
    void second(std::int64_t t);
    /// Gives the player the bonuses of his alliance, and it a gift for each great battle that he has won.
    void changed(GameState& player);

  private:
    AllianceRecord::Tokens tokens_of(const AllianceRecord& alliance, Id uid) const;
    void rise(Id id, AllianceRecord& alliance, const Technology& technology, std::string& text);
    void announce(Id id, AllianceRecord& alliance, std::string text);
    void share_buffs(GameState& player) const;
    void look_at_reports(GameState& player);

    Realm& realm_;
    const Market& market_;
    SocialState& state_;
};
