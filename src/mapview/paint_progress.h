#pragma once

#include "engine/canvas.h"
#include "wire/paint_cache.h"

/// Tells at the lower edge of the screen how much of the painted ground has come, until all of it is there.
class PaintProgress {
  public:
    explicit PaintProgress(Canvas& canvas) : canvas_(canvas), item_(canvas.add_layer(1)) {}

    /// `bar` is what lies at that edge already.
    void tell(const PaintCache::Progress& progress, const std::optional<Rect>& bar);

    static std::string text(const PaintCache::Progress& progress);

  private:
    Canvas& canvas_;
    Item item_;
    std::string shown_;
};
