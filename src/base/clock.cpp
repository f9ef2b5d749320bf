#include "base/clock.h"

#include <ctime>

#include "base/simulation.h"

namespace {

double seconds(clockid_t clock) {
    if (simulation::time) return *simulation::time;
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

}  // namespace

double clocks::device() { return seconds(CLOCK_REALTIME); }
double clocks::steady() { return seconds(CLOCK_BOOTTIME); }
