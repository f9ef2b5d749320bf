#pragma once

#include "figure.h"

/// The colours of hair, from its depth to its tips.
struct Tint {
    int dark, light;
};
constexpr Tint RAVEN{0x100d0e, 0x40393c}, CHESTNUT{0x2a170d, 0x85552f}, AUBURN{0x3f150a, 0xb55524},
    FLAME{0x6e1f0a, 0xf07c2a}, BLOND{0x7a5526, 0xf2d489}, WHEAT{0x6a4c28, 0xc29a5e},
    SILVER_BLOND{0x8d8674, 0xfbf3dc}, IRON_GREY{0x33343a, 0xa2a3a8}, WHITE_HAIR{0x8c8f98, 0xf7f7f5},
    EARTH{0x2b1c14, 0x6e4c34}, SOOT{0x0c0a0a, 0x2e2826};

// Hair that grows on the head of a figure whose face is finished. All can be changed before it is put on.
Growth cropped(const Figure& who, float length = 0.16F);
Growth swept_back(const Figure& who, float length = 0.75F);
/// Long hair that falls to both sides of a parting, and behind the ears if they shall be seen.
Growth falling(const Figure& who, float length = 2.0F, float parting = 0.12F, bool behind_ears = true);
/// Long hair swept back over the ears, so that these stay free.
Growth flowing(const Figure& who, float length = 2.6F);
Growth ruffled(const Figure& who, float length = 0.5F);
/// Combed to a knot or a tail that begins at a place.
Growth tied(const Figure& who, Vec knot);
Growth crest(const Figure& who, float length = 0.7F);

Growth beard(const Figure& who, float length = 0.6F, float cheeks = 1);
Growth moustache(const Figure& who, float length = 0.4F, float curl = 0);
Growth stubble(const Figure& who);
/// Anger draws the inner ends down; a lifted brow doubts.
Growth brows(const Figure& who, float thick = 1, float anger = 0, float lifted = 0);
/// Fur that hangs from a shape, like a collar or a pelt.
Growth fur(const Shape& shape, Space space, float length = 0.3F);

/// Only what shows below a cap or a helmet whose edge lies at this height, higher in front by `slope`.
Growth under_hat(Growth growth, float height, float slope = 0);

void put_on_head(Figure& who, const Growth& growth, Tint tint, float grey = 0);
void put(Figure& who, const Growth& growth, Tint tint);
void put_on_head(Figure& who, const std::vector<Strand>& strands, Tint tint);
