#pragma once

#include "engine/material.h"
#include "kingdom/painted_land.h"

/// How the near ground is mixed from its pictures. These numbers are what players see; a developer tries out
/// others.
struct GroundLook {
    double repeat = 8;    ///< cells after which the grain comes again
    double bias = -0.35;  ///< of its smaller copies: below 0 it is sharper
    /// The same grain, larger, so that nobody sees it repeat.
    struct Wide {
        double weight = 0.7, factor = 3, angle = 0;
    } wide;
    /// And larger still, for whoever looks from far. Below 0 the weight is that of the set.
    struct Coarse {
        double weight = -1, factor = 9, contrast = 2;
    } coarse;
    double patches = -1;  ///< how strong they are; below 0 as strong as the set has them
    /// Below this zoom the far view shows all,
    static constexpr double NEAR = 0.28;
    Vec2 fade{NEAR, 0.3};  ///< and between these the ground appears over it.

    void give(Material& material, const PaintedLand& set) const {
        material.set("repeat", repeat);
        material.set("bias", bias);
        material.set("wide", Vec2{wide.weight, wide.factor});
        material.set("turn", Vec2::at_angle(wide.angle));
        material.set("coarse", Vec2{coarse.factor, coarse.contrast});
        material.set("far", coarse.weight < 0 ? set.splat_far : coarse.weight);
        material.set("mid", patches < 0 ? set.splat_mid : patches);
        material.set("fade", fade);
    }
};
