#include <gtest/gtest.h>

#include <filesystem>

#include "content/data.h"
#include "witness/shared_kingdom.h"

namespace {

/// For what the clients keep.
struct Folder {
    std::string path = std::filesystem::temp_directory_path() / "witness_XXXXXX";
    Folder() { mkdtemp(path.data()); }
    ~Folder() { std::filesystem::remove_all(path); }
};

}  // namespace

/// Six hours of players who come and go on bad lines and with odd devices, while the server ends once and
/// comes back.
TEST(SharedKingdom, tells_its_players_what_has_happened) {
    use_data(Data::load("data"));
    const Folder folder;
    SharedKingdom kingdom({.seed = 11, .players = 12, .hours = 6, .restarts = 1, .folder = folder.path});
    kingdom.play();
    EXPECT_EQ(kingdom.findings.faults(), 0) << kingdom.findings.text();
    const auto orders = kingdom.orders();
    for (const char* const order :
         {"? rename", "? set_alliance", "? rally_start", "? rally_join", "? gate_reinforce", "? gate_back",
          "? war move", "? war reinforce", "? report", "? profile", "send_march", "retreat", "use_speedup",
          "summon"})
        EXPECT_TRUE(orders.contains(order) && orders.at(order).accepted > 0) << order << " was never tried";
}

TEST(SharedKingdom, is_played_again_by_its_seed) {
    use_data(Data::load("data"));
    const auto play = [] {
        const Folder folder;
        SharedKingdom kingdom({.seed = 3, .players = 5, .hours = 1, .restarts = 1, .folder = folder.path});
        kingdom.play();
        return kingdom.digest();
    };
    EXPECT_EQ(play(), play());
}
