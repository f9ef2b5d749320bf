#include <gtest/gtest.h>

#include <filesystem>
#include <stdexcept>

#include "base/digest.h"
#include "base/files.h"
#include "base/json_reader.h"
#include "kingdom/land_cover.h"
#include "kingdom/settled_kingdom.h"
#include "paint/kingdom_painter.h"
#include "tests/base/temporary_folder.h"
#include "tests/kingdom/tables.h"

namespace {

PaintedLand read(const std::string& folder) {
    PaintedLand land;
    const auto trouble = json::parse(files::read(folder + "/manifest.json"), land);
    EXPECT_FALSE(trouble);
    return land;
}

TEST(KingdomPainter, leaves_a_whole_set_that_fits_its_kingdom_only) {
    const TemporaryFolder folder;
    const Kingdom kingdom(4217, 1200, 2);
    paint::paint_kingdom(kingdom, {.folder = folder.path, .around = Vec2{406, 781}});
    const std::vector<std::string> made = files::list(folder.path);
    ASSERT_EQ(made.size(), 1);
    const std::string set = folder.path + '/' + made[0];
    const PaintedLand land = read(set);
    EXPECT_EQ(land.geo, made[0]);
    EXPECT_EQ(land.bridges_in_ground.size(), 20);
    EXPECT_TRUE(land.gates_in_ground.empty());

    EXPECT_EQ(files::list(set).size(), land.files.size() + 1);
    for (const auto& [name, file] : land.files) {
        const std::string bytes = files::read(set + '/' + name);
        EXPECT_EQ(bytes.size(), file.bytes) << name;
        EXPECT_EQ(digest::hex(digest::md5(bytes)), file.md5) << name;
    }
    ASSERT_TRUE(land.files.contains("t_10_19.ctex"));
    EXPECT_FALSE(land_cover::read(files::read(set + "/occ.bin"), 10, 19).empty());

    EXPECT_TRUE(land.fits(kingdom));
    EXPECT_FALSE(land.fits(Kingdom(4218, 1200, 2)));
    PaintedLand other = land;
    other.fmask = "95302ac72b05";
    EXPECT_FALSE(other.fits(kingdom)) << "another forest";
}

// A tile that is taken up gives the land the same as one that is painted again, and the same as the one that
// comes with the game: where that differs, README.md tells how it is painted anew.
TEST(KingdomPainter, goes_on_where_it_was_stopped) {
    const TemporaryFolder folder, other;
    const SettledKingdom life(4242, Kingdom::SIZE, 2);
    const Kingdom& kingdom = life.kingdom;
    const auto stop = [](int done, int all) {
        if (done == all) throw std::runtime_error("stopped");
    };
    EXPECT_THROW(paint::paint_kingdom(kingdom, {.folder = folder.path, .tell = stop}), std::runtime_error);
    const std::string set = files::list(folder.path).at(0), first = folder.path + '/' + set,
                      second = other.path + '/' + set;
    EXPECT_FALSE(files::exists(first + "/manifest.json")) << "half a land passes for a whole one";
    std::filesystem::copy(first, second);
    for (const char* const tile : {"/t_0_0", "/t_3_3", "/t_5_5"}) {
        ASSERT_TRUE(files::remove(second + tile + ".json"));
        files::remove(second + tile + ".ctex");
    }
    const auto time = [&] { return std::filesystem::last_write_time(first + "/t_3_3.ctex"); };
    const auto painted_at = time();

    for (const std::string& path : {folder.path, other.path}) paint::paint_kingdom(kingdom, {.folder = path});
    EXPECT_EQ(time(), painted_at) << "a finished tile was painted again";
    EXPECT_EQ(files::list(first), files::list(second));
    EXPECT_EQ(files::read(first + "/manifest.json"), files::read(second + "/manifest.json"));
    EXPECT_EQ(files::read(first + "/manifest.json"), files::read("assets/paint/manifest.json"));
}

}  // namespace
