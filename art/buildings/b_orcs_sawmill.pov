// make: size=512x400
// A machine with the head of a monster gnaws trunks to planks.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare RedPlanks = WoodFamily(<0.74, 0.20, 0.13>)
#declare Irons = array[1] { Iron }
// A jaw along +y, hinged at the origin, Wide and Long; Way is -1 where its teeth point down
#macro Jaw(Wide, Long, Thick, Way)
  union {
    #for (I, 0, 6)
      #local X = (I/6 - 0.5)*(Wide - 0.12); #local End = Long*(1 - 0.9*pow(abs(X/Wide), 2));
      Bar(<X, -0.25, Way*-Thick/2>, <X, End, Way*-Thick/2>, Wide/6.6, Thick*Roll(0.92, 1.08), RedPlanks)
      cone {
        <X, End - 0.06, Way*-0.02>, 0.062, <X, End - 0.02, Way*(mod(I, 2) ? 0.26 : 0.19)>, 0.006 texture { Steel }
      }
    #end
    #for (S, -1, 1, 2)
      #for (I, 0, 3)
        cone {
          <S*(Wide/2 - 0.05), Long*(0.18 + I*0.17), Way*-0.02>, 0.058,
          <S*(Wide/2 - 0.04), Long*(0.18 + I*0.17), Way*0.17>, 0.006 texture { Steel }
        }
      #end
    #end
    #for (I, 0, 1)
      Bar(<-Wide*0.52, Long*(0.1 + I*0.5), Way*-Thick*1.02>, <Wide*0.52, Long*(0.1 + I*0.5), Way*-Thick*1.02>, 0.10,
          0.05, Irons)
    #end
  }
#end
union {
  Camp(1.38, Trodden)
  // the body: a frame of trunks, a cogged wheel that drives it, a flue
  #for (S, -1, 1, 2)
    Beam(<S*0.42, -1.18, 0.14>, <S*0.42, 0.50, 0.14>, 0.16, 0.2)
    Beam(<S*0.42, -0.35, 0.1>, <S*0.40, -0.40, 1.0>, 0.15, 0.15)
    Beam(<S*0.42, -1.0, 0.1>, <S*0.40, -0.92, 0.9>, 0.13, 0.13)
  #end
  object { Block(<-0.40, -1.1, 0.15>, <0.40, -0.30, 0.82>, 0.05, 0.02) texture { Pick(Timbers) } }
  #for (I, 0, 4) Bar(<-0.46, -1.10 + I*0.19, 0.86>, <0.46, -1.10 + I*0.19, 0.86>, 0.18, 0.07, Planks) #end
  object { Jaw(0.94, 0.86, 0.20, 1) rotate x*3 translate <0, -0.30, 0.34> }
  union {
    Jaw(1.0, 0.94, 0.24, -1)
    #for (S, -1, 1, 2)
      sphere { 0, 0.155 scale <1, 0.8, 1> translate <S*0.27, 0.36, 0.32> Plain(<1.0, 0.80, 0.22>) }
      sphere { <S*0.25, 0.475, 0.33>, 0.062 texture { Dark } }
      object {
        Block(<-0.20, -0.07, 0>, <0.20, 0.16, 0.09>, 0.03, 0.01) texture { Iron } rotate y*S*22
        translate <S*0.27, 0.34, 0.41>
      }
      Tusk(<S*0.40, 0.02, 0.24>, <S*0.95, 0.05, 0.26>, <S*0.78, 0.16, 0.74>, 0.085)
      sphere { <S*0.12, 0.90, 0.24>, 0.05 texture { Dark } }
    #end
    rotate x*24 translate <0, -0.32, 0.70>
  }
  #declare P = Seen(0.40, 0.185, -0.10);
  cylinder { <P.x, P.y, 0.1>, P - z*0.12, 0.095 texture { Iron } }
  cone { P - z*0.14, 0.095, P + z*0.02, 0.15 texture { Iron } }
  cylinder { P, P + z*0.024, 0.12 texture { Dark } }
  #for (I, 0, 1) torus { 0.10, 0.028 rotate x*90 translate P - z*(0.15 + I*0.2) Plain(Turquoise) } #end
  union {
    Wheel(0.46)
    #for (I, 0, 11)
      object { Block(<-0.06, -0.06, 0.42>, <0.06, 0.06, 0.58>, 0.02, 0) texture { Iron } rotate y*I*30 }
    #end
    rotate z*-90 translate <0.58, -0.66, 0.62>
  }
  // what it eats, what it leaves
  Log(<0, 0.12, 0.52>, <0, 1.22, 0.40>, 0.155)
  #for (I, 0, 1)
    Beam(<-0.3, 0.72 + I*0.34, 0.2>, <0.3, 0.72 + I*0.34, 0.2>, 0.12, 0.12)
    #for (S, -1, 1, 2) Beam(<S*0.24, 0.72 + I*0.34, 0>, <S*0.24, 0.72 + I*0.34, 0.3>, 0.09, 0.09) #end
  #end
  object { LogPile(0.95, 0.13, 3) rotate z*90 translate <-0.92, 0.52, 0.03> }
  #for (J, 0, 3)
    #for (I, 0, 3)
      Bar(<0.72 + I*0.15, -0.30 + Roll(-0.04, 0.04), 0.06 + J*0.07>, <0.72 + I*0.15, 0.62 + Roll(-0.04, 0.04), 0.06 +
          J*0.07>, 0.14, 0.055, WoodFamily(<0.86, 0.66,
              0.40>))
    #end
  #end
  #for (I, 0, 40)
    object {
      Rubble[mod(I, 6)] scale <0.07, 0.045, 0.03>*Roll(0.7, 1.3) rotate z*Roll(0, 360)
      translate <Roll(-0.45, 0.55), Roll(0.45, 1.15), 0.04> Plain(<0.90, 0.70, 0.42>*Roll(0.85, 1.1))
    }
  #end
  object { Totem(TopHeight(1.06, -0.98), 50) translate <1.06, -0.98, 0> }
  object { HideShield(0.17, BonePaint) OnRight(<0.50, -0.10, 0.50>) }
}
