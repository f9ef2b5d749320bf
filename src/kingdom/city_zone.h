#pragma once

#include <limits>

#include "kingdom/objects.h"
#include "kingdom/water.h"

/// The ground around a city that stays free of camps, springs and the like, and how far bands walk.
namespace city_zone {

/// What its picture on the map covers.
Rect city_rect(Vec2 city);

/// Where no other city may come: a player's own, and the place of one that stands on another map.
constexpr bool is_players_place(ObjectKind kind) {
    return kind == ObjectKind::player || kind == ObjectKind::plot;
}

/// Kinds that are kept out of the free zone around that picture, and the zone's width.
bool is_kept_out(ObjectKind kind);
double zone_free();

/// The foot of the city's wall within its picture; each race has its own outline.
std::vector<Vec2> city_base(Race race, const Rect& picture);
/// Halfway between the outline's leftmost and rightmost points; (0, 0) where there is no outline.
Vec2 city_base_mid(Race race, const Rect& picture);

/// How far, in steps of `way`, a disc of radius `w` moves from `from` until it touches the polygon's outline
/// for the last time within `most` steps. Nothing when it never does.
std::optional<double> ray_touch(std::span<const Vec2> polygon, Vec2 from, Vec2 way, double w, double most);

/// The distance of a point to a polygon; 0 inside, infinite when it has no area.
double poly_gap(std::span<const Vec2> polygon, Vec2 p);
double rect_gap(const Rect& a, const Rect& b);

/// The space between an object and the nearest city's picture; infinite when no city is near. A band counts
/// with all of its way. A city never meets itself.
double zone_gap(ObjectKind kind, Vec2 p, std::span<const Vec2> cities, double radius = 0);
bool zone_ok(ObjectKind kind, Vec2 p, std::span<const Vec2> cities, double radius = 0);

/// The cells of all cities, of players and others.
std::vector<Vec2> cities(const MapObjects& objects);

/// The way of a band around its cell.
std::array<Vec2, 16> roam_ring(Vec2 cell, double radius);
/// Whether that way crosses no water and keeps `distance` from every city.
bool roam_ok(Vec2 cell, double radius, const Water& water, std::span<const Vec2> cities, double distance);
/// The radius a band can use, at most `wished`; 0 when it has to stay on its cell.
double roam_radius(Vec2 cell, double wished, const Water& water, std::span<const Vec2> cities);

}  // namespace city_zone
