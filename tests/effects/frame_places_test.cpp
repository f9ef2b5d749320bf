#include "effects/frame_places.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/random.h"

namespace {

TEST(FramePlaces, what_is_free_overlaps_nothing_wherever_it_lies) {
    FramePlaces places;
    Random random(1);
    for (int frame = 0; frame < 3; ++frame) {
        const Rect view = Rect::sized(1000.0 * frame, -500, 1600, 900);
        places.begin(view);
        std::vector<FramePlaces::Taken> taken;
        for (int i = 0; i < 400; ++i) {
            const double x = random.real(-400, 2000), y = random.real(-300, 1200);
            const double width = random.real(1, 200), height = random.real(1, 40);
            const Rect area = Rect::sized(view.left + x, view.top + y, width, height);
            const FramePlaces::Kind kind = i % 3 == 0 ? FramePlaces::badge : FramePlaces::label;
            const bool free = std::ranges::none_of(
                taken, [&](const auto& t) { return t.kind == FramePlaces::badge && t.area.overlaps(area); });
            EXPECT_EQ(places.is_free(area, FramePlaces::badge), free);
            places.take(area, kind);
            taken.push_back({area, kind});
        }
        EXPECT_TRUE(std::ranges::equal(places.taken(), taken));
    }
}

}  // namespace
