/*
 * Makes scenes out of words: one for each staging state and one for each opener, and finds a scene
 * by its name. `saying` does the work when a scene runs: it starts the player, runs frames until
 * he has obeyed, then waits.
 */
#include "screens/dev/scenes.h"
#include "screens/dev/words/deeds.h"

namespace {

constexpr double APPEARS = 1.2;

/// A newcomer's game, as these words change it. Whoever plays in a kingdom has to come there first.
std::function<void(dev::Stage&)> saying(std::vector<std::string> words, double seconds = APPEARS) {
    return [words = std::move(words), seconds](dev::Stage& stage) {
        dev::Player& player = stage.alone(words);
        while (!player.has_obeyed()) player.app.frame(0.02);
        player.wait(seconds);
    };
}

}  // namespace

dev::Scenes dev::word_scenes() {
    Scenes scenes;
    for (const staging::State& state : staging::states())
        scenes.push_back({"state_" + std::string(state.name), saying({"setup=" + std::string(state.name)})});
    for (const std::string_view name : openers()) {
        // "event" thus waits 5 + 1.2 = 6.2 s, the others 1.2 s.
        constexpr double COMES_AFTER = 5;
        const bool reads = name == "report" || name == "reports";
        scenes.push_back(
            {"open_" + std::string(name),
             saying({reads ? "setup=defeat_mana" : "setup=column", "wounded=50", "open=" + std::string(name)},
                    name == "event" ? COMES_AFTER + APPEARS : APPEARS)});
    }
    return scenes;
}

// The first scene of that name is taken; an unknown name gives `nullopt`.
std::optional<dev::Scene> dev::scene_called(std::string_view name) {
    for (Scene& scene : all_scenes())
        if (scene.name == name) return std::move(scene);
    return std::nullopt;
}
