#pragma once

#include "scene.h"
#include "shapes.h"

/// How hair, a beard or fur grows from what lies below it.
struct Growth {
    Shape ground;                                    ///< it stands on this and does not enter it
    Space space;                                     ///< where to look for roots
    std::function<float(Vec)> roots;                 ///< how densely it grows there, 0 to 1
    std::function<Vec(Vec place, float along)> way;  ///< where it wants to go
    std::function<float(Vec)> length;                ///< of a hair with this root

    int count = 16000;     ///< of hairs
    int locks = 260;       ///< that they gather in
    float gather = 0.62F;  ///< how closely, towards the tip
    float lift = 0.08F;    ///< how high the locks lie above each other
    float stiff = 0.55F;   ///< 1: keeps its first direction
    float wave = 0, waves = 3;
    float thick = 0.0062F;
    float wild = 0.10F;
    float ragged = 0.25F;  ///< by how much some hairs are shorter than others
    std::uint32_t seed = 1;
};

std::vector<Strand> strands_of(const Growth& growth);

/// Hairs that run together along a bend: a tail, a lock, a wisp.
std::vector<Strand> tail(const Bend& bend, float from, float to, int count, std::uint32_t seed = 1,
                         float thick = 0.0085F);
std::vector<Strand> braid(const Bend& bend, float from, float to, float turns, std::uint32_t seed = 1);

/// The colours of hair, from its depth to its tips.
struct Tint {
    int dark, light;
};
using Dye = std::function<Vec(float along, float shade, Vec place)>;
Dye dye(Tint tint);

void append(std::vector<Strand>& all, const std::vector<Strand>& more);
