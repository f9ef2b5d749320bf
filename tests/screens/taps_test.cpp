#include "screens/city/taps.h"

#include <gtest/gtest.h>

#include "tests/screens/player.h"

namespace {

using city::iso;

/// Two buildings, of which the barracks stand in front, and the gate. Their pictures are solid but for the
/// upper left quarter.
struct Town {
    App& app = session_app();
    Item layer;
    Texture texture = [] {
        Picture picture(100, 100, WHITE.pixel());
        picture.fill(0, 0, 50, 50, {});
        return Texture(picture);
    }();
    CitySprite gate = sprite(iso(city::GATE), 1), academy = sprite({0, 500}, 2),
               barracks = sprite({0, 560}, 2);
    std::vector<city::Standing> all{{"wall", &gate}, {"academy", &academy}, {"barracks", &barracks}};

    CitySprite sprite(Vec2 at, double scale) {
        return {layer, {texture, CitySprite::frame_of(texture, 10), at, {scale, scale}}};
    }
    std::string tapped(Vec2 w, BuildingId guided = {}, bool on_arrow = false) const {
        return std::string(city::tapped(w, all, guided, on_arrow).text());
    }
};

TEST(city_taps, the_front_building_wins_where_it_is_solid) {
    Town town;
    EXPECT_EQ(town.tapped({20, 520}), "barracks");
    EXPECT_EQ(town.tapped({-30, 440}), "academy");  // through the clear corner of the barracks
    EXPECT_EQ(town.tapped({20, 350}), "academy");
    EXPECT_EQ(town.tapped({-30, 350}), "");  // clear in both
    EXPECT_EQ(town.tapped({95, 520}), "");   // only the picture's margin
}

TEST(city_taps, an_empty_plot_is_as_good_as_its_building) {
    Town town;
    town.academy.set_visible(false);
    EXPECT_EQ(town.tapped(iso({5.5, 5.5})), "academy");
    EXPECT_EQ(town.tapped(iso({7.1, 5.5})), "");
    town.barracks.set_visible(false);
    EXPECT_EQ(town.tapped({20, 520}), "barracks");  // nothing else is meant
}

TEST(city_taps, the_wall_comes_last) {
    Town town;
    EXPECT_EQ(town.tapped(iso({0.5, 20})), "wall");
    EXPECT_EQ(town.tapped(iso({26.9, 3})), "wall");
    EXPECT_EQ(town.tapped(iso({3, 15})), "");
}

TEST(city_taps, the_guide_gets_what_it_points_at) {
    Town town;
    EXPECT_EQ(town.tapped({20, 520}, "academy", true), "academy");
    EXPECT_EQ(town.tapped({20, 520}, "academy", false), "barracks");
    const CityGuide guide{"academy", Vec2{500, 300}};
    EXPECT_TRUE(city::on_guide(guide, {450, 160}));
    EXPECT_FALSE(city::on_guide(guide, {450, 370}));
    EXPECT_FALSE(city::on_guide(CityGuide{"academy", {}}, {500, 300}));
}

}  // namespace
