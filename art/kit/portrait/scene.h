#pragma once

#include <memory>
#include <string>

#include "rays.h"

enum class Stuff { SKIN, EYE, HAIR, CLOTH, METAL, GLOW };

/// How a place looks: what it is made of, its colour, and how much it shines.
struct Look {
    Vec colour;
    Stuff stuff = Stuff::CLOTH;
    float gloss = 0.3F;
};

/// Something solid in its own space. `look` may depend on the place and on the way that the surface faces.
struct Solid {
    Shape shape;
    Space space;
    std::function<Look(Vec place, Vec out)> look;
    float cell = 0.02F;
};

/// A hair is a row of points, from the root to the tip.
struct Strand {
    std::vector<Vec> points;
    float thick;
    float shade;  ///< 0 to 1: differs from lock to lock
};

struct Hair {
    std::vector<Strand> strands;
    /// `along` runs from 0 at the root to 1 at the tip.
    std::function<Vec(float along, float shade, Vec place)> colour;
    float gloss = 0.5F;
};

/// What the light falls on, and the picture of it.
class Scene {
  public:
    void add(Solid solid, const Pose& pose = {});
    void add(const Hair& hair, const Pose& pose = {});

    struct Frame {
        int width, height;
        float high;         ///< what the picture shows from top to bottom
        float column, row;  ///< where in it x = 0 and y = 0 lie
        int rays;           ///< for each pixel
    };
    /// `back` paints what lies behind everything: (0, 0) is the upper left corner, (1, 1) the lower right
    /// one.
    std::vector<Vec> picture(const Frame& frame, const std::function<Vec(float, float)>& back);

  private:
    struct Thing {
        Solid solid;  ///< without a shape: hair
        std::function<Vec(float, float, Vec)> hair_colour;
        float hair_gloss = 0;
        std::vector<Strand> strands;
        std::vector<std::pair<int, int>> pieces;  ///< of which strand, and the how manieth
        Pose pose;
    };
    struct Place;

    Place place_of(const Ray& ray, const Touch& touch, bool exact) const;
    Vec seen(const Ray& ray, bool& hit, Dice& dice) const;
    Vec shaded(const Ray& ray, const Place& at, Dice& dice) const;
    /// What comes from a direction, after one more reflection.
    Vec around(const Ray& ray, Dice& dice) const;

    std::vector<Thing> things_;
    Rays rays_;
};
