#include <cstdio>
#include <cstdlib>
#include <exception>

#include "base/file_lock.h"
#include "content/races.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "net/session.h"
#include "screens/dev/stand_in.h"
#include "screens/dev/words/dev_view.h"
#include "screens/dev/words/pictures.h"

namespace {

SessionRules session_rules(const DevWords& words) {
    const KingdomRules& kingdom = data().game.kingdom;
    SessionRules rules;
    rules.host.name = kingdom.host;
    rules.host.server_key = kingdom.server_key;
    rules.folder = folders::data();
    rules.stand_port = static_cast<int>(words.real("local"));
    if (const char* const key = std::getenv("SESSION_KEY")) rules.stand_key = key;
    rules.name = words.text("name");
    if (words.has("kingdom")) {
        const auto race = std::ranges::find(names_of<Race>, words.text("kingdom"));
        if (race != names_of<Race>.end()) rules.comes_as = static_cast<Race>(race - names_of<Race>.begin());
        if (rules.name.empty()) rules.name = "Проверка";
    }
    const auto take = [&](const char* word, double& value) {
        if (words.real(word) > 0) value = words.real(word);
    };
    take("worldwait", rules.world_wait);
    take("pingidle", rules.ping_idle);
    take("pingbps", rules.bytes_per_second);
    take("pingwait", rules.ping_wait);
    return rules;
}

/// Plays until the window is closed, or the pictures that the words ask for are taken.
void play(const DevWords& words, Net* net) {
    const bool shows = !words.has("shot");
    const std::string save = folders::data() + "save.json";
    // Whoever says only that goes on with his own game, which is saved.
    const bool is_own = words.has("offline");
    std::optional<files::Lock> own_save;
    if (is_own && !own_save.emplace(save)) {
        constexpr const char* RUNS = "Игра уже запущена: закройте её, прежде чем начать снова.";
        show_notice("Tarvelia", RUNS);
        throw std::runtime_error(RUNS);
    }
    App app({.title = "Tarvelia", .display = shows});
    MainScreen screen(app, {.save = save,
                            .words = is_own || (net && !words.has("stand")) ? DevWords() : words,
                            .audio = shows ? Audio::Output::DEVICE : Audio::Output::NONE,
                            .net = net});
    const Task<> demo = dev::change_view(words, screen);
    if (shows)
        app.run();
    else
        dev::take_pictures(words, app, screen.clock);
}

}  // namespace

int main(int count, char** arguments) {
    try {
        std::span given(arguments + 1, arguments + count);
        // Asked before any server starts: whether these words play alone.
        const bool only_asks = !given.empty() && std::string_view(given.front()) == "--alone";
        if (only_asks) given = given.subspan(1);
        const DevWords words(given);
        if (only_asks) return words.play_alone() ? 0 : 1;
        use_data(Data::load("data"));
        if (words.has("stand")) {
            StandIn stand_in;
            play(words, &stand_in);
        } else if (words.play_alone()) {
            play(words, nullptr);
        } else {
            constexpr double SHARE_OF_A_FRAME = 0.002;
            Wire wire;
            PlayerSession session(wire, session_rules(words));
            const Connection passed = frames::passed().connect([&](double) {
                wire.poll(SHARE_OF_A_FRAME);
                session.pass();
            });
            play(words, &session);
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
