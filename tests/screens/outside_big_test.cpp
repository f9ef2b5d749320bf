#include <gtest/gtest.h>

#include <cstdlib>

/// A player who knows nothing of the program but its window and a folder.
TEST(Outside, somebody_builds_and_fights) { EXPECT_EQ(std::system("tests/screens/play_from_outside"), 0); }
