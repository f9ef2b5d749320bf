#include "screens/dev/words/approach_demo.h"

#include <gtest/gtest.h>

#include "screens/dev/stage.h"
#include "tests/screens/player.h"

namespace {

TEST(approach_demo, shows_the_end_of_a_way) {
    EXPECT_EQ(dev::squeeze(5, 6, 1000).start, 1000) << "all of a short one";
    EXPECT_EQ(dev::squeeze(14, 6, 1000).start, 994);
    EXPECT_EQ(dev::squeeze(500, 6, 1000).start, 1006 - 120) << "but nobody comes from too far";
    EXPECT_EQ(dev::squeeze(14, 6, 1000).arrive, 1006);
}

TEST(approach_demo, plays_every_scene) {
    use_data(Data::load("data"));
    testing::internal::CaptureStdout();
    dev::Stage stage(session_app());
    dev::Player& player = stage.alone({"race=humans", "setup=approach"});
    player.wait(70, 0.5);
    const std::string log = testing::internal::GetCapturedStdout();
    for (const char* const title :
         {"Атака справа", "Атака слева", "Атака сверху", "Сбор на тролля", "Сбор ресурсов", "end"})
        EXPECT_NE(log.find("TRACE scene=" + std::string(title)), log.npos) << title;
    EXPECT_TRUE(player.reads("1.6 · проверка подхода окончена"));
}

}  // namespace
