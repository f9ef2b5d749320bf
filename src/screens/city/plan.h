#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "content/kinds.h"
#include "engine/colour.h"
#include "screens/city/grid.h"

/// Everything of a race's city that does not follow the player's progress: the same for every player of the
/// race, whenever it is laid out.
struct CityPlan {
    /// A soft patch of light or shade on the ground, in the world.
    struct Blob {
        Vec2 centre;
        double radius = 0;
        Colour colour;
    };
    /// A tree, stone or thing that stands about.
    struct Prop {
        std::string picture;
        Vec2 at;
        double scale = 1;
        bool mirrored = false;
    };
    struct WallPiece {
        Vec2 at;
        bool along_y = false;
        std::optional<TroopType> guard;
    };
    /// Walks back and forth on a road.
    struct Walker {
        city::Road road;
        double k = 0;     ///< how far along it, from 0 to 1
        double v = 0;     ///< of the road in a second; negative walks back
        double side = 0;  ///< beside its middle, in cells
        TroopType type = TroopType::infantry;
    };
    /// Stands with others.
    struct Person {
        Vec2 at;
        double phase = 0;
        TroopType type = TroopType::infantry;
    };
    struct Bird {
        Vec2 offset;
        double phase = 0;
    };
    /// The shadow of a cloud, in the world.
    struct Cloud {
        Vec2 centre;
        double radius = 0;
    };

    std::vector<Blob> blobs;
    std::vector<Prop> decor, trees;
    std::vector<WallPiece> walls;
    std::vector<Vec2> towers;
    std::vector<Walker> walkers;
    std::vector<Person> crowd;
    std::vector<Bird> birds;
    std::vector<Cloud> clouds;
};

namespace city {

/// Whether there is a picture of that name; what has none leaves its place to others.
using HasPicture = std::function<bool(const std::string& name)>;

CityPlan plan_city(Race race, const HasPicture& has_picture);

/// Distance beyond the wall, along the worse axis; negative inside.
constexpr double outside_wall(Vec2 p) { return std::max({-p.x, -p.y, p.x - N, p.y - N}); }
/// Beside and in the moat, where nothing grows.
constexpr bool in_moat(Vec2 p) { return outside_wall(p) > 0.4 && outside_wall(p) < 4.2; }
bool on_gate_road(Vec2 p);

}  // namespace city
