#include "engine/font.h"
#include "engine/text_layout.h"
#include "tests/engine/stage.h"

namespace {

const Font& font() {
    static const Font loaded = Font::load("assets/fonts/PTSans-Bold.ttf");
    return loaded;
}

/// Where something was drawn.
Rect ink(const Picture& picture) {
    Rect found{1e9, 1e9, 0, 0};
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.at(x, y).a > 60)
                found = {std::min<double>(found.left, x), std::min<double>(found.top, y),
                         std::max<double>(found.right, x + 1), std::max<double>(found.bottom, y + 1)};
    return found;
}

}  // namespace

TEST(Font, measures_what_it_draws) {
    EXPECT_NEAR(font().width("Тарвелия", 24) * 2, font().width("Тарвелия", 48), 1e-3);
    EXPECT_GT(font().ascent(24), 20);
    EXPECT_GT(font().descent(24), 4);
    EXPECT_GE(font().line_height(24), font().ascent(24) + font().descent(24) - 1e-6);

    Item item;
    item.draw_string(font(), {10, 40}, "НН", Item::Align::LEFT, -1, 40);
    const Rect letters = ink(drawn(item, 128, 64));
    EXPECT_NEAR(letters.left, 13, 1.5);
    EXPECT_NEAR(letters.right, 10 + font().width("НН", 40) - 3, 1.5);
    EXPECT_EQ(letters.bottom, 40) << "they stand on their baseline";

    item.draw_string_outline(font(), {10, 40}, "НН", Item::Align::LEFT, -1, 40, 6);
    const Rect outline = ink(drawn(item, 128, 64));
    EXPECT_NEAR(outline.left, letters.left - 3, 1);
    EXPECT_NEAR(outline.bottom, letters.bottom + 3, 1);
}

TEST(Font, aligns_and_cuts_off_in_a_width) {
    const auto drawn_at = [](Item::Align align, double width) {
        Item item;
        item.draw_string(font(), {20, 40}, "НННН", align, width, 20);
        return ink(drawn(item, 256, 64));
    };
    const double length = font().width("НННН", 20);
    EXPECT_NEAR(drawn_at(Item::Align::CENTER, 200).center().x, 120, 1);
    EXPECT_NEAR(drawn_at(Item::Align::RIGHT, 200).right, 218, 1.5);
    EXPECT_NEAR(drawn_at(Item::Align::CENTER, length / 2 + 1).right, 20 + length / 2, 3);
}

TEST(Font, is_crisp_at_every_zoom) {
    Item parent, item(&parent);
    item.draw_string(font(), {0, 12}, "Н", Item::Align::LEFT, -1, 12);
    for (const double zoom : {1.0, 3.0, 10.0}) {
        item.set_scale(zoom);
        const Picture picture = drawn(parent, 128, 128);
        int soft = 0;
        for (int x = 0; x < 128; ++x) soft += picture.at(x, static_cast<int>(9 * zoom)).a % 255 != 0;
        EXPECT_LE(soft, 8) << "its four edges are no wider at zoom " << zoom;
    }
}

TEST(Font, grows_out_of_nothing) {
    Item parent, item(&parent);
    item.draw_string(font(), {0, 40}, "Н", Item::Align::LEFT, -1, 40);
    for (const double nothing : {0.0, 0.01}) {
        item.set_scale(nothing);
        drawn(parent);
        item.set_scale(1);
        EXPECT_GT(ink(drawn(parent)).bottom, 30) << "after a scale of " << nothing;
    }
}

TEST(Font, draws_on_when_so_many_sizes_came_that_old_ones_had_to_go) {
    Item layer = stage().add_layer(1), seldom(&layer);
    layer.draw_string(font(), {0, 40}, "Еда 100", Item::Align::LEFT, -1, 30);
    seldom.draw_string(font(), {0, 80}, "Дерево", Item::Align::LEFT, -1, 31);
    const Picture before = stage().picture();
    seldom.set_visible(false);
    for (int pixels = 110; pixels < 190; pixels += 5) {
        font().prepare("АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгдежзийклмнопрстуфхцчшщъыьэюя", pixels, 8);
        layer.set_own_tint(Colour{1, 1, 1, 1 - pixels * 0.001F});
        stage().draw(0);
    }
    layer.set_own_tint(WHITE);
    seldom.set_visible(true);
    EXPECT_EQ(stage().picture(), before);
}

TEST(Font, falls_back_on_others_for_signs_that_it_lacks) {
    const Font title = Font::load("assets/fonts/Philosopher-Bold.ttf"),
               signs = Font::load("assets/fonts/signs.ttf");
    const double star = signs.width("✦", 20);
    EXPECT_NE(title.width("✦", 20), star);
    title.set_fallbacks({font(), signs});
    signs.set_fallbacks({title, font()});
    EXPECT_NEAR(title.width("Н✦", 20), title.width("Н", 20) + star, 1e-3);
    EXPECT_FALSE(Font::load("assets/fonts/no_such_font.ttf"));
    EXPECT_EQ(Font().width("Н", 20), 0);
}

TEST(TextLayout, cuts_to_a_width) {
    using text_layout::Cut;
    const std::string text = "Сбор урожая на ферме";
    const auto width = [](std::string_view shown) { return font().width(shown, 20) + 0.5; };
    const struct {
        double width;
        Cut by;
        const char* shown;
    } cases[] = {
        {width(text), Cut::CHARACTER, "Сбор урожая на ферме"},
        {width("Сбор урожая на ф…"), Cut::CHARACTER, "Сбор урожая на ф…"},
        {width("Сбор урожая на ф…"), Cut::WORD, "Сбор урожая на…"},
        {width("Сбор у…"), Cut::WORD, "Сбор…"},
        {width("Сб…"), Cut::CHARACTER, "Сб…"},
        {0, Cut::CHARACTER, "…"},
    };
    for (const auto& c : cases) EXPECT_EQ(text_layout::cut(font(), text, 20, c.width, c.by), c.shown);
}

TEST(TextLayout, wraps_between_words) {
    using Lines = std::vector<std::string>;
    const double width = font().width("урожая на", 20) + 0.5;
    const auto wrap = [&](std::string_view text, int limit = 0) {
        return text_layout::wrap(font(), text, 20, width, limit);
    };
    EXPECT_EQ(wrap("Сбор урожая на ферме"), (Lines{"Сбор", "урожая на", "ферме"}));
    EXPECT_EQ(wrap("Сбор урожая на ферме", 2), (Lines{"Сбор", "урожая…"}));
    EXPECT_EQ(wrap("Сбор\n\nна ферме"), (Lines{"Сбор", "", "на ферме"}));
    EXPECT_EQ(wrap("Еды 100 000"), (Lines{"Еды", "100 000"}));
    EXPECT_EQ(wrap(""), (Lines{""}));
    const Lines broken = wrap("Превысокомногорассмотрительствующий ум");
    ASSERT_GT(broken.size(), 3U);
    std::string joined;
    for (const std::string& line : broken) {
        EXPECT_LE(font().width(line, 20), width);
        joined += line;
    }
    EXPECT_EQ(joined, "Превысокомногорассмотрительствующий ум");
    EXPECT_EQ(text_layout::wrap(font(), "Ум", 20, 0).size(), 2U) << "one letter at least";
}

TEST(TextLayout, shows_a_share_of_the_letters) {
    EXPECT_EQ(text_layout::shown("Ферма", 0), "");
    EXPECT_EQ(text_layout::shown("Ферма", 0.4), "Фе");
    EXPECT_EQ(text_layout::shown("Ферма", 0.41), "Фер");
    EXPECT_EQ(text_layout::shown("Ферма", 1), "Ферма");
}
