// make: size=700x1000
// Zugra, down to the belt, with what is in the hands.
#include "../heroes/h_zugra.cpp"
