// make: size=700x1000
// Edgar, down to the belt, with what is in the hands.
#include "../heroes/h_edgar.cpp"
