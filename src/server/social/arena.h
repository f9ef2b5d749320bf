#pragma once

#include "server/social/alliance_life.h"

/// Players' heroes fight those who defend another player. He need not be there, and no soldier is lost. At
/// the end of each week all who have fought get a prize by their rating.
class Arena {
  public:
    Arena(Realm& realm, AllianceLife& alliances, SocialState& state)
        : realm_(realm), alliances_(alliances), state_(state) {}

    ArenaView view(const GameState& player) const;
    Reply defend(const GameState& player, const std::vector<HeroId>& heroes);
    DuelAnswer fight(const GameState& player, Id opponent, const std::vector<HeroId>& heroes);

    /// The stored state has been read.
    void begin();
    void second(std::int64_t t);

  private:
    const ArenaRecord& record(Id uid) const;
    int tries(const ArenaRecord& record) const;  ///< of today
    std::vector<ArenaView::Opponent> opponents(const GameState& player, double rating) const;
    std::vector<ArenaView::Top> top(Id uid) const;

    /// Answers the number under which a replay is found again.
    std::int64_t keep(ArenaReplay replay);
    ArenaReplay replay(std::int64_t duel) const;
    /// Forgets replays of which no history tells any more.
    void forget_replays();

    void end_week(std::int64_t week);
    void give_prize(GameState& player, std::int64_t week, int place, int rating);

    Realm& realm_;
    AllianceLife& alliances_;
    SocialState& state_;
};
