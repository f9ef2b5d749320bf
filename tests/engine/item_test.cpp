/*
 * Draws small trees of items and compares single pixels with colours worked out beforehand. The
 * tests hang children on a parent, change one property at a time and draw the parent again. The
 * randomised test keeps one tree through hundreds of changes and compares it with a second tree
 * built from the same Thing records, so a stale cached state shows up as a differing picture. The
 * painter test draws through the shared stage and counts how often its callback runs.
 */
#include "engine/item.h"

#include <memory>
#include <numbers>

#include "base/random.h"
#include "tests/engine/stage.h"

namespace {

constexpr Rect ALL{0, 0, 64, 64};

// The caller must hold on to the returned item, since its drawing vanishes from the parent as soon
// as the item is destroyed.
Item square(Item& parent, const Colour& colour, const Rect& rect = ALL) {
    Item item(&parent);
    item.draw_rect(rect, colour);
    return item;
}

}  // namespace

TEST(Item, children_lie_above_their_parent_in_the_order_of_their_indexes) {
    Item parent;
    parent.draw_rect(ALL, WHITE);
    Item red = square(parent, RED), green = square(parent, GREEN), blue = square(parent, BLUE);
    EXPECT_EQ(drawn(parent).at(9, 9), BLUE.pixel());

    // Without an order the child added last lies on top, here blue; an order of 1 lifts green over
    // it.
    green.set_order(1);
    EXPECT_EQ(drawn(parent).at(9, 9), GREEN.pixel());
    green.clear();
    green.draw_rect(ALL, BLACK);
    EXPECT_EQ(drawn(parent).at(9, 9), BLACK.pixel()) << "a cleared item keeps its index";

    for (Item* item : {&red, &green, &blue}) item->set_behind(true);
    EXPECT_EQ(drawn(parent).at(9, 9), WHITE.pixel());
}

TEST(Item, what_stands_lower_covers_what_stands_higher) {
    Item parent;
    parent.set_sorted_by_y(true);
    // Both rectangles reach 40 up from their item's position, so the position marks the foot. With
    // feet at 60 and 50 they cover y 20 to 60 and 10 to 50, and y 30 lies in both. Red wins there
    // although green was added later.
    Item low = square(parent, RED, {0, -40, 64, 0}), high = square(parent, GREEN, {0, -40, 64, 0});
    low.set_position({0, 60});
    high.set_position({0, 50});
    EXPECT_EQ(drawn(parent).at(9, 30), RED.pixel());
    // Now green covers y 24 to 64 and its foot is below red's at 60, so the order turns round
    // without any new drawing.
    high.set_position({0, 64});
    EXPECT_EQ(drawn(parent).at(9, 30), GREEN.pixel());
}

TEST(Item, leaves_nothing_behind_in_whatever_order_it_goes) {
    Item parent;
    auto child = std::make_unique<Item>(&parent);
    auto grandchild = std::make_unique<Item>(child.get());
    grandchild->draw_rect(ALL, RED);
    // Freeing twice must do no harm. The grandchild outlives its parent but is drawn nowhere until
    // it gets a new one.
    child->free_item();
    child->free_item();
    EXPECT_FALSE(*child);
    EXPECT_EQ(drawn(parent).at(9, 9), Pixel());

    grandchild->set_parent(&parent);
    EXPECT_EQ(drawn(parent).at(9, 9), RED.pixel());
    grandchild.reset();
    EXPECT_EQ(drawn(parent).at(9, 9), Pixel());

    Item survivor(&parent);
    // Assigning a fresh item drops the old one while a child still hangs on it; the survivor has
    // to be attached again before it can be seen.
    parent = Item();
    survivor.set_parent(&parent);
    survivor.draw_rect(ALL, BLUE);
    EXPECT_EQ(drawn(parent).at(9, 9), BLUE.pixel());
}

TEST(Item, is_placed_by_itself_and_by_those_above_it) {
    Item parent;
    parent.set_position({10, 0});
    Item child(&parent);
    child.draw_rect({0, 0, 4, 8}, RED);
    child.set_position({20, 20});
    child.set_scale(2);
    child.set_rotation(std::numbers::pi / 2);  // Clockwise: what was right now lies below.
    const Picture picture = drawn(parent);
    // A point (x, y) of the child lands at (30 - 2y, 20 + 2x): doubled, turned, then moved by 20,
    // 20 and the parent's 10, 0. The 4 by 8 rectangle therefore covers x 14 to 30 and y 20 to 28,
    // which leaves 31, 21 empty.
    EXPECT_EQ(picture.at(29, 27), RED.pixel());
    EXPECT_EQ(picture.at(15, 21), RED.pixel());
    EXPECT_EQ(picture.at(31, 21), Pixel());
    EXPECT_EQ(child.matrix_to_root() * (Vec2{4, 0}), (Vec2{30, 28}));

    child.set_rotation(std::numbers::pi);
    child.set_pivot({2, 4});
    EXPECT_EQ(drawn(parent).at(29, 17), RED.pixel()) << "turned around the pivot";

    // The matrix replaces position, scale, rotation and pivot together. (0, -10) becomes (5, -10)
    // by the slanted second axis, (5, 22) by the origin and (15, 22) by the parent's offset.
    child.set_matrix({{1, 0}, {-0.5, 1}, {0, 32}});
    EXPECT_EQ(child.matrix_to_root() * (Vec2{0, -10}), (Vec2{15, 22}))
        << "nothing is left of its former place";
}

TEST(Item, tints_itself_and_what_lies_below_it) {
    Item parent;
    parent.draw_rect({0, 0, 32, 64}, WHITE);
    Item child = square(parent, WHITE, {32, 0, 64, 64});
    parent.set_tint({1, 0.5F, 1, 1});
    // The own tint stops at the parent: its white becomes 0, 128, 255, while the child takes just
    // the first tint and keeps its full red.
    parent.set_own_tint({0, 1, 1, 1});
    const Picture picture = drawn(parent);
    EXPECT_TRUE(near(picture.at(9, 9), {0, 128, 255, 255}));
    EXPECT_TRUE(near(picture.at(40, 9), {255, 128, 255, 255}));

    Item dark = square(parent, {0.25F, 0.5F, 0.5F, 1}, {32, 0, 64, 64});
    // 0.25 * 3 and 0.5 * 1.5 both give 0.75, or 191; the product is what counts, not the tint
    // alone.
    parent.set_tint({3, 1.5F, 1, 1});
    EXPECT_TRUE(near(drawn(parent).at(40, 9), {191, 191, 128, 255}, 3)) << "a tint above 1 brightens";
}

TEST(Item, is_shown_only_inside_its_clip) {
    Item parent;
    // The clip is in the parent's coordinates and stays upright even for the turned child. Its
    // left and top edges belong to it, its right and bottom ones do not: column 39 is painted,
    // column 40 is not.
    parent.set_clip(Rect{10, 10, 40, 40});
    Item child = square(parent, BLUE);
    child.set_position({20, 0});
    Item turned(&parent);
    turned.draw_texture_rect(Texture(quarters()), {-20, -20, 20, 20});
    turned.set_position({30, 30});
    turned.set_rotation(0.5);
    turned.set_filter(Item::Filter::NEAREST);
    const Picture picture = drawn(parent);
    EXPECT_EQ(picture.at(12, 12), Pixel());
    EXPECT_EQ(picture.at(38, 10), BLUE.pixel());
    EXPECT_EQ(picture.at(38, 9), Pixel());
    EXPECT_EQ(picture.at(22, 22), RED.pixel());
    EXPECT_EQ(picture.at(39, 17), GREEN.pixel());
    EXPECT_EQ(picture.at(40, 17), Pixel());
}

namespace {

/// What an item shows and where, so that it can also be made anew.
struct Thing {
    Vec2 position;
    double scale = 1, size = 8;
    bool visible = true, clips = false;
    Colour colour = RED;

    // Sets all four properties whether or not they changed, so setting an equal value has to be
    // harmless as well.
    void place(Item& item) const {
        item.set_position(position);
        item.set_scale(scale);
        item.set_visible(visible);
        item.set_clip(clips ? std::optional(Rect{-20, -20, 20, 20}) : std::nullopt);
    }
    void draw(Item& item) const {
        item.clear();
        item.draw_circle({0, 0}, size, colour);
        // The channels are rotated so that the square differs from the circle, and half
        // transparent so that a wrong drawing order alters the pixels.
        item.draw_rect({0, 0, size, size}, {colour.b, colour.r, colour.g, 0.5F});
        item.draw_line({0, 0}, {-2 * size, 0}, WHITE);
    }
    void change(Random& random) {
        const int what = random.whole(0, 5);
        if (what == 0) position = {random.real(-90, 90), random.real(-90, 90)};
        if (what == 1) scale = random.real(0.2, 3);
        if (what == 2) size = random.real(1, 30);
        if (what == 3) visible = !visible;
        if (what == 4) clips = !clips;
        if (what == 5) colour = random.chance(0.5) ? GREEN : BLUE;
    }
};

}  // namespace

// What lies out of sight is skipped, with all that it holds, until something changes there.
TEST(Item, is_seen_again_whenever_it_comes_into_sight) {
    constexpr int COUNT = 40;
    Random random(7);
    std::vector<Thing> things(COUNT);
    const auto build = [&] {
        std::vector<Item> items;
        for (int i = 0; i < COUNT; ++i) {
            // Gives each item up to three children: 1 to 3 hang on item 0, 4 to 6 on item 1. The
            // vector grows without a reserve, so parents are moved in memory while children hang
            // on them, and those ties must follow.
            items.emplace_back(i > 0 ? &items[static_cast<std::size_t>((i - 1) / 3)] : nullptr);
            things[static_cast<std::size_t>(i)].place(items.back());
            things[static_cast<std::size_t>(i)].draw(items.back());
        }
        return items;
    };
    std::vector<Item> kept = build();
    for (int step = 0; step < 400; ++step) {
        // Now and then nothing happens for a while.
        if (step % 20 < 14) {
            const auto changed = static_cast<std::size_t>(random.whole(0, COUNT - 1));
            Thing& thing = things[changed];
            Item& item = kept[changed];
            const Thing before = thing;
            thing.change(random);
            thing.place(item);
            // Place, scale, visibility and clip must take effect through their setters alone;
            // redrawing here each time would hide a missed update.
            if (before.size != thing.size || before.colour != thing.colour) thing.draw(item);
        }
        // Also compared in the six quiet steps of every twenty, when the kept tree has to stay
        // right with nothing touching it.
        const std::vector<Item> anew = build();
        ASSERT_EQ(drawn(kept[0]), drawn(anew[0])) << "after change " << step;
    }
}

TEST(Item, paints_itself_when_it_is_shown_and_asked_to) {
    Item layer = stage().add_layer(1);
    int painted = 0;
    Item item(&layer);
    item.set_painter([&](Item& self) {
        ++painted;
        self.draw_rect(ALL, painted == 1 ? RED : GREEN);
    });
    item.set_visible(false);
    stage().draw(0);
    EXPECT_EQ(painted, 0);
    item.set_visible(true);
    // No draw() comes between showing the item and reading the picture, yet the painter must have
    // run by now. The draw that follows reuses the painting, so the count stays at 1.
    EXPECT_EQ(stage().picture().at(9, 9), RED.pixel());
    stage().draw(0);
    EXPECT_EQ(painted, 1);
    item.repaint();
    EXPECT_EQ(stage().picture().at(9, 9), GREEN.pixel());

    auto short_lived = std::make_unique<Item>(&layer);
    // The painter destroys its own item while it is being called, so the drawing loop may not
    // touch that item afterwards.
    short_lived->set_painter([&](Item&) { short_lived.reset(); });
    stage().draw(0);
    EXPECT_EQ(short_lived, nullptr);
}
