#pragma once

#include <array>
#include <memory>

#include "content/ids.h"
#include "content/kinds.h"
#include "engine/control.h"

// Signs by which a player tells apart what heroes grow by: stars, the shards of one hero, and the tokens that
// do for any hero of a rarity.

/// Colours of heroes and cards by rarity.
inline constexpr std::array RAR_COL{Colour::hex("62c25a"), Colour::hex("4f93ee"), Colour::hex("b06ae8"),
                                    Colour::hex("ffd34d")};
constexpr const Colour& colour_of(Rarity rarity) { return RAR_COL[static_cast<std::size_t>(rarity)]; }

namespace emblems {

/// So many stars in a row, the first of them lit.
std::unique_ptr<Control> stars(int lit, int of, double size = 30);
/// A hero's face on a coin: his own shards.
std::unique_ptr<Control> shard(HeroId hero, double size = 44);
/// The same coin without a face: shared tokens.
std::unique_ptr<Control> token(Rarity rarity, double size = 44);
/// The player can do something now that makes him stronger.
std::unique_ptr<Control> ready_badge(double size);
/// Something is not the player's yet. Touches pass through.
std::unique_ptr<Control> lock_badge(double size);

void draw_star(Item& item, Vec2 centre, double radius, const Colour& fill, const Colour& edge);
struct LockLook {
    Colour shackle = Colour::hex("c9ccd6"), body = Colour::hex("e0b85a"), rim = Colour::hex("2a1c08");
};
void draw_padlock(Item& item, Vec2 centre, double size, const LockLook& look = {});

}  // namespace emblems
