// make: size=220x300 cut=stand
#include "kit.inc"
#include "_tree.inc"
TreeFrame()
#declare Leaf = Sunlit(<0.09, 0.22, 0.10>, <0.22, 0.40, 0.11>, <0.46, 0.60, 0.17>);
#declare Low = Sunlit(<0.08, 0.19, 0.10>, <0.18, 0.34, 0.11>, <0.36, 0.52, 0.15>);
union {
  Bole(0.100, 0.95, Bark)
  union {
    Limb(z*0.55, 0.07, <0.05, 0.42, 0.95>, 0.04) Limb(z*0.60, 0.07, <0.05, -0.40, 0.95>, 0.04) texture { Bark }
  }
  Clump(<-0.14, 0.00, 1.16>, 0.40, Low)
  Clump(<0.00, 0.06, 1.46>, 0.29, Leaf) Clump(<-0.04, -0.22, 1.36>, 0.25, Leaf)
  Clump(<0.04, 0.34, 1.26>, 0.26, Leaf) Clump(<0.20, 0.04, 1.22>, 0.27, Leaf) Clump(<0.06, -0.38, 1.16>, 0.25, Leaf)
  Clump(<0.02, 0.45, 1.00>, 0.22, Low) Clump(<0.02, -0.45, 0.96>, 0.21, Low)
  Clump(<0.26, 0.28, 0.99>, 0.24, Low) Clump(<0.30, -0.18, 0.98>, 0.26, Leaf)
  Clump(<0.26, 0.05, 0.84>, 0.19, Low) Clump(<0.20, -0.38, 0.84>, 0.18, Low)
  Facing()
}
