#include <gtest/gtest.h>

#include "base/digest.h"
#include "base/files.h"
#include "base/json_reader.h"
#include "kingdom/kingdom.h"
#include "kingdom/painted_land.h"
#include "tests/kingdom/tables.h"

// A change of the forest's rules or of the map's shape asks for new paint: README.md tells how.
TEST(ShippedLand, fits_the_small_map) {
    const std::string folder = "assets/paint/";
    PaintedLand land;
    ASSERT_FALSE(json::parse(files::read(folder + "manifest.json"), land));
    const Kingdom kingdom(4242, Kingdom::SIZE, 2);
    ASSERT_TRUE(kingdom.forest());
    EXPECT_TRUE(land.fits(kingdom));
    EXPECT_EQ(files::list(folder).size(), land.files.size() + 1);
    for (const auto& [name, file] : land.files)
        EXPECT_EQ(digest::hex(digest::md5(files::read(folder + name))), file.md5) << name;
}
