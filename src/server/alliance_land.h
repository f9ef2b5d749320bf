#pragma once

#include <unordered_map>

#include "game/save_state.h"
#include "kingdom/objects.h"

/// The land around the flags and forts of each alliance.
class AllianceLand {
  public:
    explicit AllianceLand(const MapObjects& objects) : objects_(objects) {}

    /// Takes in what has happened on the map up to the second `t`. Tells whether any land has come or gone.
    bool follow(std::int64_t t);
    const std::vector<OwnLand>& of(Id alliance) const;

  private:
    void measure(std::int64_t t);

    const MapObjects& objects_;
    std::uint64_t change_ = 0;                               ///< the place in the list of changes,
    std::int64_t time_ = 0;                                  ///< and the second, up to which all is known
    std::unordered_map<Id, std::pair<Id, OwnLand>> around_;  ///< whose it is, by the id of the object
    std::unordered_map<Id, std::vector<OwnLand>> lands_;
};
