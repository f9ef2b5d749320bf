#pragma once

#include "kingdom/map_object.h"
#include "kingdom/objects.h"

/// Where armies stand to fight something on the map, and how much room the fight takes there once it is
/// drawn.
namespace fight_spot {

/// How far from an object of that kind they stand. Above it they stand up to a cell farther away, since its
/// picture rises there.
double fight_ring(ObjectKind kind);
/// The place on that ring in a direction.
Vec2 on_ring(Vec2 object, ObjectKind kind, Vec2 way);

/// Cuts a way that ends at an object short at its ring, on the side from which it comes. When squads stand
/// there already, in the directions `taken`, it ends beside them.
std::vector<Vec2> edge_path(std::vector<Vec2> path, ObjectKind kind, std::span<const Vec2> taken = {});

/// Directions side by side for some squads, the first one in the middle.
std::vector<Vec2> fan_dirs(Vec2 middle, int count);
/// The direction itself, or the nearest one that leaves room beside those already taken.
Vec2 free_dir(Vec2 way, std::span<const Vec2> taken);

/// How the soldiers of a squad line up, in pixels of 48 to a cell.
struct FightLayout {
    int per_row = 0, rows = 0;
    double spread = 0;
    double off = 0;  ///< from the place where the squad stands to the middle of its soldiers
};
inline constexpr FightLayout FULL{5, 3, 1.6, 70}, COMPACT{6, 2, 1, 40};

int fight_per_row(int count, Vec2 forward, int most);
/// Whether a fight there draws closer together, because a player's city is near.
bool fight_compact(Vec2 object, ObjectKind kind, std::span<const Vec2> cities);

/// Whether a fight that is fought from that side of an object leaves the pictures of all cities free.
bool fight_spot_free(Vec2 object, Vec2 way, ObjectKind kind, std::span<const Vec2> cities);

/// What the picture of an object covers on the map; nothing for kinds that need no room.
Rect obj_pic_box(const MapObject& object);
/// Stands below the player's first enemies: "Дозор · 120".
std::string dozor_label();

/// So much of another object's picture may disappear behind a fight.
inline constexpr double FIGHT_OBJ_MAX = 0.1;
/// The pictures around a fight, and the badges that show the levels of their objects.
std::vector<Rect> pictures_near(const MapObjects& objects, Vec2 object, Id id);
/// The largest share of one of these pictures that a fight from that side covers.
double fight_obj_cover(Vec2 object, Vec2 way, ObjectKind kind, bool compact, std::span<const Rect> pictures);
/// The share of a rectangle that lies under others.
double rect_cover(const Rect& rect, std::span<const Rect> others, int n = 8);

}  // namespace fight_spot
