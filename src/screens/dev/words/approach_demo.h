#pragma once

#include "engine/control.h"
#include "screens/shell/shell.h"

namespace dev {

/// When an army has to leave so that it walks the last cells of its way in so many seconds.
struct Squeezed {
    std::int64_t start = 0, arrive = 0;
};
Squeezed squeeze(double path, double seconds, std::int64_t now);

/// Lets armies come to their targets one after the other, to look at how they do: three attacks on one camp,
/// a rally, and one that gathers. Only for a game that is not saved.
Task<> approach_demo(Shell& shell, Control& layer);

}  // namespace dev
