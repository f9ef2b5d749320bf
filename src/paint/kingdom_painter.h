#pragma once

#include <functional>

#include "kingdom/painted_land.h"

class Kingdom;

namespace paint {

/// Paints the land of a ring kingdom into `folder`/<geo>, as `PaintedLand` describes it: always the same
/// bytes. The manifest comes last, so that a folder with one is whole. A painting that was stopped goes on
/// where it was. With a cell it paints only what a screen shows around it. `tell(done, all)` hears how far it
/// is, from any thread.
struct Request {
    std::string folder;
    std::optional<Vec2> around;
    std::function<void(int done, int all)> tell = [](int, int) {};
};
void paint_kingdom(const Kingdom& kingdom, const Request& request);

}  // namespace paint
