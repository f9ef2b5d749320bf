#pragma once

#include "game/state.h"
#include "screens/city/ground.h"

/// What moves on the ground, under all that stands on it: free plots that glow, people, shadows of clouds.
class CityLife {
  public:
    explicit CityLife(Item& parent) : item(&parent) {}

    /// Everybody back to where the plan has him.
    void settle(const CityPlan& plan, Race race);
    void walk(double seconds);
    /// As it is at a time of the city's own clock.
    void draw(const GameState& game, const CityPlan& plan, const CityCut& cut, double t);

    Item item;

  private:
    /// Somebody, where he is now.
    struct Figure {
        TroopType type;
        Vec2 at;
        double bob;
        bool faces_left;
    };
    void draw_people(const CityPlan& plan, double t);

    std::vector<CityPlan::Walker> walkers_;
    ByKind<TroopType, Texture> pictures_;
    std::vector<Figure> figures_;
};

/// Dust and hammering workers around every building that is being built. They stand in front of it, and
/// behind what stands in front of it.
class CitySites {
  public:
    explicit CitySites(Item& sorted) : layer_(sorted) {}

    void draw(const GameState& game, double t);

  private:
    Item& layer_;
    std::vector<Item> sites_;
};

namespace city {

/// How wide a person is drawn.
inline constexpr double PEOPLE = 34;

/// How far along a road somebody is who started at `k`: beyond one end he comes in at the other.
double along(double k, double speed, double seconds);

/// A flock that circles over the city.
void draw_birds(Item& item, const std::vector<CityPlan::Bird>& birds, double t);

}  // namespace city
