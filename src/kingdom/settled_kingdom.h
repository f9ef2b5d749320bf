#pragma once

#include "kingdom/area_filler.h"
#include "kingdom/reaper.h"

/// A kingdom whose players do nothing but empty what stands around them. Tools, tests and measurements that
/// need a map on which people have lived take it from here.
///
///     SettledKingdom life(42, 1200, 2);
///     life.settle(1500);
///     life.live(2 * SettledKingdom::DAY);
class SettledKingdom {
  public:
    static constexpr std::int64_t DAY = 86400;

    SettledKingdom(std::int64_t seed, int side, int map_v);

    /// Lets newcomers settle, of each race as many as its weight says. Answers how many found a home.
    int settle(int count, std::array<int, 4> weights = {1, 1, 1, 1});
    /// Each player empties 50 objects a day.
    void live(std::int64_t seconds);
    /// One second of the world, as the kingdom's server has it.
    void tick();
    /// What a server does that stops and starts again: it keeps only what it has stored.
    void restart();

    Kingdom kingdom;
    SpawnRecord record;
    std::int64_t now = 1'700'000'000;
    double slowest = 0;            ///< second, in milliseconds
    AreaFiller::Filled last_pass;  ///< over the areas
    int waiting = 0;               ///< objects of provinces that found no room in the minute before it

  private:
    void empty_something();

    std::optional<Reaper> reaper_;
    std::optional<AreaFiller> filler_;
    std::int64_t next_pass_ = 0;
    int failed_ = 0;               ///< since the last pass
    int players_ = 0, asked_ = 0;  ///< those who have settled, and all who wanted to
    double appetite_ = 0;          ///< objects that players are to empty now
    Random random_{1};
};
