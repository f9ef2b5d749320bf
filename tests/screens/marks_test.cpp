#include <gtest/gtest.h>

#include "screens/city/camera.h"
#include "screens/dev/stage.h"
#include "screens/shell/guide.h"
#include "screens/windows/city/list.h"
#include "tests/screens/player.h"

namespace {

class CityMarks : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
};

TEST_F(CityMarks, go_with_their_plot_when_it_leaves_the_screen) {
    const SaveFolder folder;
    Player player(folder.save());
    player.game().collected_at["farm"] = player.game().now() - 20 * 3600;

    const city::Slot& farm = *city::slot_of("farm");
    const Vec2 front = city::iso(farm.at) + Vec2{0, 0.85 * farm.side * city::TH / 2};
    const auto bubble_with_front_at = [&](double y) {
        Camera camera = player.city().camera();
        camera.zoom = city::MOST_ZOOM;
        camera.position = front - Vec2{0, (y - player.app.canvas.size().y / 2) / camera.zoom};
        player.city().set_camera(camera);
        player.wait(0.1);
        EXPECT_NEAR(player.seen_at(front).y, y, 1e-6);
        return player.seen("bubble_farm");
    };
    EXPECT_FALSE(bubble_with_front_at(95));
    const Control* const bubble = bubble_with_front_at(97);
    ASSERT_TRUE(bubble);
    EXPECT_EQ(bubble->on_canvas().top, 96);
}

TEST_F(CityMarks, have_gone_along_when_a_window_uncovers_the_city) {
    const SaveFolder folder;
    Player player(folder.save());
    const auto name = [&player] { return player.city().name_place("town_hall")->center().x; };
    const auto hall = [&player] { return player.seen_at(player.building("town_hall").picture().center()).x; };
    const double beside = name() - hall(), before = hall();
    player.city().set_frozen(true);
    player.city().go_to("barracks");
    player.wait(1);
    ASSERT_GT(std::abs(hall() - before), 50);
    player.city().set_frozen(false);
    EXPECT_NEAR(name() - hall(), beside, 1);
}

TEST_F(CityMarks, leave_the_place_to_the_guides_arrow) {
    dev::Stage stage(session_app(), true);
    dev::Player& player = stage.alone({"race=humans", "blv=town_hall:1"});
    player.wait(1);
    player.wait_for_pictures();
    const auto expect_room = [&player] {
        const std::optional<CityGuide> guide = player.screen.hud_parts().in_city();
        ASSERT_TRUE(guide && guide->arrow);
        const Control* const sign = player.seen("arrow_" + std::string(guide->building.text()));
        ASSERT_TRUE(sign);
        EXPECT_GE(sign->on_canvas().left, guide->arrow->x + 32);
    };
    expect_room();
    player.windows().open(window::settings);
    player.wait(0.1);
    player.wait_for_pictures();  // only then the city stands still
    player.wait(1);
    player.windows().close_all();
    player.wait(0.01, 0.01);
    SCOPED_TRACE("in the first frame after a window");
    expect_room();
}

/// However near the player looks, the whole ring means the building that it is around.
TEST_F(CityMarks, leave_the_guides_ring_to_its_building) {
    const SaveFolder folder;
    Player player(folder.save());
    player.game().collected_at["quarry"] = player.game().now() - 20 * 3600;
    for (const double zoom : {0.6, 0.8, 1.05, 1.3}) {
        player.screen.parts().guide.goto_building("farm", true);
        player.wait(1);
        player.city().set_camera(city::zoomed(player.city().camera(), zoom / player.city().camera().zoom));
        player.wait(0.1);
        const std::optional<Vec2> arrow = player.screen.hud_parts().arrow_at();
        ASSERT_TRUE(arrow);
        player.tap(*arrow + Vec2{-18, 50});
        EXPECT_EQ(player.game().stats.get(Counter::collect), 0) << "at " << zoom;
        EXPECT_EQ(player.windows().title(), "Ферма") << "at " << zoom;
        player.windows().close_all();
        player.wait(1);
    }
}

}  // namespace
