// make: size=512x400
// The healer's tent, his kettle, his herbs, and the snake that he milks
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Herb = Greens(<0.36, 0.56, 0.20>)
union {
  Camp(1.38, Trodden)
  #declare P = Seen(0.35, 0.255, 0.06);
  object { Tent(0.74, P.z - 0.02, 40, TurquoiseHides) translate <P.x + 0.05, P.y + 0.05, 0.03> }
  // a snake round a high pole: here one is healed
  #declare Q = <0.62, -1.0, 0>; #declare High = TopHeight(Q.x, Q.y);
  cone { Q, 0.07, Q + z*(High - 0.06), 0.045 texture { Pick(Timbers) } }
  #declare Scales = texture {
    pigment { leopard color_map { [0.2 srgb <0.30, 0.62, 0.22>] [0.8 srgb <0.72, 0.82, 0.28>] } scale 0.035 }
    finish { diffuse 0.9 specular 0.3 roughness 0.04 }
  }
  #for (I, 0, 74)
    #local T = I/74; #local A = T*360*4.2;
    sphere {
      Q + vrotate(<0.125, 0, 0.35 + T*(High - 0.62)>, z*A),
      0.030 + 0.042*sin(pi*min(0.86, T*0.9 + 0.08)) texture { Scales }
    }
  #end
  union {
    sphere { 0, 0.14 scale <1.35, 1, 0.75> texture { Scales } }
    #for (S, -1, 1, 2)
      sphere { <0.10, S*0.09, 0.06>, 0.036 Plain(<1, 0.82, 0.2>) }
      sphere { <0.13, S*0.10, 0.065>, 0.018 texture { Dark } }
    #end
    cylinder { <0.17, 0, -0.02>, <0.30, 0, -0.05>, 0.014 Plain(WarRed) } rotate z*45
    translate Q + <0.10, 0.10, High - 0.16>
  }
  // the kettle
  object { Kettle(1.25, <0.50, 0.88, 0.30>) translate <0.55, 0.10, 0.03> }
  #for (I, 0, 5) sphere { <0.55, 0.10, 0.63> + vrotate(<0.18, 0, 0>, z*I*62), 0.045 Plain(<0.62, 0.95, 0.40>) } #end
  // herbs hang to dry; jars wait
  #for (I, 0, 1) Beam(<0.02 + I*1.1, 1.10, 0>, <0.02 + I*1.1, 1.10, 0.66>, 0.06, 0.06) #end
  Beam(<-0.06, 1.10, 0.62>, <1.20, 1.10, 0.64>, 0.045, 0.045)
  #for (I, 0, 5)
    object { Leaves scale <0.075, 0.075, 0.13> translate <0.14 + I*0.18, 1.11, 0.46> texture { Pick(Herb) } }
    cylinder { <0.14 + I*0.18, 1.11, 0.5>, <0.14 + I*0.18, 1.11, 0.64>, 0.016 texture { Rope } }
    #if (mod(I, 2))
      #for (K, 0, 4)
        sphere { <0.14 + I*0.18, 1.11, 0.42> + vrotate(<0.075, 0, 0.02*K>, z*K*72), 0.026 Plain(<0.86, 0.42, 0.62>) }
      #end
    #end
  #end
  object { Pot(0.28, <0.76, 0.40, 0.26>) translate <1.12, 0.55, 0.03> }
  object { Pot(0.22, Turquoise) translate <1.16, 0.26, 0.03> }
  object { Pot(0.20, Purple) translate <0.92, 0.72, 0.03> }
  // one who lies on furs
  sphere { 0, 1 scale <0.34, 0.17, 0.06> translate <1.02, -0.42, 0.05> texture { Fur } }
  object { Goblin(3) scale 0.36 rotate y*-84 translate <1.26, -0.42, 0.13> }
  object { OrcMage() scale 0.34 rotate z*-20 translate <0.08, 0.62, 0.03> }
  object { WarBanner(1.0, Turquoise) translate <-1.16, 1.12, 0.03> }
  union { Tufts(<-1.2, 0.75, 0.03>, <-0.2, 1.24, 0.03>, 60, 0.12) }
  Flowers(<-1.0, 0.9, 0.03>, <-0.2, 1.22, 0.03>, 24, <0.86, 0.42, 0.62>)
}
