#pragma once

#include <ctime>

/// Seconds for which the processor has worked on this thread: for measuring, whatever else the machine does
/// meanwhile.
inline double work_time() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
