#include "screens/shell/main_screen.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/frames.h"
#include "game/new_game.h"
#include "kit/ui.h"
#include "screens/dev/dev_game.h"
#include "screens/windows/list.h"

namespace {

/// A shift of the clock that nobody notices. A game under a shifted clock is not saved.
constexpr double UNSAVED = 0.001;
/// The finger that closed a window may still be down.
constexpr double BLOCKED_AFTER_WINDOW = 0.4;

/// Nobody could read the save, but it is all that is left of the player's game. A move needs no room on the
/// disk, and where not even that is allowed nothing will be written over it either.
void set_aside(const std::string& save) {
    try {
        files::move(save, save + ".bad");
    } catch (const files::Error& error) {
        logs::warning("{}", error.what());
    }
}

}  // namespace

MainScreen::MainScreen(App& app, const Options& options)
    : controls(app.controls),
      pulse(game, SaveFile(options.save)),
      audio(options.audio),
      sound(audio, controls),
      city(app.canvas, controls, game, sound, *this),
      hud(controls.add_layer(2)),
      strip(hud),
      windows(controls, shell),
      popup(controls, shell),
      toasts(controls) {
    UI::set_canvas(&app.canvas);
    controls.set_theme(UI::make_theme());
    controls.world = [this](const InputEvent& event) { city.take(event); };
    sound.logs_effects = options.words.text("soundlog") == "1";

    start_game(options);
    last_levels = game.buildings;
    city.setup();
    city.set_active(true);
    strip.refresh(game);
    if (options.words.has("citycut")) city.apply_cut(text::split(options.words.text("citycut"), "+"));

    connections.push_back(game.changed.connect([this] { changed = true; }));
    connections.push_back(
        game.sound.connect([this](std::string_view name) { sound.play(std::string(name)); }));
    connections.push_back(game.toast.connect([this](const std::string& text) { toasts.show(text); }));
    connections.push_back(frames::passed().connect([this](double seconds) { pass(seconds); }));
    connections.push_back(app.closing.connect([this] { pulse.pause(); }));
    connections.push_back(app.paused.connect([this] { pulse.pause(); }));
    connections.push_back(app.resumed.connect([this] { pulse.resume(); }));
}

MainScreen::~MainScreen() {
    controls.world = nullptr;
    hud.remove();
}

void MainScreen::start_game(const Options& options) {
    const DevWords& words = options.words;
    if (!words.empty()) clock.set_offset(UNSAVED);
    const bool loaded = !words.has("fresh") && SaveFile(options.save).load(game);
    if (!loaded && words.empty() && files::exists(options.save)) set_aside(options.save);
    dev::choose_game(words, game);
    if (!game.has_game()) new_game(game, Race::humans);
    dev::change_game(words, game);
}

void MainScreen::pass(double seconds) {
    pulse.update(seconds);
    if (std::exchange(changed, false)) show_changes();
    if (windows.is_open() || !city.active()) return;
    for (const auto& [key, level] : game.buildings)
        if (level > std::exchange(last_levels[key], level)) city.celebrate(key, level);
}

void MainScreen::show_changes() {
    strip.refresh(game);
    city.refresh();
}

void MainScreen::open_building(BuildingId key) { windows.open(window::building, key); }

bool MainScreen::covered() const {
    return windows.is_open() || popup.shown() || frames::now() < windows.closed_at() + BLOCKED_AFTER_WINDOW;
}
