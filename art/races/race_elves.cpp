// make: size=700x1000
// Illariel, down to the belt, with what is in the hands.
#include "../heroes/h_illariel.cpp"
