/*
 * Checks which picture a gate gets and where it lands on the map. The fixture writes small
 * description files into a temporary folder and only then builds GateViews from it, so each
 * expected position can be worked out from the numbers in that JSON. Bridge towers need no files
 * and are computed from the two ends alone.
 */
#include "kingdom/gate_views.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "tests/base/temporary_folder.h"

namespace {

class GatePictures : public testing::Test {
  protected:
    GatePictures() {
        files::make_folders(folder.path + "/ground");
        write("gates.json", R"({"pass1": {"step": 45, "ppt": 10, "views": [
                {"file": "p0.png", "axis": 0, "anchor": [20, 30], "size": [40, 50], "towers": [[0, 10]], "top": 5},
                {"file": "p1.png", "axis": 45, "anchor": [0, 0], "size": [1, 1], "back": "b.png"},
                {"file": "p2.png", "axis": 90, "anchor": [0, 0], "size": [1, 1], "back": "b.png", "front": "f.png",
                 "doors": "d.png"},
                {"file": "p3.png", "axis": 135, "anchor": [0, 0], "size": [1, 1]}]},
            "occ": {"123_51": {"file": "o.png", "rect": [1, 2, 3, 4]}}})");
        write("ground/gates_ground.json",
              R"({"500_500": {"door": [50, 50], "file": "g.png", "rect": [48, 40, 4, 10]}})");
        // Empty files do for the layers and the ground picture. The main pictures p0 to p3 are not
        // written at all, and place returns them nevertheless.
        for (const char* picture : {"b.png", "f.png", "d.png", "ground/g.png"}) write(picture, "");
        views.emplace(folder.path);
    }
    void write(const std::string& file, std::string_view text) {
        files::replace(folder.path + '/' + file, text);
    }

    /// The picture for an axis, by the last letters of its path.
    std::string picture(double degrees) const {
        // The two points lie opposite each other around the origin, so only the direction between
        // them matters.
        const Vec2 way = Vec2::at_angle(math::to_radians(degrees));
        return views->place(GateKind::pass1, {}, -way, way)->file.substr(folder.path.size() + 1);
    }

    TemporaryFolder folder;
    std::optional<GateViews> views;
};

TEST_F(GatePictures, follow_the_axis) {
    // An axis has no front or back, so angles repeat after 180 degrees: 200 counts as 20, and 170
    // is nearest to 180, which is 0. With steps of 45 the border lies at 22.5, between 22 and 23.
    for (const auto& [degrees, file] : {std::pair{100, "p2.png"},
                                        {170, "p0.png"},
                                        {200, "p0.png"},
                                        {-45, "p3.png"},
                                        {22, "p0.png"},
                                        {23, "p1.png"}})
        EXPECT_EQ(picture(degrees), file) << degrees;
    EXPECT_FALSE(views->place(GateKind::throne, {}, {}, {1, 0}));
    // Two equal points give no direction and so no picture.
    EXPECT_FALSE(views->place(GateKind::pass1, {}, {1, 1}, {1, 1}));
}

TEST_F(GatePictures, stand_on_their_door) {
    const auto gate = views->place(GateKind::pass1, {12.34, 5.06}, {0, 0}, {5, 0});
    ASSERT_TRUE(gate && gate->occ);
    // With 10 pixels to a cell the anchor (20, 30) lies 2 right of and 3 below the corner, so left
    // is 12.34 - 2 = 10.34. The tower is 1 below the top: 5.06 - 3 + 1 = 3.06.
    EXPECT_NEAR(gate->rect.left, 10.34, 1e-9);
    EXPECT_NEAR(gate->rect.height(), 5, 1e-9);
    EXPECT_NEAR(gate->towers.at(0).y, 3.06, 1e-9);
    // Found by the position in rounded tenths, 12.34 and 5.06 giving "123_51". The file holds
    // left, top, width and height, so the right edge is 1 + 3 and the bottom 2 + 4.
    EXPECT_EQ(gate->occ->rect, (Rect{1, 2, 4, 6}));
    EXPECT_NEAR(views->badge_point(GateKind::pass1, {0, 10}, {0, 0}, {5, 0})->y, 6.6, 1e-9);
    EXPECT_TRUE(views->place(GateKind::pass1, {}, {}, {1, 1})->back.empty()) << "a layer alone is of no use";
    EXPECT_EQ(views->place(GateKind::pass1, {}, {}, {0, 1})->doors.size(), 1u);
}

TEST_F(GatePictures, belong_to_painted_ground) {
    const auto gate = views->ground({50.9, 50.8});
    ASSERT_TRUE(gate);
    EXPECT_EQ(gate->wall_top, (Vec2{50, 43}));
    // The badge hangs 0.9 above the top of the picture at 40.
    EXPECT_NEAR(views->ground_badge_point({50, 50})->y, 39.1, 1e-9);
    EXPECT_FALSE(views->ground({51.5, 50}));
    EXPECT_EQ(views->ground_points(), std::vector{(Vec2{50, 50})});
    // A folder that does not exist gives no pictures instead of an error.
    EXPECT_FALSE(GateViews("nowhere").ground({50, 50}));
}

TEST(GateViews, put_towers_at_both_ends_of_a_bridge) {
    const auto towers = GateViews::bridge_towers({0, 0}, {10, 0});
    // Each tower stands 1.64 beyond its end of the bridge, and the two are 1.9 to either side of a
    // line shifted down by 0.45.
    EXPECT_NEAR(towers[0].x, -1.64, 1e-9);
    EXPECT_NEAR(towers[0].y, -1.45, 1e-9);
    EXPECT_NEAR(towers[1].x, 11.64, 1e-9);
    EXPECT_NEAR(towers[1].y, 2.35, 1e-9);
    EXPECT_NEAR(GateViews::bridge_towers({10, 0}, {0, 0}, true)[0].y, -1.06, 1e-9);
}

}  // namespace
