#include "base/text.h"
#include "engine/frames.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"

namespace {

constexpr int FRAMES_BEFORE = 20;  ///< until everything has found its place

Task<> take(dev::Player& player, std::string file) {
    while (Texture::any_loading() || Texture::any_arriving()) co_await frames::next();
    co_await frames::drawn();
    player.app.canvas.picture().save_png(file);
}

/// The client shows the map, if it doesn't yet.
Task<> look_out(dev::Player& player) {
    constexpr double ARRIVES = 2;
    Shell& shell = player.screen.parts();
    if (shell.outlook.on_map() || !player.game().has_game()) co_return;
    shell.guide.focus_map(player.game().home_pos());
    co_await frames::after(ARRIVES);
}

}  // namespace

Task<> dev::take_pictures(Player& player, Said said) {
    const double start = frames::now();
    const std::vector<std::string> seconds = said.all.list("shots");
    for (const std::string& second : seconds) {
        co_await frames::after(start + std::strtod(second.c_str(), nullptr) - frames::now());
        if (said.all.has("shotmap")) {
            auto looking = look_out(player);
            co_await std::move(looking);
        }
        auto taking = take(player, said.text() + "_" + second + ".png");
        co_await std::move(taking);
    }
    if (seconds.empty()) {
        co_await frames::after(said.all.real("wait"));
        for (int i = 0; i < FRAMES_BEFORE; ++i) co_await frames::next();
        auto taking = take(player, said.text());
        co_await std::move(taking);
    }
    player.app.quit();
}
