#pragma once

#include "figure.h"

// What people carry on their heads and in their hands.

void circlet(Figure& who, const Material& band, const Material& gem);
/// A strip of cloth around the forehead.
void headband(Figure& who, const Material& stuff);
/// Metal or leather down to the brows, with a guard for the nose as long as wanted.
void skullcap(Figure& who, const Material& plate, const Material& rim, float nose = 0);
/// The same down to the neck, open only for the face.
void helmet(Figure& who, const Material& plate, const Material& rim);
void earring(Figure& who, const Material& stuff, float side);
void goggles(Figure& who, const Material& frame, const Material& glass, float high = 0.52F);
/// Tusks from the lower jaw.
void tusks(Figure& who, float size = 1, int shade = 0xeadfbe);

/// Barbs on both sides of a quill.
std::vector<Strand> feather(const Bend& quill, float wide, std::uint32_t seed = 1);
/// A leaf from its stalk to its tip.
float leaf(Vec p, Vec from, Vec to, Vec up, float wide);

/// The fist around a shaft, with the cuff of a glove or gauntlet.
void fist(Figure& who, const Body::Grip& grip, const Material& skin, const Material& cuff);

void sword(Figure& who, const Pose& shaft, const Material& blade, const Material& hilt);
void hammer(Figure& who, const Pose& shaft, const Material& head, const Material& rim);
void bow(Figure& who, const Pose& shaft, const Material& stuff, const Material& grip, float size = 1);
void staff(Figure& who, const Pose& shaft, const Material& stuff, float up, float down);
/// A round or long shield that faces along z.
void shield(Figure& who, const Pose& place, const Material& face, const Material& rim, Vec half);
/// Arrows in a quiver on the back; their feathers show over a shoulder.
void quiver(Figure& who, float side, const Material& stuff, Tint tint);
