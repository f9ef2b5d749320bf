#pragma once

#include <unordered_map>

#include "base/random.h"
#include "kingdom/spawn.h"

/// Takes off the map what has been beaten or emptied, camps that have stood long enough, and provinces that
/// their city has left. It looks only at what has changed or is due.
class Reaper {
  public:
    Reaper(Kingdom& kingdom, SpawnRecord& record) : kingdom_(kingdom), record_(record) {}

    /// Answers what it removed. What marches aim at waits for them.
    std::vector<Id> reap(std::int64_t now, const PlayerFacts& players = {});

  private:
    struct City {
        Id uid;
        Vec2 cell;
    };

    std::vector<Id> candidates(std::int64_t now, const PlayerFacts& players);
    void follow_city(Id id);
    void leave(const City& city);

    enum class Reason {
        none,
        spent,          ///< beaten, explored, emptied, or too old
        left_behind,    ///< its city has moved
        without_owner,  ///< and nobody will miss it
    };
    Reason reason_to_go(const MapObject& object, std::int64_t now, const PlayerFacts& players);
    static std::int64_t back_at(const MapObject& object, std::int64_t now, Random& random);

    Kingdom& kingdom_;
    SpawnRecord& record_;
    std::uint64_t change_ = 0;             ///< the place in the list of changes,
    std::int64_t time_ = 0;                ///< and the second, up to which all has been looked at
    std::vector<Id> aimed_at_;             ///< would have gone already
    std::unordered_map<Id, City> cities_;  ///< by the id of the object
    std::vector<City> left_;               ///< where cities stood whose provinces may still be there
};
