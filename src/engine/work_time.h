#pragma once

#include <ctime>

/// Seconds for which the processor has worked on this thread: for measuring, whatever else the machine does
/// meanwhile.
inline double work_time() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// While one of these lives, the renderer works. With a graphics chip, that does most of it.
class RendererWork {
  public:
    RendererWork() {
        if (running++ == 0) since = work_time();
    }
    RendererWork(const RendererWork&) = delete;
    RendererWork& operator=(const RendererWork&) = delete;
    ~RendererWork() {
        if (--running == 0) seconds += work_time() - since;
    }

    inline static double seconds = 0;  ///< in all

  private:
    inline static int running = 0;
    inline static double since = 0;
};

/// The same without the renderer.
inline double own_time() { return work_time() - RendererWork::seconds; }
