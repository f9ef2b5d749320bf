// make: size=700x1000
// Bruni, down to the belt, with what is in the hands.
#include "../heroes/h_bruni.cpp"
