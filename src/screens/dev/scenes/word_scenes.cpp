#include "screens/dev/scenes.h"
#include "screens/dev/words/deeds.h"

namespace {

constexpr double APPEARS = 1.2;

/// A newcomer's game, as these words change it.
std::function<void(dev::Stage&)> saying(std::vector<std::string> words) {
    return [words = std::move(words)](dev::Stage& stage) { stage.alone(words).wait(APPEARS); };
}

}  // namespace

dev::Scenes dev::word_scenes() {
    Scenes scenes;
    for (const staging::State& state : staging::states())
        scenes.push_back({"state_" + std::string(state.name), saying({"setup=" + std::string(state.name)})});
    for (const std::string_view name : openers()) {
        const bool reads = name == "report" || name == "reports";
        scenes.push_back({"open_" + std::string(name), saying({reads ? "setup=defeat_mana" : "setup=column",
                                                               "wounded=50", "open=" + std::string(name)})});
    }
    return scenes;
}

std::optional<dev::Scene> dev::scene_called(std::string_view name) {
    for (Scene& scene : all_scenes())
        if (scene.name == name) return std::move(scene);
    return std::nullopt;
}
