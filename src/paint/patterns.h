#pragma once

#include "base/picture.h"

namespace paint {

/// Kinds of ground. The colour map says how each place is tinted, patterns what it is made of.
enum GroundKind { GRASS, EARTH, SCREE, MOSS, GROUND_KINDS };

/// Patterns that repeat, in shades of grey around the middle, which leaves a colour alone.
struct Patterns {
    static constexpr int CELLS = 8;  ///< after so many cells the kinds of ground repeat

    Patterns();

    Picture kinds;      ///< a channel for each kind of ground
    Picture variation;  ///< wide and faint, in the first channel: it hides that the others repeat
};

}  // namespace paint
