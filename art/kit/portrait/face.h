#pragma once

#include "scene.h"

/// A face. 1 is the ordinary size of a thing, 0 means that there is none of it.
struct Face {
    int skin = 0xdd9d80;
    int blush = 0xc8553f;  ///< of cheeks, nose and ears
    float ruddy = 1;       ///< how much of it
    float age = 0.2F;      ///< 1: old

    float width = 1, jaw = 1, chin = 1, cheekbones = 1, fullness = 1, brow = 1, neck = 1;
    float forehead = 1;  ///< how high the hair begins

    struct Nose {
        float length = 1, width = 1, hump = 0, broken = 0, upturned = 0, flat = 0, reach = 0;
    } nose;
    struct Mouth {
        float width = 1, lips = 1, smile = 0.2F;
        float open = 0;     ///< shows the teeth
        float crooked = 1;  ///< how much higher one corner stands
        int colour = 0xac6654;
    } mouth;
    struct Eyes {
        float size = 1, open = 1, slant = 0;
        float lashes = 0.35F;  ///< 1: long and dark
        int iris = 0x5a7fa8;
        int white = 0xece4da;
    } eyes;
    struct Ears {
        float size = 1, point = 0, droop = 0;
    } ears;

    /// Scars, freckles, war paint: each may change how the skin looks at a place of an ordinary head.
    std::vector<std::function<void(Look&, Vec place)>> marks;

    /// Skin below hair takes its colour, where it grows (0 to 1).
    std::vector<std::pair<std::function<float(Vec)>, Vec>> hair_grounds;

    /// The solid head with lids and ears, but without eyeballs.
    float shape(Vec p) const;
    Look look(Vec p, Vec out) const;
    /// Only the skull and the jaw: hair grows from it.
    float skull(Vec p) const;

    /// Where a place would lie in an ordinary head: that is where beards, scars and paint are laid out.
    Vec fitted(Vec p) const;

    Vec eye() const { return {0.315F * (0.5F + 0.5F * width), 0, 0.625F}; }
    float eyeball() const { return 0.185F * (0.6F + 0.4F * eyes.size); }
    float eye_corner() const { return 0.165F * eyes.size; }  ///< how far it lies from the middle of the eye

  private:
    friend void add_face(Scene& scene, const Face& face, const Pose& pose);

    struct MouthLine {
        float high, thin;  ///< its height, and how full the lips are there
    };
    Vec complexion(Vec world) const;
    MouthLine mouth_line(float x) const;
    float lip(Vec m) const;
    float mouth_gap(Vec m) const;
    float teeth(Vec p) const;
    float upper_lid(float x) const;
    float lid_gap(Vec m) const;
    std::vector<Strand> lashes() const;
    float lids(Vec m) const;
    float ear(Vec m) const;
    float folds(Vec p) const;
    float with_nose(float d, Vec p) const;
    float with_lips(float d, Vec p) const;
    float with_lids(float d, Vec m) const;
};

/// Head, eyes and teeth, looking at the viewer however the head is turned.
void add_face(Scene& scene, const Face& face, const Pose& pose);
