// make: size=320x320
#include "kit.inc"
#declare Cream = <0.90, 0.85, 0.72>;
MapFrame(1.3)
union {
  Patch(1.3, Turf)
  StoneBox(<-0.55, -0.55, 0.03>, <0.55, 0.55, 0.28>) StoneBox(<-0.36, -0.36, 0.28>, <0.36, 0.36, 0.52>)
  #for (I, 0, 8) Boulder(<0.26, 0.24, 0.2>*Roll(0.7, 1.2), vrotate(<0.82, 0, 0.06>, z*I*40), Rocks) #end
  cylinder { z*0.4, z*2.55, 0.055 texture { Pick(Timbers) } } sphere { z*2.60, 0.11 texture { Gold } }
  // the cloth hangs in a light wind, straight across the picture
  union {
    #local N = 14;
    #for (I, 0, N - 1)
      #local X0 = I/N*1.25; #local X1 = (I + 1)/N*1.25; #local Y0 = 0.085*sin(I*0.85)*I/N;
      #local Y1 = 0.085*sin((I + 1)*0.85)*(I + 1)/N; #local D0 = 0.16*pow(I/N, 1.5);
      #local D1 = 0.16*pow((I + 1)/N, 1.5); #local H0 = 0.85 - 0.10*I/N; #local H1 = 0.85 - 0.10*(I + 1)/N;
      triangle { <X0, Y0, -D0>, <X1, Y1, -D1>, <X1, Y1, -D1 - H1> }
      triangle { <X0, Y0, -D0>, <X1, Y1, -D1 - H1>, <X0, Y0, -D0 - H0> } #end Cloth(Cream) rotate z*-45 translate z*2.48
      }
  union {
    sphere { 0, 0.19 scale <1, 0.15, 1> texture { Gold } }
    #for (I, 0, 4) object { Block(<-0.03, -0.05, 0>, <0.03, 0.05, 0.27>, 0.01, 0) texture { Gold } rotate y*I*72 } #end
    translate <0.55, 0.06, -0.50> rotate z*-45 translate z*2.48
  }
  Tufts(<-1.0, -1.0, 0.04>, <1.0, 1.0, 0.04>, 16, 0.11)
}
