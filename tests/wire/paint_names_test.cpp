#include "wire/paint_names.h"

#include <gtest/gtest.h>

TEST(PaintNames, allow_what_a_manifest_may_list) {
    for (const char* const name : {"occ.bin", "t_0_0.ctex", "o_12_345.s3tc.ctex", "overview.ctex",
                                   "splat_macro.ctex", "splat_dirt.s3tc.ctex"})
        EXPECT_TRUE(paint::is_file(name)) << name;
    for (const char* const name : {"", ".ctex", "OCC.bin", "occ.bin.ctex", "t_-1_0.ctex", "t_1.ctex",
                                   "t_1_.ctex", "t__1.ctex", "t_1_2_3.ctex", "t_1_2.png", "t_1_2.ctex.ctex",
                                   "t_1_2.s3tc", "splat_.ctex", "splat.ctex", "../keys.env", "t_../1_1.ctex"})
        EXPECT_FALSE(paint::is_file(name)) << name;
    EXPECT_TRUE(paint::is_geo("0a9f"));
    for (const char* const geo : {"", "0A", "..", "0g", "a/b"}) EXPECT_FALSE(paint::is_geo(geo)) << geo;
}
