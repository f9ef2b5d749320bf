/*
 * Cuts the city, shows the map or starts the approach as the words ask, but only in an offline
 * game that has begun; otherwise the task is empty.
 */
#include "screens/dev/words/dev_view.h"

#include "base/text.h"
#include "screens/dev/words/approach_demo.h"

Task<> dev::change_view(const DevWords& words, MainScreen& screen) {
    Shell& shell = screen.parts();
    if (shell.net.online() || !screen.game.has_game()) return {};
    if (words.has("citycut")) screen.city_view().apply_cut(text::split(words.text("citycut"), "+"));
    if (words.text("screen") == "map") screen.show_screen(View::map);
    if (words.text("setup") != "approach") return {};
    return approach_demo(shell, shell.hud, words.text("trace") == "1");
}
