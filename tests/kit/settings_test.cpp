/*
 * Checks how settings are read from and written to the file. Each case starts with own_settings,
 * which replaces the file, so nothing stored by a former case is left to be read.
 */
#include "kit/settings.h"

#include <gtest/gtest.h>

#include "tests/kit/own_settings.h"

TEST(Settings, begin_with_their_defaults) {
    own_settings();
    EXPECT_FALSE(settings::get(settings::MUTED));
    EXPECT_EQ(settings::get(settings::EDGE_PAD), 24);
    EXPECT_TRUE(settings::get(settings::CHAPTER_CITY_OPEN));
    EXPECT_EQ(settings::quality(settings::load()), "auto");
}

TEST(Settings, change_only_their_own_key) {
    own_settings("[sound]\nmuted=true\n[video]\nquality=\"mid\"\n");
    // Two writes in a row: the second must keep the first, and both must keep the keys they don't
    // touch, even in another section.
    settings::set(settings::EDGE_PAD, 48.0);
    settings::set(settings::STAY, true);
    EXPECT_EQ(settings::get(settings::EDGE_PAD), 48);
    EXPECT_TRUE(settings::get(settings::STAY));
    EXPECT_TRUE(settings::get(settings::MUTED));
    EXPECT_EQ(settings::quality(settings::load()), "mid");
}

TEST(Settings, tell_the_quality_of_older_files) {
    // An explicit quality outranks the older keys, and of those fx_low outranks sharp.
    const std::pair<const char*, const char*> cases[] = {{"sharp=true", "high"},
                                                         {"fx_low=true", "low"},
                                                         {"sharp=true\nfx_low=true", "low"},
                                                         {"quality=\"auto\"\nsharp=true", "auto"}};
    for (const auto& [keys, wanted] : cases) {
        own_settings(std::string("[video]\n") + keys + "\n");
        EXPECT_EQ(settings::quality(settings::load()), wanted) << keys;
    }
}
