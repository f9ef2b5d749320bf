#pragma once

#include "nav/nav_grid.h"
#include "tests/kingdom/tables.h"

/// A meadow of 100 cells a side, cut in two by a river along x = 50. Its bridges lie at these heights.
struct Land {
    static Terrain terrain(const std::vector<double>& bridges = {50}) {
        WaterLine river;
        for (int y = -10; y <= 110; y += 5) river.points.push_back({50, 1.0 * y});
        for (const double y : bridges)
            river.bridges.push_back({.p = {50, y}, .a = {48.2, y}, .b = {51.8, y}, .id = "b"});
        return Terrain(100, {river}, {});
    }

    Kingdom kingdom{terrain()};
    NavGrid grid{kingdom};

    void put(Id id, ObjectKind kind, Vec2 at) {
        MapObject object;
        object.id = id, object.kind = kind, object.x = at.x, object.y = at.y;
        kingdom.objects.put(std::move(object));
        grid.follow(0);
    }
    std::vector<Vec2> way(Vec2 from, Vec2 to, const WayOptions& options = {}) {
        return grid.find(from, to, options).points;
    }
};
