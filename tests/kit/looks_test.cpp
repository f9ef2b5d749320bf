/*
 * Checks the scale of sizes, the search for sprites and the painting of cards, by worked numbers
 * and single pixels. The scale test that sets a canvas and a density puts both back, and the test
 * with other assets works in a folder of its own, because canvas, density and current directory
 * belong to the whole process and would reach later tests.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/canvas.h"
#include "kit/scale.h"
#include "kit/sprites.h"
#include "kit/styles.h"
#include "tests/engine/stage.h"

namespace {

/// A folder of its own for a test that needs other assets than the client's.
class OtherAssets {
  public:
    OtherAssets() {
        std::filesystem::create_directories(folder_ / "assets/sprites/heroes");
        std::filesystem::create_directories(folder_ / "assets/sprites/buildings");
        std::filesystem::current_path(folder_);
    }
    // The process has to leave the folder first, or later tests would stand in a directory that is
    // gone.
    ~OtherAssets() {
        std::filesystem::current_path(home_);
        std::filesystem::remove_all(folder_);
    }
    // Paths are relative, so an OtherAssets must be alive, or the picture would land among the
    // client's own.
    static void add(const std::string& path) {
        Picture(2, 2, RED.pixel()).save_png("assets/sprites/" + path);
    }

  private:
    // Declared before folder_, which is built from it, and read before the constructor's body
    // changes the directory.
    std::filesystem::path home_ = std::filesystem::current_path();
    std::filesystem::path folder_ = home_ / "build/other_assets";
};

}  // namespace

TEST(Scale, follows_density_and_never_shrinks_too_far) {
    // The factor is density / 160 times the third number over the second: 48 * 2.625 * 900 / 1080
    // = 105. It stops at 0.6, so density 80 gives 28.8 and not 24. A density of 0 or a second
    // number of 99 gives 0.6 as well.
    const struct {
        UI::Screen screen;
        double v, wanted;
    } cases[] = {
        {{420, 1080, 1080}, 48, 126}, {{80, 1080, 1080}, 48, 28.8}, {{420, 1080, 900}, 48, 105},
        {{0, 1080, 900}, 10, 6},      {{420, 99, 900}, 10, 6},
    };
    for (const auto& [screen, v, wanted] : cases)
        EXPECT_NEAR(UI::dp(v, screen), wanted, 1e-9) << screen.density << ' ' << screen.short_side;
}

TEST(Scale, tries_out_a_phone_on_any_screen) {
    UI::set_canvas(&stage());
    UI::dpi_override = 320;
    EXPECT_DOUBLE_EQ(UI::dp(54), 54 * 2 * 900 / 1080.0);
    UI::dpi_override = 0;
    UI::set_canvas(nullptr);
    EXPECT_DOUBLE_EQ(UI::dp(54), 54 * 0.6);
}

TEST(Sprites, fall_back_from_race_to_humans_and_from_troops_to_icons) {
    // Asserted first, since two missing pictures would be equal too.
    ASSERT_TRUE(UI::building_tex(Race::humans, "academy"));
    EXPECT_EQ(UI::building_tex(Race::none, "academy"), UI::building_tex(Race::humans, "academy"));
    EXPECT_FALSE(UI::building_tex(Race::orcs, "no such building"));
    ASSERT_TRUE(UI::icon_tex("siege"));
    EXPECT_EQ(UI::unit_tex(Race::none, TroopType::siege), UI::icon_tex("siege"));
}

TEST(Sprites, prefer_heroes_and_remember_what_is_missing) {
    const OtherAssets assets;
    OtherAssets::add("heroes/e_test.png");
    OtherAssets::add("heroes/h_test.jpg");
    ASSERT_TRUE(UI::face_tex("test"));
    EXPECT_EQ(UI::face_tex("test"), UI::tex("assets/sprites/heroes/h_test.jpg"));

    // This failed search is what gets remembered, so the file added next comes too late.
    EXPECT_FALSE(UI::face_tex("late"));
    OtherAssets::add("heroes/e_late.png");
    EXPECT_FALSE(UI::face_tex("late")) << "nobody looks twice";
}

TEST(Styles, a_card_is_shaded_and_throws_a_shadow) {
    const Colour bg{0.06F, 0.1F, 0.2F, 0.86F}, border{0.79F, 0.63F, 0.31F, 0.75F};
    Item card;
    UI::grad_style(bg, border).draw(card, {0, 0, 64, 68});
    const Picture picture = drawn(card, 64, 68);
    // The top row shows the plain border colour: 0.79 * 255 is 201, and the alpha 0.75 * 255 is
    // 191.
    EXPECT_TRUE(near(picture.at(32, 0), {201, 161, 79, 191}, 1));
    EXPECT_TRUE(near(picture.at(32, 32), {29, 37, 57, 237}, 1));
    EXPECT_TRUE(near(picture.at(32, 65), {0, 0, 0, 89}, 1)) << "only shadow below the card";
    EXPECT_EQ(picture.at(0, 0).a, 0) << "round corners";
    // The inner edge is lit on the upper half alone.
    EXPECT_GT(picture.at(2, 31).r, picture.at(5, 31).r + 20);
    EXPECT_EQ(picture.at(2, 33), picture.at(5, 33));
}

TEST(Styles, cards_of_one_look_share_their_picture) {
    const auto picture = [](double margin, int radius) {
        return std::get<Style::Patch>(UI::grad_style(BLUE, RED, radius, 2, margin).look).texture;
    };
    EXPECT_EQ(picture(12, 10), picture(4, 10));
    EXPECT_NE(picture(12, 10), picture(12, 9));
}
