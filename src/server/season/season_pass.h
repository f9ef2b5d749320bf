#pragma once

#include "server/realm.h"
#include "server/season/events_record.h"

/// The season's pass. All that players win gives points, points open levels, and each has a reward that is
/// taken once.
class SeasonPass {
  public:
    SeasonPass(Realm& realm, PassRecord& record) : realm_(realm), record_(record) {}

    /// Begins a new season when the last one is over.
    void turn(std::int64_t t);
    void add(Id uid, std::int64_t points);
    bool claim(GameState& player, int level);
    PassView view(const GameState& player) const;

  private:
    Realm& realm_;
    PassRecord& record_;
};
