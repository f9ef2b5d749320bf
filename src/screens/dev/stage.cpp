#include "screens/dev/stage.h"

dev::Player& dev::Stage::start(const MainScreen::Options& options) {
    playing.reset();
    return playing.emplace(app, options);
}

dev::Player& dev::Stage::alone(const std::vector<std::string>& words) {
    return start({.words = DevWords(words), .audio = Audio::Output::NONE});
}

dev::Player& dev::Stage::come() { return start({.audio = Audio::Output::NONE, .net = &kingdom}); }

dev::Player& dev::Stage::settle(Race race) {
    Player& player = come();
    player.press("start_btn");
    player.type("login", "hero_1");
    player.type("password", "12345678");
    player.press("main_btn");
    player.wait(1);
    player.press("choose_" + std::string(name_of(race)));
    player.press("play");
    player.wait(2);
    return player;
}
