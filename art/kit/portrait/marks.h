#pragma once

#include "face.h"

// What a life leaves on a skin, and what people paint on it. Places are those of an ordinary head.

using Mark = std::function<void(Look&, Vec place)>;

Mark scar(Vec from, Vec to);
Mark freckles(float many = 1);
Mark soot(Vec at, float size);
/// Two stripes below each eye, or a broad band across both.
Mark stripes(int colour);
Mark band(int colour, float low = -0.12F, float high = 0.12F);
/// Lines that glow: on the forehead and below the eyes.
Mark runes(int colour);
/// Wrinkled, spotted skin of old creatures.
Mark hide(int colour, float size = 6);
