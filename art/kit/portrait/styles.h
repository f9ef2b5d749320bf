#pragma once

#include "figure.h"

/// How somebody wears his hair, and what else grows on his head.
using Style = std::function<Growth(const Figure&)>;

constexpr Tint RAVEN{0x100d0e, 0x40393c}, CHESTNUT{0x2a170d, 0x85552f}, AUBURN{0x3f150a, 0xb55524},
    FLAME{0x6e1f0a, 0xf07c2a}, BLOND{0x7a5526, 0xf2d489}, WHEAT{0x6a4c28, 0xc29a5e},
    SILVER_BLOND{0x8d8674, 0xfbf3dc}, IRON_GREY{0x33343a, 0xa2a3a8}, WHITE_HAIR{0x8c8f98, 0xf7f7f5},
    EARTH{0x2b1c14, 0x6e4c34}, SOOT{0x0c0a0a, 0x2e2826};

Style cropped(float length = 0.16F);
Style swept_back(float length = 0.75F);
/// Long hair that falls to both sides of a parting, and behind the ears if they shall be seen.
Style falling(float length = 2.0F, float parting = 0.12F, bool behind_ears = true);
/// Long hair swept back over the ears, so that these stay free.
Style flowing(float length = 2.6F);
Style ruffled(float length = 0.5F);
/// Combed to a knot or a tail that begins at a place.
Style tied(Vec knot);
Style crest(float length = 0.7F);
/// Single locks that came loose at the temples and frame the face; -1 only on the left of the picture.
Style loose_locks(float length = 1.1F, float side = 0);

Style beard(float length = 0.6F, float cheeks = 1);
Style moustache(float length = 0.4F, float curl = 0);
Style stubble();
/// Anger draws the inner ends down; a lifted brow doubts.
Style brows(float thick = 1, float anger = 0, float lifted = 0);
/// Only what shows below a cap or a helmet whose edge lies at this height, higher in front by `slope`.
Style under_hat(const Style& style, float height, float slope = 0);

/// Lets it grow; `grey` begins at the temples.
void grow(Figure& who, const Style& style, Tint tint, float grey = 0);
/// Tails, braids and single locks.
void hang(Figure& who, const std::vector<Strand>& strands, Tint tint);
