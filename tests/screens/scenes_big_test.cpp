#include "base/log.h"
#include "screens/dev/scenes.h"
#include "tests/screens/player.h"

namespace {

constexpr int PARTS = 8;  ///< for as many processes

class Scenes : public testing::TestWithParam<int> {};

/// Whatever a scene looks for is there, and whatever it opens stands.
TEST_P(Scenes, each_can_be_staged) {
    use_data(Data::load("data"));
    const int width = session_app().window.width(), height = session_app().window.height();
    session_app().window.resize(160, 90);  // nobody looks: the fewer pixels, the faster
    std::string faults;
    logs::set_sink([&](logs::Level level, std::string_view line) {
        if (level >= logs::Level::warning) (faults += line) += '\n';
    });
    int number = 0;
    for (const dev::Scene& scene : dev::all_scenes()) {
        if (number++ % PARTS != GetParam()) continue;
        faults.clear();
        dev::Stage stage(session_app());
        EXPECT_NO_THROW(scene.stage(stage)) << scene.name;
        EXPECT_EQ(faults, "") << scene.name;
    }
    logs::set_sink({});
    session_app().window.resize(width, height);
}
INSTANTIATE_TEST_SUITE_P(, Scenes, testing::Range(0, PARTS));

}  // namespace
