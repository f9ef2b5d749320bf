#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "mapview/ground_look.h"
#include "mapview/splat_stand.h"

/// What a developer tries out on the map, and counts there. Players have none of it.
struct MapTrials {
    // Painted ground. After a change of these the map has to begin anew: `MapView::resume`.
    GroundLook ground;
    std::optional<SplatStand> stand;
    bool shows_only_ground = false;
    std::size_t paint_memory = 0;      ///< bytes for its pictures on the graphics chip; 0 for the usual ones
    bool has_gates_in_ground = false;  ///< it shows all gates of which there are pictures for that

    bool has_paint = true;  ///< without, the map draws all of the ground

    bool has_tree_cover = true;
    Colour tree_cover = WHITE;
    std::optional<int> boss_pose;
    double least_at_home = 0.6;  ///< how small an army is in the gate of the player's city

    int names_placed = 0, names_laid_out = 0;  ///< how often the names of the lands were
    int cover_pieces = 0;                      ///< of trees, drawn before those whom they hide
    std::size_t water_pieces = 0;              ///< of which rivers and the sea are made

    /// Where the last frame has drawn fights, and how far from a wall each column of soldiers stood: if
    /// somebody wants to know.
    struct Fight {
        Vec2 at;  ///< in cells
        std::string enemy;
        std::vector<double> wall_gaps;
    };
    std::optional<std::vector<Fight>> fights;

    /// Hears how long it took to paint fog: all of it, or what has changed.
    std::function<void(int width, int height, bool all, double seconds)> fog_painted;
};
