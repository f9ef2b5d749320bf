#include <regex>

#include "staging/dev_words.h"
#include "tests/together/newcomer.h"

namespace {

/// In a real kingdom, with orders under way.
TEST(Words, a_client_leaves_and_comes_back) {
    Newcomer anna;
    anna.arrive();
    testing::internal::CaptureStdout();
    anna.player.obey(DevWords(std::vector<std::string>{"relogin"}));
    anna.wait_until([&] { return anna.player.has_obeyed(); });
    EXPECT_TRUE(std::regex_match(testing::internal::GetCapturedStdout(),
                                 std::regex("relogin 1: вошёл за \\d+ мс\nrelogin 2: вошёл за \\d+ мс\n")));
}

}  // namespace
