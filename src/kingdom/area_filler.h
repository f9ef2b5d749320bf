#pragma once

#include <unordered_map>

#include "content/table.h"
#include "kingdom/areas.h"
#include "kingdom/spawn.h"

/// Fills the areas of a map up to their quotas.
class AreaFiller {
  public:
    AreaFiller(Kingdom& kingdom, SpawnRecord& record) : kingdom_(kingdom), record_(record) {}

    struct Filled {
        std::vector<Id> added;
        OrderedMap<std::string, int> fail;  ///< how many found no room, by area and key: "1:elves camp"
        bool more = false;                  ///< the budget is spent: go on in the next second
    };
    /// One pass over all areas. It places a tenth of each quota at most, but all of it the first time. A
    /// budget is in milliseconds.
    Filled fill(std::int64_t now, bool first = false, std::optional<double> budget = {});

  private:
    /// Where an object counts.
    struct Stand {
        std::size_t area = 0;
        SpawnKey key = SpawnKey::camp;
        std::optional<std::size_t> square;
    };
    /// How many objects of a key stand in an area, and in each of its squares.
    struct Count {
        int all = 0;
        std::vector<int> squares;
    };
    using Counts = std::vector<ByKind<SpawnKey, Count>>;  ///< by area
    class Pass;

    void follow();
    void count(Id id);
    static void add(Counts& counts, const Stand& stand, int by);

    Kingdom& kingdom_;
    SpawnRecord& record_;

    std::optional<Areas> areas_;
    std::string areas_key_;     ///< the map and the forest to which they belong
    std::uint64_t change_ = 0;  ///< the place in the list of changes up to which all is counted
    std::unordered_map<Id, Stand> stands_;
    Counts counts_;

    std::size_t next_area_ = 0;        ///< where a pass that was cut short goes on,
    ByKind<SpawnKey, int> next_made_;  ///< and what it has made there
};
