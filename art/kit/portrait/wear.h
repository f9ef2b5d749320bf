#pragma once

#include "figure.h"

// What people wear. Everything is cut to the body of the figure.

/// A thin line where two surfaces cross: the rim of a plate, the hem of a sleeve.
float seam(float a, float b, float thick);

/// Cloth or leather over trunk and arms, open at the neck this deep, with a hem there.
void shirt(Figure& who, const Material& stuff, const Material& hem, float open = 0.3F);
/// Without sleeves, over bare arms.
void vest(Figure& who, const Material& stuff, const Material& hem, float open = 0.4F);
/// A long piece of cloth with a hole for the head, worn over armour.
void tabard(Figure& who, const Material& stuff, const Material& hem);
/// A standing collar around the neck.
void collar(Figure& who, const Material& stuff, const Material& hem, float high = 0.35F);
void breastplate(Figure& who, const Material& plate, const Material& rim);
/// Shoulder plates that lie over each other.
void pauldrons(Figure& who, const Material& plate, const Material& rim, int plates = 3, float size = 1);
void gorget(Figure& who, const Material& plate, const Material& rim);
/// Leaves of metal or leather that cover the shoulders.
void leaf_plates(Figure& who, const Material& plate, const Material& rim);
/// Fur around the shoulders.
void fur_collar(Figure& who, Tint tint, float size = 1);
/// A cloak that hangs from the shoulders.
void cloak(Figure& who, const Material& stuff, const Material& clasp);
/// A hood that lies on the shoulders.
void folded_hood(Figure& who, const Material& stuff);
/// A hood over the head, open for the face.
void hood(Figure& who, const Material& stuff, const Material& hem);
/// A strap across the chest, from the shoulder on one side (-1 is the left of the picture) to the other hip.
void strap(Figure& who, const Material& stuff, float side, float wide = 0.16F);
/// Over the shoulder on one side, too full to close.
void sack(Figure& who, float side, const Material& stuff, const Material& loot);
void belt(Figure& who, const Material& stuff, const Material& buckle);
/// Things on a string around the neck: beads, teeth, runes.
void necklace(Figure& who, const Material& bead, int count, float size, float low = 0.5F, float long_ = 1);
