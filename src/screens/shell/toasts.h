#pragma once

#include <string>
#include <vector>

#include "engine/controls.h"
#include "game/toast.h"

/// Short messages that fade by themselves. Two are seen at most.
class Toasts {
  public:
    explicit Toasts(Controls& controls);
    ~Toasts() { layer.remove(); }

    void show(const Toast& toast);

  private:
    struct Shown {
        std::string text;
        double at;
    };

    Control& layer;
    Control& box;
    std::vector<Shown> last;  ///< the same one is not repeated at once
};
