#include <fmt/core.h>

#include <cstdlib>

#include "engine/device.h"
#include "screens/dev/picture_memory.h"
#include "tests/screens/player.h"

namespace {

/// Ends the program, with 0 when a city with its windows takes less than 80 MB, and the map less than 100,
/// plain or painted.
[[noreturn]] void look_around_on_a_small_phone() {
    use_data(Data::load("data"));
    device().system = "Android";
    device().memory = std::int64_t{2} << 30;
    App& app = session_app();
    app.window.resize(1600, 720);
    dev::Stage stage(app, true);
    const dev::PictureMemory city = dev::city_memory(stage, Race::humans), map = dev::map_memory(stage),
                             painted = dev::painted_memory(stage);
    fmt::print(stderr, "city {} ({}), map {} ({}), painted {} ({})\n", city.bytes, city.moment, map.bytes,
               map.moment, painted.bytes, painted.moment);
    std::_Exit(city.bytes < 80'000'000 && std::max(map.bytes, painted.bytes) < 100'000'000 ? 0 : 1);
}

}  // namespace

// Phones with 2 GB are still in many hands, and their graphics chip takes its part of that. In a program of
// its own, where no other test has read pictures before.
TEST(PictureMemory, fits_a_small_phone) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(look_around_on_a_small_phone(), testing::ExitedWithCode(0), "city .* map");
}
