/*
 * Checks how a grid of chunks remembers what was seen: how chunks open, how the grid is packed
 * into text and read back, and how it moves to chunks of another width. The first tests use a bare
 * Fog, the later ones the rules of a GameState, where fog_v shows whether the fog has changed.
 * News from the server are applied one after another to the same fog, so each count builds on the
 * one before.
 */
#include "game/fog.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/city/sight.h"

namespace {

int seen(const Fog& fog) {
    int count = 0;
    for (int i = 0; i < fog.size(); ++i) count += fog.is_open(i);
    return count;
}

}  // namespace

TEST(Fog, opens_chunks_by_their_centres) {
    Fog fog(15, 8);
    // Centres lie at 8 * i + 4, so a radius of 0 meets none at 24, between 20 and 28. {28, 20} is
    // itself the centre of column 3 in row 2, index 33.
    EXPECT_FALSE(fog.reveal({24, 24}, 0)) << "a corner of four chunks";
    EXPECT_TRUE(fog.reveal({28, 20}, 0));
    EXPECT_TRUE(fog.is_open(2 * 15 + 3));
    EXPECT_FALSE(fog.reveal({28, 20}, 0)) << "seen before";
    EXPECT_EQ(seen(fog), 1);
    EXPECT_TRUE(fog.reveal({0, 119}, 9));
    EXPECT_TRUE(fog.is_open(14 * 15));
    fog.reveal({-1e9, 1e12}, 5);
    fog.reveal({60, 60}, 1e9);
    EXPECT_EQ(seen(fog), 15 * 15);
}

TEST(Fog, is_packed_by_its_lowest_bits) {
    Fog fog(3, 8);
    fog.open(0);
    // Chunks 0 and 8 are the lowest bits of two bytes. Read without a count, all 16 bits become
    // chunks; a count of 4 cuts off bit 8, and 400 adds closed chunks.
    fog.open(8);
    EXPECT_EQ(fog.pack(), "AQE=");
    EXPECT_EQ(Fog::unpack("AQE=", 9, 8), fog);
    EXPECT_EQ(Fog::unpack("AQE=").size(), 16);
    EXPECT_EQ(seen(Fog::unpack("AQE=", 4)), 1);
    EXPECT_EQ(seen(Fog::unpack("AQE=", 400)), 2);
    EXPECT_EQ(Fog::unpack("no Base64", 25).size(), 25);
}

TEST(Fog, keeps_what_was_seen_on_another_grid) {
    Fog coarse(30, 8);
    coarse.open(0);
    EXPECT_TRUE(coarse.fit(15, 16));
    EXPECT_TRUE(coarse.is_open(0));
    EXPECT_EQ(seen(coarse), 1);

    Fog fine = Fog::unpack(Fog(75, 16).pack(), 75 * 75);  // stored before grids knew their chunks
    // Column 2 of row 1 in chunks of 16 becomes columns 4 and 5 of rows 2 and 3 in chunks of 8,
    // hence four open ones.
    fine.open(75 + 2);
    EXPECT_TRUE(fine.fit(150, 8));
    EXPECT_EQ(seen(fine), 4);
    EXPECT_TRUE(fine.is_open(2 * 150 + 4) && fine.is_open(3 * 150 + 5));

    EXPECT_FALSE(Fog::unpack("AQE=", 16).fit(15, 8)) << "nobody knows how wide these chunks were";
    EXPECT_FALSE(Fog::unpack("AQE=", 11).fit(15, 8));
    EXPECT_FALSE(Fog::unpack("AQE=", 16, 200'000'001).fit(15, 8)) << "no such chunks";
    EXPECT_FALSE(Fog::unpack("AQE=", 16, -8).fit(15, 8));
}

TEST(Fog, lists_of_older_saves_are_read) {
    for (const auto& [text, size, count] : {std::tuple{"[0,1,2.5,0.5,true,false,null]", 7, 3},
                                            {R"("[1,0,1]")", 3, 2},
                                            {R"("[1,0")", 0, 0},
                                            {R"("x")", 0, 0},
                                            {R"({"a":1})", 0, 0},
                                            {"5", 0, 0}}) {
        Fog fog;
        EXPECT_EQ(json::parse(text, fog), std::nullopt) << text;
        EXPECT_EQ(fog.size(), size) << text;
        EXPECT_EQ(seen(fog), count) << text;
    }
}

TEST(Sight, begins_around_the_city) {
    City city;
    GameState& state = city.state;
    const int version = state.fog_v;
    EXPECT_TRUE(state.fog.reveal(state.home_pos(), 200));
    EXPECT_FALSE(rules::reveal(state, state.home_pos(), 20));
    EXPECT_EQ(state.fog_v, version);
    // The radius of 0 below cannot explain more than 4 open chunks: the new grid opens the
    // surroundings of the city by itself. The version rises although the call returns false.
    state.fog = Fog::unpack("AQE=", 11);
    EXPECT_FALSE(rules::reveal(state, state.home_pos(), 0)) << "a grid that cannot be used begins anew";
    EXPECT_GT(seen(state.fog), 4);
    EXPECT_GT(state.fog_v, version);
}

TEST(Sight, grows_by_what_the_server_tells) {
    City city;
    GameState& state = city.state;
    ASSERT_EQ(state.fog.size(), 225) << "15 chunks of 8 cells a side";
    state.fog = Fog(15, 8);
    const auto tell = [&](const char* text) {
        FogNews news;
        EXPECT_EQ(json::parse(text, news), std::nullopt);
        rules::take_fog(state, news);
        return seen(state.fog);
    };
    // Of these indices, 3 and 4 lie within 0 to 224. Chunk 63 of the next 8 by 8 grid covers
    // columns and rows 14 and 15 of the finer one, where 14 is the last, so it adds one chunk.
    EXPECT_EQ(tell(R"({"v":1,"n":225,"c":8,"add":[3,4,-1,225]})"), 2);
    EXPECT_EQ(tell(R"({"v":2,"n":64,"c":16,"add":[63]})"), 3)
        << "the last chunk of 16 cells ends beyond the map";
    EXPECT_EQ(tell(R"({"v":3,"n":225,"c":8,"b":"AQE="})"), 2) << "what comes whole can also hide";
}

TEST(Sight, own_land_lies_around_the_city_and_the_flags) {
    City city;
    const double radius = data().game.territory_radius;
    const Vec2 home = city.state.home_pos();
    city.state.flags = {{100, 100, 5}};
    EXPECT_TRUE(rules::in_territory(city.state, home + Vec2{radius, 0}));
    EXPECT_FALSE(rules::in_territory(city.state, home + Vec2{radius + 0.1, 0}));
    // The offset {-3, 4} is exactly 5 long and the edge still counts; {-4, 4} is about 5.66 long.
    EXPECT_TRUE(rules::in_territory(city.state, {97, 104}));
    EXPECT_FALSE(rules::in_territory(city.state, {96, 104}));
}
