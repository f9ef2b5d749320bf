#pragma once

// Every window of the client, by what it is about. The function of a window stands in a file of its own,
// called like the window: `screens/windows/city/building.cpp` holds `building_window`.

#include "screens/windows/account/list.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/army/list.h"
#include "screens/windows/city/list.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/ranks/list.h"
#include "screens/windows/season/list.h"
