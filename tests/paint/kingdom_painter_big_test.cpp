#include <gtest/gtest.h>

#include "base/digest.h"
#include "base/files.h"
#include "base/json_reader.h"
#include "kingdom/kingdom.h"
#include "kingdom/land_cover.h"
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

TEST(KingdomPainter, LeavesAWholeSetThatFitsItsKingdomOnly) {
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

}  // namespace
