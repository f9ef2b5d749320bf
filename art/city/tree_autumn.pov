// make: size=220x300 cut=stand
#include "kit.inc"
#include "_tree.inc"
TreeFrame()
#declare Leaf = Sunlit(<0.42, 0.10, 0.06>, <0.70, 0.26, 0.07>, <0.86, 0.52, 0.13>);
#declare Low = Sunlit(<0.36, 0.08, 0.06>, <0.60, 0.19, 0.06>, <0.78, 0.40, 0.10>);
union {
  Bole(0.080, 0.90, Bark)
  union { Limb(z*0.46, 0.05, <0.05, 0.30, 0.80>, 0.03) Limb(z*0.50, 0.05, <0.05, -0.28, 0.84>, 0.03) texture { Bark } }
  Clump(<-0.10, 0, 1.05>, 0.36, Low)
  Clump(<0.00, -0.02, 1.50>, 0.20, Leaf) Clump(<0.00, 0.13, 1.35>, 0.22, Leaf) Clump(<0.02, -0.17, 1.30>, 0.23, Leaf)
  Clump(<0.04, 0.30, 1.12>, 0.24, Leaf) Clump(<0.04, -0.34, 1.07>, 0.23, Leaf)
  Clump(<0.04, 0.42, 0.86>, 0.20, Low) Clump(<0.04, -0.42, 0.84>, 0.19, Low)
  Clump(<0.24, 0.10, 1.02>, 0.25, Leaf) Clump(<0.24, -0.16, 0.87>, 0.22, Low) Clump(<0.22, 0.18, 0.78>, 0.19, Low)
  Facing()
}
