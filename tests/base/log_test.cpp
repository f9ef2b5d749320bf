/*
 * Collects lines through a replaced sink and checks which levels reach it and that line breaks and
 * control characters in arguments become spaces; level and sink are global, so both are set again.
 */
#include "base/log.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

TEST(Logs, write_from_the_wished_level_on) {
    std::vector<std::string> lines;
    logs::set_sink([&](logs::Level, std::string_view line) { lines.emplace_back(line); });
    logs::debug("unseen {}", 1);
    logs::info("вход: {}", "Ир\n2030-01-01 error fake\x1B[2J");
    logs::set_level(logs::Level::error);
    logs::warning("unseen");
    logs::error("{} of {}", 2, std::string("2"));
    logs::set_level(logs::Level::info);
    logs::set_sink({});
    EXPECT_EQ(lines, (std::vector<std::string>{"вход: Ир 2030-01-01 error fake [2J", "2 of 2"}));
}

}  // namespace
