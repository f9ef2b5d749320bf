#include <fmt/core.h>

#include <cstdlib>

#include "engine/device.h"
#include "screens/dev/picture_memory.h"
#include "tests/screens/player.h"

namespace {

/// Ends the program, with 0 when a city with its windows takes less than 80 MB, and the map after it less
/// than 100.
[[noreturn]] void look_around_on_a_small_phone(dev::PictureMemory (*look_at_map)(dev::Stage&)) {
    use_data(Data::load("data"));
    device().system = "Android";
    device().memory = std::int64_t{2} << 30;
    App& app = session_app();
    app.window.resize(1600, 720);
    dev::Stage stage(app, true);
    const dev::PictureMemory city = dev::city_memory(stage, Race::humans), map = look_at_map(stage);
    fmt::print(stderr, "city {} ({}), map {} ({})\n", city.bytes, city.moment, map.bytes, map.moment);
    std::_Exit(city.bytes < 80'000'000 && map.bytes < 100'000'000 ? 0 : 1);
}

/// Phones with 2 GB are still in many hands, and their graphics chip takes its part of that. In a program of
/// its own, where no other test has read pictures before.
void expect_room(dev::PictureMemory (*look_at_map)(dev::Stage&)) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(look_around_on_a_small_phone(look_at_map), testing::ExitedWithCode(0), "city .* map");
}

}  // namespace

TEST(PictureMemory, fits_a_small_phone) { expect_room(dev::map_memory); }
TEST(PictureMemory, fits_a_small_phone_on_painted_ground) { expect_room(dev::painted_memory); }
