#pragma once

#include "brush.h"
#include "face.h"
#include "hair.h"
#include "materials.h"

enum class People { HUMANS, ELVES, DWARVES, ORCS };

/// Trunk and arms, in the space of the picture. The left arm is the one on the left of the picture.
struct Body {
    float broad = 1, bulk = 1, bust = 0;
    struct Arm {
        Vec elbow, wrist;
    };
    Arm left{{-2.05F, -4.5F, -0.25F}, {-1.9F, -6.8F, 0.5F}},
        right{{2.05F, -4.5F, -0.25F}, {1.9F, -6.8F, 0.5F}};

    /// Raises the arm on one side (-1 is the left of the picture) so that its fist closes around a shaft
    /// there.
    struct Grip {
        float side;
        Pose shaft;  ///< runs along y; the fingers lie in front of it
    };
    Grip grip(float side, const Pose& shaft);

    Vec shoulder(float side) const { return {side * 1.62F * broad, -1.92F, -0.42F}; }
    float trunk(Vec p) const;
    float arms(Vec p) const;
    float shape(Vec p) const { return blend(trunk(p), arms(p), 0.25F); }
};

/// Somebody who sits for a portrait: first face and body, then hair, then what he wears and holds.
class Figure {
  public:
    Face face;
    Body body;
    std::function<Vec(float, float)> back;  ///< what is painted behind him
    bool faceless = false;                  ///< has a head of another kind

    /// Turns the head in degrees: to the right of the picture, down, and over to the right shoulder.
    void turn_head(float turn, float nod = 0, float lean = 0) { head_ = Pose({}, nod, turn, lean); }
    const Pose& head() const { return head_; }

    /// Bare arms and hands look like the face.
    Material skin() const;

    /// Something solid: what it is made of, where to look for it, how fine it is, and its shape.
    void put(const Material& stuff, Space space, float fine, Shape shape) {
        put_at({}, stuff, space, fine, std::move(shape));
    }
    void put_on_head(const Material& stuff, Space space, float fine, Shape shape) {
        put_at(head_, stuff, space, fine, std::move(shape));
    }
    void put_at(const Pose& pose, const Material& stuff, Space space, float fine, Shape shape) {
        scene_.add({std::move(shape), space, stuff, fine}, pose);
    }
    void put_on_head(const Hair& hair) { scene_.add(hair, head_); }
    void put(const Hair& hair) { scene_.add(hair); }

    /// The picture as it hangs in its frame: a face in a circle, or upright down to the hips.
    Painting painted(int width, int height, int rays);

  private:
    Pose head_;
    Scene scene_;
};
