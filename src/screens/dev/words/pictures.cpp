/*
 * Saves pictures of the screen, either at the seconds listed in `shots` or once after `wait`, and
 * then ends the program. take_pictures() sets the times, take() waits until no texture is on its
 * way, and keep_picture() writes the file.
 */
#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/frames.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"

namespace {

constexpr int FRAMES_BEFORE = 20;  ///< until everything has found its place

Task<> take(dev::Player& player, std::string file) {
    while (Texture::any_loading() || Texture::any_arriving()) co_await frames::next();
    co_await frames::drawn();
    dev::keep_picture(player, file);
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

// An empty name is thrown and caught within this same function, like a failed save, so callers
// such as visit_places() go on; has_lost_picture keeps the failure.
void dev::keep_picture(Player& player, const std::string& file) try {
    if (file.empty()) throw files::Error("shot", "it needs the name of a file");
    player.app.canvas.picture().save_png(file);
} catch (const files::Error& error) {
    logs::error("there is no picture: {}", error.what());
    player.has_lost_picture = true;
}

Task<> dev::take_pictures(Player& player, Said said) {
    const double start = frames::now();
    const Said moments{said.all, "shots"};
    const std::vector<std::string> seconds = moments.list();
    for (const std::string& second : seconds) {
        // Moments count from `start`, not from the last picture: with "1,5", if the first is done
        // at 1.4, the wait is 3.6 seconds.
        co_await frames::after(start + moments.number(second) - frames::now());
        if (said.all.has("shotmap")) {
            auto looking = look_out(player);
            co_await std::move(looking);
        }
        auto taking = take(player, said.text() + "_" + second + ".png");
        co_await std::move(taking);
    }
    if (seconds.empty()) {
        co_await frames::after(said.real("wait", 0));
        for (int i = 0; i < FRAMES_BEFORE; ++i) co_await frames::next();
        auto taking = take(player, said.text());
        co_await std::move(taking);
    }
    while (said.all.has("panquit") && player.is_panning) co_await frames::next();
    player.end();
}
