// make: size=512x512
// Where nuggets grow: a golden tree lifts them out of the rock with its roots
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Slate = PaverFamily(<0.66, 0.66, 0.64>, 1.1)
#declare Foot = <-0.62, -0.48, 1.02>; #declare Top = At(0.33, 0.22, -1.2);
#declare Path = array[4] { Foot, <-0.54, -0.52, 1.30>, <-0.70, -0.36, 1.62>, Top };
#declare Widths = array[4] { 0.28, 0.21, 0.16, 0.10 };
#declare Nugget = union {
  object { Boulders[1] } object { Boulders[3] scale 0.62 translate <0.62, 0.30, -0.2> }
  object { Boulders[0] scale 0.5 translate <-0.45, 0.55, 0.25> }
  texture {
    pigment {
      granite color_map { [0 srgb <0.84, 0.54, 0.12>] [0.6 srgb <1.0, 0.78, 0.26>] [1 srgb <1, 0.92, 0.55>] } scale 2
    }
    finish { diffuse 0.85 emission 0.08 specular 0.9 roughness 0.03 }
  }
};
#macro Lump(P, S) object { Nugget rotate <Roll(0, 360), Roll(0, 360), 0> scale S translate P } #end
// A root from the tree over the rock down to the ground at the angle A
#macro Claw(A, Reach, R)
  #local Way = array[5] {
    Foot + z*0.12, Foot + vrotate(<Reach*0.45, 0, 0.13>, z*A), Foot + vrotate(<Reach*0.80, 0, -0.20>, z*(A + 5)),
    <Foot.x, Foot.y, 0.40> + vrotate(<Reach*1.02, 0, 0>, z*(A - 4)), <Foot.x, Foot.y, -0.05> +
    vrotate(<Reach*1.22, 0, 0>, z*(A + 3))
  };
  #local Thick = array[5] { R*1.2, R, R*0.85, R*0.7, R*0.3 }; Grow(Way, Thick, 4, 0)
#end
#declare Rock = union {
  #for (I, 0, 42)
    #local A = I*2.39996; #local R = sqrt(I/43)*0.78; #local S = Roll(0.40, 0.62);
    #local P = <-0.56 + cos(A)*R, -0.44 + sin(A)*R, 0>;
    #if (!(P.x > -0.52 & P.y > -0.20 & P.x < 0.12))
      Boulder(S*<1.1, 1.1, 1.0>, <P.x, P.y, max(0.12, 0.92*(1 - pow(R/0.92, 2.2)))>, Slate)
    #end
  #end
  #for (I, 0, 8) Boulder(<0.5, 0.5, 0.42>, <-0.62 + 0.11*I, -0.30 + 0.03*mod(I, 3), 0.86>, Slate) #end
};
union {
  Plot(1.38, Earth) Rim(1.38, 36)
  object { Rock }
  // the way in, lit from within
  union {
    box { <-0.30, -0.4, 0>, <0.30, 0, 0.66> texture { Dark } } sphere { <0, -0.06, 0.22>, 0.16 texture { Candle } }
    SlimArch(0.66, 0.80, 0.055)
    #for (I, 0, 4) Bar(<-0.16, 0.02 + I*0.15, 0.02>, <0.16, 0.02 + I*0.15, 0.02>, 0.06, 0.03, Timbers) #end
    rotate z*-14 translate <-0.16, 0.22, 0.03>
  }
  union {
    Grow(Path, Widths, 6, 0.10) Claw(10, 1.04, 0.13) Claw(-26, 0.98, 0.12) Claw(108, 1.0, 0.13) Claw(34, 1.08, 0.11)
    Claw(132, 0.72, 0.11)
    Bough(<-0.62, -0.44, 1.45>, <-0.3, -0.7, 1.7>, At(0.56, 0.21, -1.3), 0.11, 0.05)
    Bough(<-0.66, -0.40, 1.50>, <-0.9, 0.1, 1.6>, At(0.13, 0.33, -0.8), 0.10, 0.04)
    texture { OldBark }
  }
  Foliage(<0.86, 0.62, 0.14>, <1.0, 0.90, 0.50>)
  SmokeBough(<-0.35, -0.62, 1.05>, 0.62, 0.20, -0.8, 0.07)
  Crown(0.34, 0.154, -1.2, 1.60, 0.60, 6) Crown(0.50, 0.215, -1.6, 0.80, 0.34, 4)
  Crown(0.14, 0.315, -0.8, 0.66, 0.28, 4)
  // gold in the rock, between the roots, in baskets
  #for (I, 0, 16)
    #local A = -30 + I*11.5; #local Q = <-0.56, -0.44, 0.26 + 0.09*mod(I*5, 7)>; #local D = vrotate(x, z*A);
    #if (abs(A - 62) > 24) Lump(trace(Rock, Q + D*3, -D), Roll(0.07, 0.12)) #end
  #end
  #for (I, 0, 20)
    #local A = I*2.4; #local R = 0.26*sqrt(I/20);
    Lump(<0.82 + cos(A)*R, 0.50 + sin(A)*R, 0.08 + 0.20*(1 - R/0.26)>, Roll(0.06, 0.095))
  #end
  union {
    cone { 0, 0.20, z*0.22, 0.27 texture { Straw } } torus { 0.27, 0.03 rotate x*90 translate z*0.22 texture { Bent } }
    #for (I, 0, 8) Lump(vrotate(<0.15*(I > 0), 0, 0.24 + 0.08*(I = 0)>, z*I*45), 0.075) #end
    translate <-0.85, 0.90, 0.03>
  }
  object { Cart(0.46) rotate z*-60 translate <0.24, 0.98, 0.03> }
  #for (I, 0, 7) Lump(<0.24 + Roll(-0.11, 0.11), 0.98 + Roll(-0.11, 0.11), 0.30 + 0.04*mod(I, 3)>, 0.07) #end
  object { Drop(<0.52, 0.02, 0.95>, 0.10, 0.055, Candle) } object { Standard(0.85) ToViewer(<1.02, -0.35, 0.03>) }
  Tufts(<-1.2, 0.6, 0.03>, <1.2, 1.2, 0.03>, 14, 0.07) object { Crate(0.2) translate <1.05, 0.98, 0.03> }
}
