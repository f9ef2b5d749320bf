#include <gtest/gtest.h>
#include <malloc.h>

#include "game/city/actions.h"
#include "game/city/resources.h"
#include "tests/screens/player.h"

namespace {

std::size_t used_memory() { return mallinfo2().uordblks; }

/// An hour as somebody plays it, who looks around, opens windows and collects.
TEST(city_hour, memory_does_not_grow) {
    use_data(Data::load("data"));
    const SaveFolder folder;
    Player player(folder.save());
    const auto play = [&player](int minutes) {
        for (int i = 0; i < minutes; ++i) {
            player.drag({800, 450}, {600 + i % 5 * 100.0, 400});
            player.tap({800, 450});
            if (player.seen("close")) player.press("close");
            for (const BuildingId key : rules::PROD) action::collect(player.game(), key);
            player.wait(58, 0.1);
            player.picture();
        }
    };
    play(10);
    const std::size_t before = used_memory();
    play(50);
    EXPECT_LT(used_memory(), before + 20'000);
}

}  // namespace
