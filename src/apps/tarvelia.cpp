#include <cstdio>
#include <cstdlib>
#include <exception>

#include "base/file_lock.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "net/session.h"
#include "screens/dev/outside/outside.h"
#include "screens/dev/scenes.h"
#include "screens/dev/words/word.h"

namespace {

SessionRules session_rules(const DevWords& words) {
    const KingdomRules& kingdom = data().game.kingdom;
    SessionRules rules;
    rules.host.name = kingdom.host;
    rules.host.server_key = kingdom.server_key;
    rules.folder = folders::data();
    if (const char* const key = std::getenv("SESSION_KEY")) rules.stand_key = key;
    dev::act(words, rules);
    return rules;
}

/// Until the window is closed, or the words have nothing more to do. Answers the program's status.
int run(App& app, dev::Player& player, bool is_seen) {
    constexpr double FRAME = 0.05;
    const dev::Outside outside(app, player.screen);
    if (is_seen) {
        player.let_time_pass();
        app.run();
    }
    // Time goes with the frames, so that nobody has to wait for them.
    while (!is_seen && !player.has_ended && !player.has_obeyed()) {
        player.screen.clock.freeze(player.screen.clock.now() + FRAME);
        app.frame(FRAME);
    }
    return player.has_lost_picture ? 1 : 0;
}

int play(const DevWords& words, Net* net) {
    const bool shows = !words.has("shot") && !words.has("hierbench") && !words.has("fieldbench");
    const MainScreen::Options options{.save = folders::data() + "save.json",
                                      .audio = shows ? Audio::Output::DEVICE : Audio::Output::NONE,
                                      .net = net,
                                      .tells_story = dev::tell_story(words),
                                      .paint = folders::data() + "paint/"};
    std::optional<files::Lock> own_save;
    if (!net && !dev::change_game(words) && !own_save.emplace(options.save)) {
        constexpr const char* RUNS = "Игра уже запущена: закройте её, прежде чем начать снова.";
        show_notice("Tarvelia", RUNS);
        throw std::runtime_error(RUNS);
    }
    App app({.title = "Tarvelia", .display = shows});
    if (words.empty()) {
        MainScreen screen(app, options);
        const dev::Outside outside(app, screen);
        app.run();
        return 0;
    }
    if (const auto scene = dev::scene_called(words.text("setup"))) {
        dev::Stage stage(app, true);
        scene->stage(stage);
        stage.player().obey(words);
        return run(app, stage.player(), shows);
    }
    dev::Player player(app, options, words, dev::Player::Free());
    return run(app, player, shows || net);
}

}  // namespace

int main(int count, char** arguments) {
    try {
        std::span given(arguments + 1, arguments + count);
        const std::string_view asked = given.empty() ? "" : given.front();
        if (asked == "--words") {
            for (const dev::Word& word : dev::all_words())
                std::printf("%-10s %s\n", std::string(word.name).c_str(), std::string(word.tells).c_str());
            std::printf("\nsetup= knows");
            for (const std::string_view moment : dev::moments())
                std::printf(" %s", std::string(moment).c_str());
            std::printf(", and what draw_screens draws\n");
            return 0;
        }
        // Asked before any server starts: whether none is needed here.
        const bool only_asks = asked == "--alone";
        if (only_asks) given = given.subspan(1);
        const DevWords words = given.empty() ? dev::words_from_outside(!only_asks) : DevWords(given);
        use_data(Data::load("data"));
        if (only_asks) {
            const KingdomHost host{.name = data().game.kingdom.host};
            return dev::play_alone(words) || (!host.is_here() && !words.has("local")) ? 0 : 1;
        }
        if (dev::need_others(words)) {
            StandIn stand_in;
            if (!words.has("stand")) stand_in.invite(words);
            return play(words, &stand_in);
        }
        if (dev::play_alone(words)) return play(words, nullptr);
        constexpr double SHARE_OF_A_FRAME = 0.002;
        Wire wire;
        PlayerSession session(wire, session_rules(words));
        const Connection passed = frames::passed().connect([&](double) {
            wire.poll(SHARE_OF_A_FRAME);
            session.pass();
        });
        return play(words, &session);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
