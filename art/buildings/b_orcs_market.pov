// make: size=512x384
// One great striped sail on tusks, and before it three heaps: whatever was traded, found or taken.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
// Over the ground from Back to Front it falls from High to Low and sags between its poles.
#declare Left = -0.98; #declare Right = 1.24; #declare Back = -1.14; #declare Front = 0.12;
#macro SailAt(S, T)
  <Left + (Right - Left)*S, Back + (Front - Back)*T,
   0.93 + 0.12*S - 0.46*pow(T, 0.85) - 0.12*pow(sin(pi*2*S), 2)*(0.35 + 0.65*T) - 0.06*sin(pi*T)>
#end
#macro SailNormal(S, T)
  vnormalize(vcross(SailAt(S + 0.01, T) - SailAt(S - 0.01, T), SailAt(S, T + 0.01) - SailAt(S, max(0, T - 0.01))))
#end
#macro Stripe(From, To, C)
  #local N = 4; #local M = 12;
  union {
    mesh { #for (I, 0, N - 1) #for (J, 0, M - 1)
      #local A = From + (To - From)*I/N; #local B = From + (To - From)*(I + 1)/N; #local U = J/M; #local V = (J + 1)/M;
      smooth_triangle { SailAt(A, U), SailNormal(A, U), SailAt(B, U), SailNormal(B, U), SailAt(B, V), SailNormal(B, V) }
      smooth_triangle { SailAt(A, U), SailNormal(A, U), SailAt(B, V), SailNormal(B, V), SailAt(A, V), SailNormal(A, V) }
    #end #end }
    // its end hangs down as a tooth
    triangle { SailAt(From, 1), SailAt(To, 1), SailAt((From + To)/2, 1) + <0, 0.03, -0.24> }
    pigment { bozo turbulence 0.5 color_map { [0.15 srgb C*0.86] [0.5 srgb C] [0.85 srgb C*1.08] } scale 0.22 }
    normal { wrinkles 0.25 scale 0.2 } finish { diffuse 0.9 }
  }
#end
// A heap R wide of round things, in rings that lie on each other
#macro Heap(P, R, Size, Shape, C)
  #local Rings = floor(R/Size/0.92);
  union {
    cone { 0, R*0.96, z*Rings*Size*1.25, 0.02 Plain(C*0.4) }
    #for (K, 0, Rings)
      #local W = max(0, R - K*Size*0.96); #local Count = max(1, floor(pi*W/Size));
      #for (I, 0, Count - 1)
        sphere {
          0, Size*Roll(0.92, 1.08)
          // ribs from stem to foot
          #local Tone = C*Roll(0.82, 1.10);
          pigment {
            radial frequency 9 color_map { [0 srgb Tone*0.66] [0.3 srgb Tone] [0.7 srgb Tone*1.08] [1 srgb Tone*0.66] }
            rotate x*90
          }
          finish { diffuse 0.9 specular 0.10 roughness 0.08 }
          scale Shape rotate <Roll(-30, 30), Roll(-30, 30), Roll(0, 360)>
          translate vrotate(<W, 0, Size*(0.75 + K*1.28)>, z*(360*(I + K*0.5)/Count + Roll(-4, 4)))
        }
      #end
    #end
    translate P
  }
#end
union {
  Camp(1.38, Trodden)
  #for (I, 0, 8) Stripe(I/9, (I + 1)/9, (mod(I, 2) ? <0.74, 0.64, 0.45> : <0.08, 0.44, 0.47>)) #end
  #for (I, 0, 2)
    #local P = SailAt(I/2, 0); #local Q = SailAt(I/2, 1);
    cone { P*<1, 1, 0>, 0.045, P + z*0.05, 0.032 texture { Pick(Timbers) } }
    Tusk(Q*<1, 1, 0> + <0, 0.06, 0>, Q + <0, 0.30, -0.14>, Q + <0, -0.04, 0.20>, 0.075)
  #end
  // what lies in its shade
  object { Crate(0.40) translate <-0.55, -0.45, 0.03> } object { Crate(0.36) translate <0.45, -0.50, 0.03> }
  object { Sack(0.46, Linen) translate <0.88, -0.30, 0.03> } object { Sack(0.42, Linen) translate <-0.05, -0.35, 0.03> }
  Heap(<-0.78, 0.78, 0.03>, 0.38, 0.105, <1, 1, 0.92>, <0.74, 0.12, 0.09>)
  Heap(<0.14, 0.80, 0.03>, 0.36, 0.150, <1, 1, 0.80>, <0.95, 0.55, 0.09>)
  Heap(<0.96, 0.72, 0.03>, 0.32, 0.130, <0.92, 0.92, 1.25>, <0.34, 0.54, 0.13>)
  object { Goblin(3) scale 0.50 rotate z*50 translate <-0.28, 1.14, 0.03> }
  #local Q = <-1.18, 0.20, 0>; object { Totem(TopHeight(Q.x, Q.y), 50) translate Q }
}
