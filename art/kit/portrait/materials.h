#pragma once

#include "scene.h"

/// What a thing is made of: how it looks at each place.
using Material = std::function<Look(Vec place, Vec out)>;

Material cloth(int colour);
Material wool(int colour);  ///< woven coarsely
Material silk(int colour);
Material leather(int colour);
Material metal(int colour);  ///< worn and scratched
Material polished(int colour);
Material mail(int colour);  ///< rings of steel
Material scales(int colour, int edge, float size);
Material wood(int colour);
Material stone(int colour);
Material bone(int colour = 0xe2d3b0);
Material glow(int colour, float strength = 2);
/// One material where `where` is positive, another one elsewhere.
Material parted(Material here, Material there, std::function<float(Vec)> where);

// The metals that everybody wears
constexpr int STEEL = 0x98a1b0, IRON = 0x5c6069, GOLD = 0xe2a63a, BRONZE = 0xb9793e, SILVER = 0xc9ced8;
