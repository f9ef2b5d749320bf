// make: size=512x704
#include "kit.inc"
BuildingFrame()
#declare Rocks = StoneFamily(<0.68, 0.64, 0.60>, 1.0)
#macro Rock(Size, P) Boulder(Size*1.15, P, Rocks) #end
#declare Top = TopHeight(-0.62, -0.62);
#macro Nest(R)
  union {
    #for (I, 0, 60)
      #local A = Roll(0, 360);
      cylinder {
        <-R*0.45, 0, 0>, <R*0.45, 0, 0>, 0.016 rotate <0, Roll(-18, 18), Roll(-25, 25)>
        translate <0, R*Roll(0.78, 1.02), Roll(0, R*0.42)> rotate z*A texture { Pick(Planks) }
      }
    #end
    cylinder { 0, z*R*0.2, R*0.85 texture { Straw } }
    #for (I, 0, 2)
      sphere {
        0, R*0.24 scale <1, 1, 1.3> rotate y*20 translate vrotate(<R*0.3, 0, R*0.42>, z*(I*120 + 20))
        Plain(<0.90, 0.86, 0.74>*(1 - I*0.05))
      }
    #end
  }
#end
union {
  Plot(1.38, Turf) Rim(1.38, 50)
  // a crag
  #for (J, 0, 11) #local T = J/11; #local Rad = 1.0 - T*0.50 + 0.08*sin(J*2.3); #local N = ceil(Rad*9);
    #for (I, 0, N) #local A = radians(360*I/(N + 1) + J*31); #local S = 0.52 - T*0.12;
      #local P = <-0.28 + cos(A)*(Rad - 0.22), -0.28 + sin(A)*(Rad - 0.22), 0.16 + T*2.0>; Rock(<S, S, S*0.85>, P) #end
      #end
  cylinder { <-0.28, -0.28, 0>, <-0.28, -0.28, 2.2>, 0.42 texture { Rocks[2] } }
  #for (I, 0, 26)
    #local T = Roll(0.05, 0.9); #local A = radians(Roll(-40, 130));
    Tuft(<-0.28 + cos(A)*(0.98 - T*0.42), -0.28 + sin(A)*(0.98 - T*0.42), 0.2 + T*1.9>, 0.14)
  #end
  // the landing, held by struts
  #for (I, 0, 4)
    Beam(<-0.70 + I*0.24, 0.05, 1.72>, <-0.78 + I*0.28, 0.56, 2.2>, 0.09, 0.09)
    Beam(<0.05, -0.70 + I*0.24, 1.72>, <0.56, -0.78 + I*0.28, 2.2>, 0.09, 0.09)
  #end
  #for (I, 0, 9)
    Bar(<-1.0 + I*0.18, -1.0, 2.26>, <-1.0 + I*0.18, 0.72 + Roll(-0.03, 0.03), 2.26>, 0.17, 0.07, Planks)
  #end
  Beam(<-1.06, 0.66, 2.2>, <0.70, 0.66, 2.2>, 0.1, 0.1) Beam(<0.66, -1.04, 2.2>, <0.66, 0.7, 2.2>, 0.1, 0.1)
  // the keepers' loft behind, a griffin and its nest in front
  Cover(SlateTile, BlueTiles, 0.15, 0.13)
  TimberStorey(<-1.0, -1.0, 2.3>, <-0.24, -0.24, 2.86>, 2, 2)
  HipRoof(<-1.14, -1.14, 0>, <-0.10, -0.10, 0>, 2.80, Top - 2.92, 0.52, 0)
  sphere { <-0.62, -0.62, Top - 0.08>, 0.07 texture { Gold } }
  object { Window(0.18, 0.24) OnLeft(<-0.62, -0.24, 2.48>) } object { Window(0.18, 0.24) OnRight(<-0.24, -0.62, 2.48>) }
  object { Griffin(0.86) rotate z*42 translate <0.24, 0.12, 2.3> }
  object { Nest(0.24) translate <-0.68, 0.34, 2.3> } object { Pennant(0.3, 0.6, RaceColour) OnLeft(<-0.66, 0.74, 2.2>) }
  object { Pennant(0.3, 0.6, RaceColour) OnRight(<0.74, -0.66, 2.2>) }
  // the way up
  object { Ladder(<0.98, 0.28, 0.03>, <0.74, 0.28, 2.3>, 0.2) }
  object { Door(0.3, 0.5) translate <-0.30, 0.70, 0.04> } StoneBox(<-0.52, 0.35, 0.03>, <-0.08, 0.68, 0.62>)
  object { Barrel(0.22) translate <0.45, 1.05, 0.03> } object { Crate(0.22) translate <0.75, 1.02, 0.03> }
  object { Bale(0.24) translate <-0.95, 1.0, 0.03> } object { Conifer(0.85, PineGreen) translate <-1.12, 0.62, 0.03> }
  object { Conifer(0.7, PineGreen) translate <1.1, -0.62, 0.03> }
  object { Bush(0.16, OakGreen) translate <1.1, 0.85, 0.03> }
}
