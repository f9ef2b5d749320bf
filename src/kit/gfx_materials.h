#pragma once

#include <string_view>

#include "engine/material.h"

namespace Gfx {

/// The one material of that name, which all share. To set parameters for one item alone, take a `copy()`
/// first.
///
///     Material river = Gfx::mat("water").copy();
///     river.set("rapids", 1);
///
/// - water, for strips of it: colours `deep`, `shallow` and `bank`; the size of its waves by `scale`, their
///   speed by `flow`, foam along the stream by `rapids`. A `coast` has its shore on the right only, and is
///   deep beyond the share `coast_w` of its width. Banks are as straight as the strip, or `wild`.
/// - shadow, the dark shape of a picture: `strength`, `blur`.
/// - flag: waves as high as `amp` at its end, `len` from the pole; their `speed` and `phase`.
/// - grade, for the ground: paler by `desat`, and multiplied by `warm`.
/// - painted_ground: the colours of a whole land (`macro`) with the grain of four kinds of ground (`detail`),
///   by their shares (`weights`) and by how worn it is (`dirt`); `variation` hides that the grain repeats.
///   The land has so many `cells` a side; `mid` and `far` are the strengths of wide patches and of coarse
///   grain.
/// - painted_scenery, for pictures of that land that are enlarged: as `close` as 1, they are painted on
///   with the same `detail`.
///   They have `side` pixels to a side, and a `cell` of the land that many units.
/// - soil: dry where the drawn mask is red, basalt where it is green. It needs the pictures `dry_tex` and
///   `bas_tex`, which repeat `reps` times over the mask.
Material mat(std::string_view name);

/// After so many units along a strip of water the pattern of its rapids repeats.
inline constexpr double WATER_AL_PERIOD = 4096;

}  // namespace Gfx
