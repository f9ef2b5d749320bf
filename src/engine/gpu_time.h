#pragma once

/// What frames take on the graphics chip. It costs nothing until somebody turns it on; where the chip can't
/// tell, it stays 0.
namespace gpu_time {

inline bool on = false;
/// Seconds, of a frame some time ago: nobody waits for the chip.
inline double last = 0;

/// Whatever is drawn as long as it lives is measured.
class Lap {
  public:
    Lap();
    Lap(const Lap&) = delete;
    Lap& operator=(const Lap&) = delete;
    ~Lap();

  private:
    const bool measures_;
};

}  // namespace gpu_time
