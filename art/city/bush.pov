// make: size=200x160
// On the map it is small and lies in shade, and must still look like leaves: bright heads with dark gaps between them.
#include "kit.inc"
#include "_tree.inc"
StandingFrame(1.6, 0.36) Daylight(true)
#declare Leaf = Sunlit(<0.10, 0.26, 0.09>, <0.27, 0.47, 0.12>, <0.52, 0.68, 0.20>);
#declare Low = Sunlit(<0.08, 0.20, 0.09>, <0.19, 0.37, 0.10>, <0.38, 0.55, 0.15>);
union {
  Clump(<-0.10, 0.05, 0.52>, 0.25, Leaf) Clump(<-0.10, -0.25, 0.43>, 0.21, Leaf) Clump(<-0.08, 0.32, 0.38>, 0.20, Leaf)
  Clump(<-0.06, 0.00, 0.25>, 0.32, Low)
  Clump(<0.10, 0.42, 0.20>, 0.20, Low) Clump(<0.10, -0.43, 0.20>, 0.20, Low)
  Clump(<0.22, 0.12, 0.28>, 0.21, Leaf) Clump(<0.24, -0.18, 0.22>, 0.19, Leaf)
  Clump(<0.30, 0.02, 0.12>, 0.16, Low) Clump(<0.26, 0.28, 0.12>, 0.15, Low)
  Facing()
}
