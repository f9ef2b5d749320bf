#pragma once

#include "backdrop.h"
#include "figure.h"
#include "gear.h"
#include "marks.h"
#include "ornaments.h"
#include "styles.h"
#include "wear.h"

/// Every portrait defines this: it makes the face, dresses the figure and gives it things to hold.
void sit(Figure& figure);
