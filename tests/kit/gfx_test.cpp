/*
 * Draws fire, smoke, shadows, flags, water and materials into small pictures and reads the pixels
 * back. The looks are checked by what matters in them: which rows are covered, what is clear or
 * opaque, and colours within a tolerance. Rows count downwards, so a smaller number is higher up.
 * Effects that move are drawn at fixed times, either handed to the drawing call or set through the
 * stage.
 */
#include "kit/gfx.h"

#include "tests/engine/stage.h"

namespace {

/// The highest and lowest rows of a picture on which something is seen; none when it is empty.
struct Rows {
    int top = -1, bottom = -1;
    bool none() const { return top < 0; }
};
// An opacity of 2 or less counts as nothing. Rows are walked from the top, so the first hit sets
// the top and the last one the bottom.
Rows rows(const Picture& picture) {
    Rows seen;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.at(x, y).a > 2) {
                if (seen.none()) seen.top = y;
                seen.bottom = y;
            }
    return seen;
}

Rows rows_of_fire(const Gfx::FireSpot& spot, double k, double t, bool low = true) {
    Item item;
    const Gfx::FireSpot spots[] = {spot};
    Gfx::fire(item, spots, k, t, low);
    return rows(drawn(item, 200, 300));
}

/// An item as it is when its programs see the time `t`.
Picture at_time(double t, const Item& item) {
    // The stage has to draw first, since that sets the time for the picture taken afterwards.
    stage().refresh();
    stage().draw(t);
    return drawn(item);
}

}  // namespace

TEST(Fire, keeps_below_its_greatest_height_however_it_flickers) {
    constexpr double BASE = 280;
    int free_top = 300;
    // Eighteen moments from 0 to 3.91, to catch the flames at different heights.
    for (double t = 0; t < 4; t += 0.23) {
        // The third number of the spot is its greatest height: from 280 the flames may reach row
        // 165 and no higher.
        const Rows kept = rows_of_fire({{100, BASE}, 100, 115}, 1, t);
        EXPECT_GE(kept.top, BASE - 115) << t;
        EXPECT_LE(kept.bottom, BASE + 0.53 * 1.16 * 100) << t;
        free_top = std::min(free_top, rows_of_fire({{100, BASE}, 100}, 1, t).top);
    }
    // Without that limit the same fire must rise above row 155 at least once; otherwise the check
    // above would hold even if the limit did nothing.
    EXPECT_LT(free_top, BASE - 125);
    EXPECT_TRUE(rows_of_fire({{100, BASE}, 100}, 0, 1, false).none());
}

TEST(Fire, smoke_fades_in_on_the_roof_and_out_at_the_top) {
    const auto puff = [](double t) {
        Item item;
        Gfx::smoke_column(item, {100, 250}, 100, 1, t, 1);
        return rows(drawn(item, 200, 300));
    };
    // Nothing may be seen at either end of a puff's life, or it would appear and vanish with a
    // jump.
    EXPECT_TRUE(puff(0).none());
    const Rows young = puff(1), old = puff(8);
    EXPECT_LT(young.bottom, 280);
    EXPECT_LT(old.bottom, young.top + 60) << "it has risen";
    EXPECT_GT(old.bottom - old.top, young.bottom - young.top) << "and grown";
    EXPECT_TRUE(puff(9.9999).none());
}

// Places are given as fractions of the picture, and a mirrored picture is looked up at 1 - x: the
// spot at 0.7 is off the solid part as it is, but lands on 0.3 when mirrored.
TEST(Fire, burns_on_solid_parts_of_a_picture_only) {
    // Solid from 0 to 0.6 across, in the lower half.
    Picture half(100, 100);
    half.fill(0, 50, 60, 50, WHITE.pixel());
    const Texture tex(half);
    struct Case {
        const char* what;
        Gfx::SpotCandidate candidate;
        bool as_it_is, mirrored;
    };
    // The whole width must be solid: 0.3 wide around 0.5 ends at 0.65, beyond 0.6. The rim is
    // refused although it is solid there. A y of 1 would be row 100, one past the last, and must
    // still count.
    const Case cases[] = {
        {"on it", {{0.3, 0.7}, 0.2}, true, false},
        {"beside it", {{0.7, 0.7}, 0.2}, false, true},
        {"above it", {{0.3, 0.3}, 0.2}, false, false},
        {"reaches beyond it", {{0.5, 0.7}, 0.3}, false, false},
        {"on the rim", {{0.05, 0.7}, 0.02}, false, false},
        {"at the very bottom", {{0.3, 1}, 0.2}, true, false},
    };
    for (const Case& c : cases) {
        // One candidate goes in, so the size is 0 or 1 and can be compared with the flag.
        EXPECT_EQ(Gfx::opaque_spots(tex, {&c.candidate, 1}).size(), c.as_it_is) << c.what;
        EXPECT_EQ(Gfx::opaque_spots(tex, {&c.candidate, 1}, true).size(), c.mirrored) << c.what;
        // An empty texture has no solid part and yields no spots.
        EXPECT_TRUE(Gfx::opaque_spots({}, {&c.candidate, 1}).empty());
    }
}

TEST(Shapes, a_shadow_is_dark_leans_to_the_right_and_pales_upwards) {
    Picture red(20, 40, RED.pixel());
    Item layer;
    const Gfx::Sprite sprite{Texture(red), {-10, -40, 10, 0}, {20, 60}};
    const Item shadow = Gfx::cast_shadow(sprite, layer, 1, 0.7);
    const Picture picture = drawn(layer);
    // 40 long and leaning over by 0.7, it ends 26 further right and 31 further up.
    const Pixel foot = picture.at(21, 58), head = picture.at(44, 32);
    // The way to the head follows from the lean: 40 times the sine of 0.7 is about 26, and 40
    // times its cosine about 31. Opacity falls from 170 at the foot to 84 near the top.
    EXPECT_TRUE(near(foot, {10, 18, 26, 170}, 8));
    EXPECT_TRUE(near(head, {10, 18, 26, 84}, 10));
    // Straight above the foot, where the sprite itself stands, and level with it on the right
    // there is no shadow.
    EXPECT_EQ(picture.at(20, 32).a, 0);
    EXPECT_EQ(picture.at(44, 58).a, 0);
}

TEST(Shapes, a_shadow_begins_on_the_line_on_which_a_thing_stands) {
    const Texture solid(Picture(66, 60, RED.pixel()));
    constexpr Vec2 FOOT{350, 620};
    struct Case {
        // Two slopes, to the left and to the right of the foot: how far the line rises for each
        // pixel away from it, negative where it falls. With 0.5 on the right, 330 across is 165
        // up.
        Gfx::StandingLine line;
        std::vector<Vec2> dark, clear;  // from the foot
    };
    // Dark points lie just above the line and clear ones just below it, a few pixels apart, so a
    // line that is slightly off fails. The second and third cases tilt the whole line one way and
    // then the other.
    const Case cases[] = {
        // The right corner of a building lies at (330, -165).
        {{0.5, 0.5},
         {{0, -6}, {325, -168}, {335, -173}, {-320, -166}},
         {{416, -55}, {335, -160}, {200, -94}, {-200, -94}, {0, 6}}},
        {{0.5, -0.5}, {{-300, -156}, {0, -6}, {300, 144}}, {{-300, -144}, {0, 6}, {300, 156}}},
        {{-0.5, 0.5}, {{0, -2}, {300, -152}}, {{-300, 156}, {0, 6}, {300, -144}}},
    };
    for (const Case& c : cases) {
        Item layer;
        const Item shadow =
            Gfx::cast_shadow({solid, {-33, -60, 33, 0}, FOOT, {10, 10}}, layer, 0.62, 1, c.line);
        const Picture picture = drawn(layer, 900, 800);
        const auto opacity = [&](Vec2 at) {
            return picture.at(static_cast<int>(FOOT.x + at.x), static_cast<int>(FOOT.y + at.y)).a;
        };
        for (const Vec2 at : c.dark) EXPECT_GT(opacity(at), 60) << at.x << ' ' << at.y;
        for (const Vec2 at : c.clear) EXPECT_EQ(opacity(at), 0) << at.x << ' ' << at.y;
    }
}

TEST(Shapes, a_flag_waves_except_at_its_pole) {
    Item flag = Gfx::flag(RED, 60, 30);
    flag.set_position({0, 16});
    bool waved = false;
    const Picture first = at_time(1, flag);
    for (double t = 1.2; t < 2; t += 0.2) {
        const Picture later = at_time(t, flag);
        // The flag hangs from row 16. At its pole row 17 is opaque and row 14 empty at every
        // moment, so that edge stands still.
        EXPECT_GT(later.at(0, 17).a, 250);
        EXPECT_EQ(later.at(0, 14).a, 0);
        // Compares the upper edge of the last 14 columns with the first picture. One difference is
        // enough, as the wave may pass the same height again.
        waved |= rows(later.part(50, 0, 14, 64)).top != rows(first.part(50, 0, 14, 64)).top;
    }
    EXPECT_TRUE(waved);
    // The notch is cut at half height: 16 + 15 is row 31. The flag below is drawn at 0, so the
    // same spot is row 15, and without a notch it is filled.
    EXPECT_EQ(first.at(57, 31).a, 0) << "the notch";
    EXPECT_GT(at_time(1, Gfx::flag(RED, 60, 30, false)).at(57, 15).a, 250);
}

TEST(Water, has_banks_on_both_sides_and_along_a_coast_on_one) {
    // So wide that the picture shows a tiny part of the strip, and its middle pixel stands for a
    // single place across.
    constexpr double WIDTH = 40000;
    const std::vector<Vec2> line{{0, 0}, {64, 0}};
    const auto pixel = [&](const Material& material, double across) {
        Item strip = Gfx::water_strip(line, WIDTH);
        strip.set_material(material);
        // Shifts the strip so that the wanted fraction lies on row 32. The strip is centred on its
        // line: 0.5 gives a shift of 32, and 0 gives 20032, which brings the upper edge there.
        strip.set_position({0, WIDTH / 2 - across * WIDTH + 32});
        return drawn(strip).at(32, 32);
    };
    const Pixel bank = Colour{0.33F, 0.27F, 0.17F}.pixel();
    const Material river = Gfx::mat("water");
    // Set on a copy, so that the river keeps both of its banks.
    Material coast = river.copy();
    coast.set("coast", 1);
    EXPECT_TRUE(near(pixel(river, 0.0001), bank, 4));
    EXPECT_TRUE(near(pixel(river, 0.9999), bank, 4));
    EXPECT_TRUE(near(pixel(coast, 0.9999), bank, 4));
    // A coast has no bank at the side where the fraction is near 0; there it is open water like
    // the middle.
    for (const Pixel deep : {pixel(river, 0.5), pixel(coast, 0.001), pixel(coast, 0.5)}) {
        EXPECT_GT(deep.b, deep.r + 40);
        EXPECT_EQ(deep.a, 255);
    }
}

TEST(Water, foams_in_rapids_whose_seam_is_hidden) {
    const std::vector<Vec2> line{{0, 32}, {64, 32}};
    const auto picture = [&](double rapids, double along0) {
        Item strip = Gfx::water_strip(line, 64, false, along0, 16);
        Material material = Gfx::mat("water").copy();
        material.set("rapids", rapids);
        strip.set_material(material);
        return drawn(strip);
    };
    EXPECT_EQ(picture(0, 0), picture(0, 1500)) << "still water looks alike everywhere";
    EXPECT_NE(picture(1, 0), picture(0, 0));
    // Rapids do depend on where along the river the strip begins; otherwise the next check would
    // prove nothing.
    EXPECT_NE(picture(1, 0), picture(1, 1500));
    // One whole period further on the picture is the same, so the distance can start over without
    // a visible seam.
    EXPECT_EQ(picture(1, 100), picture(1, 100 + Gfx::WATER_AL_PERIOD));
}

TEST(Water, keeps_its_width_around_corners) {
    // The last point repeats the first to close the ring.
    const std::vector<Vec2> ring{{16, 16}, {48, 16}, {48, 48}, {16, 48}, {16, 16}};
    const Picture picture = drawn(Gfx::water_strip(ring, 12, true));
    for (const Vec2 corner : {ring[0], ring[1], ring[2], ring[3]}) {
        const Vec2 outward{corner.x < 32 ? -1.0 : 1.0, corner.y < 32 ? -1.0 : 1.0};
        const auto alpha = [&](double by) {
            // Half a pixel is taken off because pixel n has its centre at n + 0.5: 16 - 4.5 - 0.5
            // is pixel 11.
            const Vec2 at = corner + outward * by - Vec2{0.5, 0.5};
            return picture.at(static_cast<int>(math::round(at.x)), static_cast<int>(math::round(at.y))).a;
        };
        // Half the width is 6. A point 4.5 out both ways is 6.4 from the corner, so a rounded
        // corner would miss it; 7.5 is beyond the strip, outside as well as inside the ring.
        EXPECT_GT(alpha(4.5), 200) << corner.x << ' ' << corner.y;
        EXPECT_EQ(alpha(7.5), 0);
        EXPECT_EQ(alpha(-7.5), 0);
    }

    // Back along itself: a corner reaches at most twice as far.
    const std::vector<Vec2> hairpin{{0, 30}, {40, 31}, {0, 32}};
    // Half the width is 5, so the tip may reach 10 beyond x 40. Unlimited, so sharp a corner would
    // shoot far past column 53.
    EXPECT_EQ(drawn(Gfx::water_strip(hairpin, 10)).at(53, 31).a, 0);
}

TEST(Materials, grade_and_soil_colour_the_ground) {
    constexpr Rect ALL{0, 0, 64, 64};
    const auto pixel = [&](const Material& material, const Colour& colour) {
        Item item;
        item.draw_rect(ALL, colour);
        item.set_material(material);
        return drawn(item).at(32, 32);
    };
    EXPECT_TRUE(near(pixel(Gfx::mat("grade"), RED), {200, 26, 23, 255}));

    Material soil = Gfx::mat("soil").copy();
    // Textures of one colour, so that the result depends on the material and not on the place
    // sampled.
    soil.set("dry_tex", Texture(Picture(4, 4, Colour{0.6F, 0.55F, 0.5F}.pixel())));
    soil.set("bas_tex", Texture(Picture(4, 4, Colour{0.25F, 0.25F, 0.25F}.pixel())));
    const Pixel dry = pixel(soil, RED), basalt = pixel(soil, GREEN);
    EXPECT_EQ(dry.a, 255);
    EXPECT_EQ(basalt.a, 255);
    EXPECT_GT(dry.r, basalt.r + 40);
    // The basalt texture is 64 in each channel; the material darkens it to about 55.
    EXPECT_TRUE(near(basalt, {55, 55, 51, 255}, 8));
    // Red shows the dry soil, green the basalt, and black neither, so the ground beneath stays
    // visible.
    EXPECT_EQ(pixel(soil, BLACK).a, 0);
}

// What fades out at its edges must not show them where it is drawn large.
TEST(Textures, fade_out_at_their_edges) {
    // The greatest opacity within a part; its right and bottom edges are not included.
    const auto most = [](const Texture& texture, const Rect& part) {
        int opacity = 0;
        for (int y = static_cast<int>(part.top); y < part.bottom; ++y)
            for (int x = static_cast<int>(part.left); x < part.right; ++x)
                opacity = std::max<int>(opacity, texture.opacity(x, y));
        return opacity;
    };
    for (const Texture& round : {Gfx::soft(), Gfx::smoke_puff()}) {
        EXPECT_EQ(most(round, {0, 0, 8, 8}), 0);
        EXPECT_LE(most(round, {0, 0, 128, 1}), 3);
        EXPECT_LE(most(round, {0, 0, 1, 128}), 3);
    }
    // The atlas holds two rows of four flames. The lowest pixel row of each may keep at most 6
    // percent, about 15 of 255.
    for (const double bottom : {Gfx::FLAME_H, 2 * Gfx::FLAME_H})
        EXPECT_LE(most(Gfx::flame_atlas(), {0, bottom - 1, 4 * Gfx::FLAME_W, bottom}), 0.06 * 255);
    EXPECT_GE(Gfx::flame_atlas().opacity(32, 62), 250) << "where a spark is taken from";
}
