#pragma once

/// No map is as large. What is said to lie farther away is damaged: cells can't be counted there.
inline constexpr int FARTHEST_PLACE = 5000;
