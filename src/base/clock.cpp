#include "base/clock.h"

#include <chrono>

namespace {

template <class Clock>
double seconds() {
    return std::chrono::duration<double>(Clock::now().time_since_epoch()).count();
}

}  // namespace

double clocks::device() { return seconds<std::chrono::system_clock>(); }
double clocks::steady() { return seconds<std::chrono::steady_clock>(); }
