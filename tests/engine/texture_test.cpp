#include "engine/texture.h"

#include <chrono>
#include <thread>

#include "base/chip_picture.h"
#include "base/files.h"
#include "engine/graphics_memory.h"
#include "engine/pictures.h"
#include "tests/base/deadline.h"
#include "tests/base/temporary_folder.h"
#include "tests/engine/stage.h"

namespace {

constexpr Rect ALL{0, 0, 64, 64};

Texture::State wait_for(const Texture& texture) {
    for (const Deadline end; texture.state() == Texture::State::LOADING && !end.is_over();)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return texture.state();
}

}  // namespace

TEST(Texture, is_read_at_once_or_in_the_background) {
    const std::string png = quarters().to_png();
    const Texture now = Texture::decode(png);
    EXPECT_EQ(now.size(), (Vec2{4, 4}));

    const Texture later = Texture::decode(png, Texture::When::LATER);
    Item item;
    item.draw_texture_rect(later, ALL);
    item.draw_rect({0, 0, 9, 9}, GREEN);
    drawn(item);
    EXPECT_EQ(wait_for(later), Texture::State::READY);
    EXPECT_EQ(drawn(item).at(20, 20), RED.pixel()) << "recorded before it was there";

    EXPECT_EQ(Texture::decode("no picture").state(), Texture::State::ABSENT);
    EXPECT_EQ(Texture::decode(png.substr(0, png.size() / 2)).state(), Texture::State::ABSENT);
    const Texture broken = Texture::decode("no picture", Texture::When::LATER);
    EXPECT_EQ(wait_for(broken), Texture::State::ABSENT);
    EXPECT_EQ(Texture::load("assets/no_such_picture.png").state(), Texture::State::ABSENT);
    { const Texture forgotten = Texture::decode(png, Texture::When::LATER); }

    std::vector<Texture> many;
    for (int i = 0; i < 20; ++i) many.push_back(Texture::decode(png, Texture::When::LATER));
    EXPECT_TRUE(many[19].wait()) << "before its turn";
    EXPECT_TRUE(many[0].wait());
    while (Texture::any_loading()) std::this_thread::yield();
    for (const Texture& texture : many) EXPECT_TRUE(texture);
}

TEST(Texture, appears_in_an_item_that_shows_nothing_else) {
    const std::string png = Picture(1500, 1500, RED.pixel()).to_png();
    Item item;
    Texture later;
    bool shows_nothing = false;
    for (const Deadline end; !shows_nothing && !end.is_over();) {  // a slow frame finds it read
        later = Texture::decode(png, Texture::When::LATER);
        item.clear();
        item.draw_texture_rect(later, ALL);
        shows_nothing = drawn(item).at(20, 20) == Pixel();
    }
    EXPECT_TRUE(shows_nothing);
    EXPECT_EQ(wait_for(later), Texture::State::READY);
    EXPECT_EQ(drawn(item).at(20, 20), RED.pixel());
}

TEST(Texture, comes_packed_for_the_graphics_chip) {
    stage();  // there is none before
    using Kind = ChipPicture::Kind;
    const std::string opaque{"\xff\0\0\0\0\0\0\0", 8}, red{"\xff\0\0\0\xff\xff\0\0", 8};
    std::string reds, clear_reds, pixels;
    for (int i = 0; i < 4; ++i) reds += red, clear_reds += opaque + red;
    for (int i = 0; i < 64; ++i) pixels += {'\xff', 0, 0, '\xff'};
    for (const ChipPicture& picture :
         {ChipPicture{Kind::blocks, 8, 8, 1, reds}, ChipPicture{Kind::clear_blocks, 8, 8, 1, clear_reds},
          ChipPicture{Kind::plain, 8, 8, 1, pixels}}) {
        Item item;
        item.draw_texture_rect(Texture::decode(picture.pack()), ALL);
        EXPECT_TRUE(near(drawn(item).at(60, 60), RED.pixel())) << static_cast<int>(picture.kind);
    }
    EXPECT_EQ(Texture::decode(ChipPicture{Kind::blocks, 8, 8, 1, reds}.pack().substr(0, 20)).state(),
              Texture::State::ABSENT);
}

TEST(Texture, comes_to_the_graphics_chip_in_parts_when_it_is_packed) {
    constexpr int SIDE = 4096;
    const ChipPicture large{ChipPicture::Kind::plain, SIDE, SIDE, 1, std::string(4 * SIDE * SIDE, '\xff')};
    const Texture texture = Texture::decode(large.pack(), Texture::When::LATER);
    Item item;
    item.draw_texture_rect(texture, ALL);
    while (Texture::any_loading()) std::this_thread::yield();
    EXPECT_EQ(texture.state(), Texture::State::LOADING) << "no frame has taken any of it";
    int frames = 0;
    for (; !texture && frames < 10'000; ++frames) stage().draw(frames), stage().refresh();
    EXPECT_GT(frames, 1);
    EXPECT_EQ(drawn(item).at(20, 20), WHITE.pixel());

    const Texture other = Texture::decode(large.pack(), Texture::When::LATER);
    EXPECT_TRUE(other.wait());

    { const Texture left_behind = Texture::decode(large.pack(), Texture::When::LATER); }
    while (Texture::any_loading()) std::this_thread::yield();
    stage().refresh(), stage().draw(frames);
    EXPECT_FALSE(Texture::any_arriving()) << "others wait for what nobody needs any more";
}

TEST(Texture, tells_how_opaque_it_is) {
    Picture picture = quarters();
    picture.at(1, 2) = {9, 9, 9, 77};
    Texture texture(picture);
    EXPECT_EQ(texture.opacity(1, 2), 77);
    EXPECT_EQ(texture.opacity(2, 2), 255);
    EXPECT_EQ(texture.opacity(4, 0), 0);
    EXPECT_EQ(texture.opacity(0, -1), 0);
}

TEST(Texture, is_updated_in_place_before_and_after_it_was_drawn) {
    Texture texture(quarters());
    Item item;
    item.draw_texture_rect(texture, ALL);
    item.set_filter(Item::Filter::NEAREST);
    texture.update(Picture(2, 2, GREEN.pixel()));
    EXPECT_EQ(drawn(item).at(9, 9), GREEN.pixel());
    texture.update(Picture(2, 2, {255, 255, 255, 0}), 2, 2);
    const Picture picture = drawn(item);
    EXPECT_EQ(picture.at(9, 9), GREEN.pixel());
    EXPECT_EQ(picture.at(9, 40), BLUE.pixel());
    EXPECT_EQ(picture.at(40, 40), Pixel());
    EXPECT_EQ(texture.opacity(3, 3), 0);
}

// Small pictures lie side by side on one sheet: nothing of a neighbour may show, however small they are
// drawn.
TEST(Texture, keeps_clean_edges_at_every_size) {
    std::vector<Texture> neighbours;
    for (int i = 0; i < 9; ++i)
        neighbours.emplace_back(Picture(50, 50, i == 4 ? GREEN.pixel() : RED.pixel()));
    Item first;
    for (const Texture& texture : neighbours) first.draw_texture_rect(texture, ALL);
    drawn(first);
    for (const double side : {1.0, 3.0, 6.0, 12.5, 25.0, 50.0, 60.0}) {
        Item item;
        item.draw_texture_rect(neighbours[4], {2, 2, 2 + side, 2 + side});
        const Picture picture = drawn(item);
        for (int y = 0; y < 64; ++y)
            for (int x = 0; x < 64; ++x)
                ASSERT_EQ(picture.at(x, y).r, 0) << side << " wide at " << x << ", " << y;
        EXPECT_EQ(picture.at(2, 2), GREEN.pixel());
    }
}

TEST(Texture, is_drawn_plain_and_tiled_in_one_frame) {
    const Texture red(Picture(8, 8, RED.pixel())), green(Picture(8, 8, GREEN.pixel()));
    Item item;
    item.draw_texture_rect(red, {0, 0, 20, 20});
    item.draw_texture_rect(red, {20, 0, 40, 20}, true);
    item.draw_texture_rect(green, {40, 0, 60, 20});
    const Picture picture = drawn(item);
    EXPECT_EQ(picture.at(9, 9), RED.pixel()) << "its place was not given to the next one";
    EXPECT_EQ(picture.at(30, 9), RED.pixel());
    EXPECT_EQ(picture.at(50, 9), GREEN.pixel());
}

TEST(Texture, looks_and_measures_the_same_with_fewer_pixels) {
    const TemporaryFolder folder;
    const std::string path = folder.path + "/picture.png";
    pictures::linear(300, 200, {{0, RED}, {0.5, BLUE.with_alpha(0.5F)}, {1, CLEAR}}).save_png(path);
    const Texture full = Texture::load(path),
                  small = graphics_memory::load(path, Texture::When::NOW, 2 / 3.0);
    EXPECT_EQ(small.size(), full.size());
    EXPECT_EQ(small.opacity(120, 90), full.opacity(120, 90));

    const auto look = [](const Texture& texture) {
        Item item;
        item.draw_texture_part(texture, ALL, {30, 20, 158, 148});
        return drawn(item);
    };
    const Picture wanted = look(full), seen = look(small);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) ASSERT_TRUE(near(seen.at(x, y), wanted.at(x, y), 4)) << x << ", " << y;

    std::vector<std::size_t> bytes;
    for (const graphics_memory::Use& use : graphics_memory::uses())
        if (use.what == path) bytes.push_back(use.bytes);
    ASSERT_EQ(bytes.size(), 2);
    EXPECT_LT(std::ranges::min(bytes), 0.6 * static_cast<double>(std::ranges::max(bytes)));
}

TEST(Texture, makes_room_while_nobody_sees_it) {
    const TemporaryFolder folder;
    const std::string path = folder.path + "/picture.png";
    pictures::linear(400, 400, {{0, RED}, {1, BLUE}}).save_png(path);
    Texture texture = Texture::load(path);
    Item item, other;
    item.draw_texture_rect(texture, ALL);
    const auto is_there = [&path] {
        return std::ranges::count(graphics_memory::uses(), path, &graphics_memory::Use::what) > 0;
    };
    const Picture before = drawn(item);

    graphics_memory::set_limit(1);
    stage().picture();
    EXPECT_TRUE(is_there()) << "it was just seen";
    const auto look_away = [&] {
        for (int i = 0; i < 20; ++i) drawn(other);
        stage().picture();
    };
    look_away();
    EXPECT_FALSE(is_there());
    EXPECT_EQ(texture.size(), (Vec2{400, 400}));
    EXPECT_EQ(drawn(item), before);
    EXPECT_TRUE(is_there());

    look_away();
    texture.update(Picture(400, 200, GREEN.pixel()), 0, 0);
    const Picture after = drawn(item);
    EXPECT_EQ(after.at(32, 10), GREEN.pixel());
    EXPECT_EQ(after.at(32, 50), before.at(32, 50)) << "the rest came back";
    graphics_memory::set_limit(0);
}

TEST(Texture, is_drawn_by_the_canvas) {
    Item item;
    item.draw_circle({16, 16}, 12, {1, 0, 0, 0.5F});
    const Texture painted = stage().paint(item, 32, 32);
    Item shown;
    shown.draw_texture_rect(painted, ALL);
    const Picture picture = drawn(shown);
    EXPECT_TRUE(near(picture.at(32, 10), {255, 0, 0, 128}));
    EXPECT_EQ(picture.at(2, 2), Pixel());
}
