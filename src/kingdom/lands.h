#pragma once

#include <string_view>

#include "base/noise.h"
#include "base/picture.h"
#include "kingdom/terrain.h"

/// The lands of a ring map: their names, and the colours that tint their ground.
namespace lands {

/// The name of the land in which a point lies, if it has one.
std::string_view land_of(const Terrain& terrain, Vec2 p);

struct Label {
    std::string_view name;
    Vec2 at;  ///< as shares of the map's side
};
std::vector<Label> land_names(int size);

Pixel biome_tint(const Terrain& terrain, Vec2 p);

}  // namespace lands

/// A picture of the whole map's tints with soft, uneven borders, painted a little at a time.
///
///     if (const Picture* tints = mask.work(4)) …  // once a frame
class BiomeMask {
  public:
    /// A pixel of the picture covers `step` cells. The terrain has to stay until it is done.
    BiomeMask(const Terrain& terrain, std::int64_t seed, int step = 2);

    /// Goes on for about so many milliseconds. The picture once it is done, until then null.
    const Picture* work(double budget_ms);
    bool is_done() const { return pass_ == PASSES; }

  private:
    void go_on();
    void sample_row();
    void blur_line(int line);

    static constexpr int PASSES = 4;

    const Terrain& terrain_;
    const Noise noise_;
    const int step_;
    Picture samples_;            ///< half as wide as the finished picture
    Picture picture_, blurred_;  ///< before and after the present pass
    int pass_ = -1;              ///< of the blur, by turns along rows and columns; -1 while sampling
    int line_ = 0;
};
