#include "screens/dev/stage.h"

#include "engine/device.h"
#include "screens/dev/words/word.h"

dev::Player& dev::Stage::start(Net* net, const std::vector<std::string>& words) {
    device().keyboard_height = 0;  // the one before may have shown it
    options.net = net;
    options.audio = Audio::Output::NONE;
    options.watched = watched_;
    options.tells_story = tells_story;
    playing_.reset();
    return playing_.emplace(app_, options, DevWords(words));
}

dev::Player& dev::Stage::alone(const std::vector<std::string>& words) {
    if (!need_others(DevWords(words))) return start(nullptr, words);
    // Before `start`: the client must find its account signed in when it connects.
    kingdom.invite(DevWords(words));
    return start(&kingdom, words);
}

dev::Player& dev::Stage::come() { return start(&kingdom, {}); }

dev::Player& dev::Stage::sign_up(Race race) {
    Player& player = come();
    player.press("start_btn");
    player.type("login", "hero_1");
    player.type("password", "12345678");
    player.press("main_btn");
    player.wait(1);
    player.press("choose_" + std::string(name_of(race)));
    player.press("play");
    return player;
}

dev::Player& dev::Stage::settle(Race race) {
    Player& player = sign_up(race);
    player.wait(2);
    if (watched_) {
        player.wait_for_pictures();  // before them nobody gets in
        player.wait(0.1);
    }
    return player;
}
