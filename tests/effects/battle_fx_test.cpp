#include "effects/battle_fx.h"

#include <gtest/gtest.h>

#include "content/data.h"
#include "effects/staged_battle.h"
#include "tests/engine/stage.h"

namespace {

/// A defeat, and the same battle elsewhere while it still goes on.
class FallenSquad : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    void SetUp() override {
        lost.view.sec = lost.last();
        lost.view.over = true;
        other.view.sec = 2.3;
    }

    /// How many pixels bars, numbers and names cover.
    int signs(double t, double zoom, bool with_other = false) {
        constexpr Vec2 MIDDLE{600, 300}, BESIDE{400, 0};
        Item screen, ground, above(&screen);
        above.set_position(MIDDLE);
        above.set_scale(zoom);
        places.begin(Rect{}.grown(2000));
        fx.begin({.t = t, .zoom = zoom, .result_card = true});
        fx.draw(ground, {}, lost.view);
        if (with_other) fx.draw(ground, BESIDE / zoom, other.view);
        fx.end(above);
        const Picture picture = drawn(screen, 1200, 600);
        return static_cast<int>(std::count_if(picture.data(), picture.data() + 1200 * 600,
                                              [](const Pixel& pixel) { return pixel.a > 200; }));
    }

    StagedBattle lost{{}}, other{{}};
    FramePlaces places;
    BattleFx fx{places};
};

TEST_F(FallenSquad, keeps_its_bar_for_a_moment_only) {
    const int at_first = signs(100, 1), later = signs(100.5, 1);
    EXPECT_LT(later, 0.7 * at_first);
    EXPECT_NEAR(signs(100.6, 0.6), later, 0.1 * later) << "it comes back when the player zooms";
}

TEST_F(FallenSquad, is_told_apart_from_one_that_fights_on_elsewhere) {
    const int at_first = signs(100, 1, true);
    EXPECT_LT(signs(100.5, 1, true), at_first - 1000);
}

}  // namespace
