// make: size=2400x1080 scale=1
#include "kit.inc"
// The sand fills rows 0.3 to 0.8 without anything on it: there the squads stand.
Frame(1.55, 0, 0.56) Daylight(false)
#declare Sand = texture {
  pigment { bozo turbulence 0.5 color_map { [0.2 srgb <0.79, 0.655, 0.45>] [0.8 srgb <0.82, 0.69, 0.48>] } scale 0.5 }
  normal { granite 0.1 scale 1.2 } finish { diffuse 0.9 }
}
#declare Pavers = PaverFamily(<0.74, 0.66, 0.54>, 1)
#declare Crowd = array[6] {
  <0.72, 0.22, 0.17>, <0.20, 0.36, 0.70>, <0.26, 0.52, 0.30>, <0.82, 0.60, 0.22>, <0.86, 0.80, 0.68>, <0.50, 0.30, 0.52>
};
// Somebody who sits at the origin and looks towards +y, with hair of his own; some cheer.
#macro Watcher(Clothes, Hide, Hair)
  #local Cheers = (rand(Dice) < 0.35); #local Wide = Roll(0.9, 1.15); #local Turn = Roll(-25, 25);
  union {
    union {
      sphere { 0, 1 scale <0.105*Wide, 0.085, 0.16> translate z*0.13 }
      sphere { 0, 1 scale <0.125*Wide, 0.075, 0.07> translate z*0.24 }
      #for (S, -1, 1, 2)
        Limb(<S*0.055, 0.02, 0.06>, 0.05, <S*0.065, 0.18, 0.07>, 0.042)
        #if (Cheers) Limb(<S*0.115*Wide, 0, 0.26>, 0.034, <S*0.16, 0.05, 0.36>, 0.028) #else
          Limb(<S*0.115*Wide, 0, 0.25>, 0.034, <S*0.13, 0.08, 0.14>, 0.028) #end
      #end
      Plain(Clothes)
    }
    union {
      #for (S, -1, 1, 2)
        Limb(<S*0.065, 0.18, 0.07>, 0.030, <S*0.065, 0.20, -0.10>, 0.028)
        #if (Cheers) Limb(<S*0.16, 0.05, 0.36>, 0.025, <S*0.15, 0.06, 0.50>, 0.028) #else
          Limb(<S*0.13, 0.08, 0.14>, 0.025, <S*0.05, 0.17, 0.13>, 0.028) #end
      #end
      sphere { 0, 1 scale <0.072, 0.076, 0.086> translate z*0.375 } sphere { <0, 0.078, 0.365>, 0.018 }
      Plain(Hide)
    }
    sphere { 0, 1 scale <0.080, 0.080, 0.080> translate <0, -0.022, 0.398> Plain(Hair) }
    rotate z*Turn
  }
#end
#declare Hides = array[5] {
  <0.90, 0.66, 0.50>, <0.84, 0.58, 0.42>, <0.92, 0.72, 0.58>, <0.70, 0.46, 0.32>, <0.46, 0.60, 0.28>
};
#declare Hairs = array[6] {
  <0.24, 0.15, 0.10>, <0.42, 0.25, 0.13>, <0.72, 0.52, 0.24>, <0.60, 0.26, 0.12>, <0.62, 0.60, 0.58>, <0.12, 0.10, 0.10>
};
#declare Watchers = array[40];
#for (I, 0, 39)
  #declare Watchers[I] = Watcher(Crowd[mod(I, 6)]*Roll(0.7, 1.0), Hides[floor(rand(Dice)*4.99)], Hairs[floor(rand(Dice)*5.99)])
#end

#declare Rx = 7.6; #declare Ry = 6.6; #declare Nearer = <0.85, 0.85, 0>;
// A place on an oval around the sand, Out beyond its rim; the long side runs across the picture
#macro Oval(A, Out) vrotate(<(Rx + Out)*cos(A), (Ry + Out)*sin(A), 0>, z*-45) + Nearer #end
union {
  plane { z, 0 texture { Sand } }
  #for (I, 0, 119)
    #local A = 2*pi*I/120; #local P = Oval(A, 0.15); #local Q = Oval(A + 2*pi/120, 0.15);
    #local Way = degrees(atan2(Q.y - P.y, Q.x - P.x)); #local L = vlength(Q - P);
    // the wall around the sand, then rows of seats that rise behind it
    object {
      Rubble[mod(I, 6)] scale <L*1.04, 0.30, 0.95> rotate z*Way translate (P + Q)/2 + z*0.45 texture { Pick(Stones) }
    }
    object {
      Rubble[mod(I + 2, 6)] scale <L*1.06, 0.42, 0.14> rotate z*Way translate (P + Q)/2 + z*0.96
      texture { Pavers[mod(I, 3)] }
    }
    #if (P.x + P.y < 3.5)
      #for (R, 0, 6)
        #local S = Oval(A + pi/120, 0.65 + R*0.52);
        #local M = vlength(Oval(A + 2*pi/120, 0.65 + R*0.52) - Oval(A, 0.65 + R*0.52));
        object {
          Block(<-M*0.52, -0.28, -1.2>, <M*0.52, 0.28, 0>, 0.03, 0.01) rotate z*Way translate S + z*(0.95 + R*0.36)
          texture { Pavers[mod(I + R, 7)] }
        }
        #if (rand(Dice) < 0.9)
          object {
            Pick(Watchers) scale Roll(0.98, 1.15) translate <Roll(-0.05, 0.05), Roll(0.08, 0.14), 0> rotate z*Way
            translate S + z*(0.95 + R*0.36)
          }
        #end
      #end
    #end
  #end
  // banners of the four peoples, gates in the wall
  #local Flags4 = array[4] { <0.16, 0.34, 0.74>, <0.22, 0.58, 0.30>, <0.80, 0.47, 0.15>, <0.72, 0.18, 0.15> };
  #for (I, 0, 15)
    #local A = 2*pi*(I + 0.5)/16; #local P = Oval(A, 0.15);
    #if (P.x + P.y < 2.5)
      union {
        cylinder { 0, z*2.1, 0.045 texture { Pick(Timbers) } } sphere { z*2.14, 0.09 texture { Gold } }
        object { Pennant(0.55, 1.05, Flags4[mod(I, 4)]) rotate z*-45 translate z*2.0 } translate P + z*0.95
      }
    #end
  #end
  #for (S, -1, 1, 2)
    union {
      union { ArchStones(0.55, 0.5, 11) translate z*0.55 }
      box { <-0.52, -0.15, 0>, <0.52, 0.12, 0.55> texture { Dark } }
      cylinder { <0, -0.15, 0.55>, <0, 0.12, 0.55>, 0.52 texture { Dark } } rotate z*(S > 0 ? 45 : -135 + 0) translate
      Oval((S > 0 ? 0 : pi), -0.02)
    }
  #end
}
