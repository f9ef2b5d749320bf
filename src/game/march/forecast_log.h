#pragma once

#include <functional>

#include "game/march/forecast.h"

/// Hears of each forecast of a fight, and what it took. For developers.
inline std::function<void(const FightForecast&, double /*seconds*/)> forecast_log;
