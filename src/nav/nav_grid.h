#pragma once

#include <memory>

#include "nav/way_finder.h"

/// What a grid has done, for the server's own records. Times are in microseconds.
struct NavStat {
    std::int64_t n = 0;          ///< searches
    double us = 0, max_us = 0;   ///< in all, and the longest
    std::int64_t fail = 0;       ///< searches that found no way
    std::int64_t on_bridge = 0;  ///< times that objects would have cut off a bridge
    // Of the present second.
    double tick_us = 0;           ///< all work
    std::int64_t tick_syncs = 0;  ///< times that the map had changed
    double tick_sync_us = 0;
    void begin_second() { tick_us = tick_sync_us = 0, tick_syncs = 0; }
};

/// Finds the ways of armies over one kingdom. One serves all players on the map; whoever owns the `Kingdom`
/// owns it, too.
class NavGrid {
  public:
    /// Costs nothing: it looks at the map when it is first needed.
    explicit NavGrid(const Kingdom& kingdom);
    ~NavGrid();

    const Kingdom& kingdom() const { return kingdom_; }
    const Ground& ground() const { return *ground_; }

    /// Does a part of what the first `follow` would otherwise do at once. False when nothing of it is left.
    bool begin_follow(std::int64_t now, std::optional<Vec2> home = {});
    /// Takes in what has happened on the map up to that second of its clock. On a player's device his own
    /// city may be missing among the objects; it stands there all the same.
    void follow(std::int64_t now, std::optional<Vec2> home = {});
    /// What has come to stand in the way since this was asked last, the newest 500 at most.
    std::vector<Obstacle> take_fresh() { return std::exchange(fresh_, {}); }

    FoundWay find(Vec2 from, Vec2 to, const WayOptions& options = {});

    /// Leaves out points of a way on foot that it no longer needs, after its end has moved.
    void pull(std::vector<Vec2>& way) const;

    /// Looks at the map in advance, for about so many milliseconds. Ways are the same without, but the first
    /// ones take longer. False when nothing is left to do.
    bool prep(double budget_ms);
    /// Where long ways lead from one part of the map to the next, as far as it has looked.
    std::size_t count_nodes() const { return walking_->graph.nodes(); }

    NavStat stat;

  private:
    bool is_current() const;
    void begin();
    void make_layers();

    const Kingdom& kingdom_;
    std::uint64_t forest_version_ = 0;
    std::unique_ptr<Ground> ground_;
    std::unique_ptr<NavLayer> walking_;
    std::unique_ptr<NavLayer> bare_;  ///< as if nothing stood on the map
    struct Sky;
    std::unique_ptr<Sky> sky_;  ///< small maps only: on large ones those who fly take the straight way
    CellSearch cells_;
    std::vector<Obstacle> fresh_;
    double preparing_ = 0;  ///< seconds, until all had been looked at once
    bool is_prepared_ = false;
};
