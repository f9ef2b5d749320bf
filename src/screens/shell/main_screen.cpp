/*
 * Ties the game to the screens that show it. The constructor connects the signals of game, net,
 * frames and app, then starts either a network session or the offline game; both lead to
 * start_game() or, after a lost connection, to resume_game(). From then on pass() drives each
 * frame, and take() sends input to the city or the map, whichever `world` names. Changes in the
 * game raise a flag that pass() turns into one refresh.
 */
#include "screens/shell/main_screen.h"

#include "base/files.h"
#include "base/format.h"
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
// In seconds. A first press at 10.0 arms until 12.0: a second at 11.9 quits, one at 12.0 arms
// again.
constexpr double BACK_TWICE_WITHIN = 2;

/// Nobody could read the save, but it is all that is left of the player's game. A move needs no room on the
/// disk, and where not even that is allowed nothing will be written over it either.
void set_aside(const std::string& save) {
    try {
        files::move(save, save + ".bad");
    } catch (const files::Error& error) {
        logs::warning("{}", error.what());
    }
}

std::string greeting(const GameState& game) {
    if (game.map_id == MapName::war)
        return "Земли раздора · война королевств: берите святилища, укрепляйте гарнизоны";
    return text::filled("Королевство «Тарвелия» · правителей на карте %d · вы — %s",
                        game.kingdom->objects.of(ObjectKind::player).size(), game.pname);
}

}  // namespace

MainScreen::MainScreen(App& app, const Options& options)
    : app(app),
      pulse(game, SaveFile(options.save)),
      audio(options.audio),
      sound(audio, app.controls),
      shell{game, options.net ? *options.net : alone, windows, toasts, popup, sound},
      city(app.canvas, app.controls, game, sound, *this),
      hud(app.controls.add_layer(2)),
      strip(hud),
      windows(app.controls, shell),
      popup(app.controls, shell),
      toasts(app.controls),
      session(app.controls, shell) {
    UI::set_canvas(&app.canvas);
    app.controls.set_theme(UI::make_theme());
    // Receives input for the world behind the interface. The lambda holds `this`, so the
    // destructor has to take it out again.
    app.controls.world = [this](const InputEvent& event) { take(event); };
    sound.logs_effects = options.words.text("soundlog") == "1";

    session.on_hide_game = [this] { hide_game(); };
    session.on_new_game = [this](Race race) {
        new_game(game, race);
        start_game();
    };
    // Just a flag: however often the game changes within a frame, pass() redraws once.
    connections.push_back(game.changed.connect([this] { changed = true; }));
    connections.push_back(game.toast.connect([this](const Toast& toast) { toasts.show(toast); }));
    connections.push_back(
        game.sound.connect([this](std::string_view name) { sound.play(std::string(name)); }));
    connections.push_back(shell.net.entered.connect([this] { enter_kingdom(); }));
    connections.push_back(frames::passed().connect([this](double seconds) { pass(seconds); }));
    connections.push_back(app.closing.connect([this] { pulse.pause(); }));
    connections.push_back(app.paused.connect([this] { pulse.pause(); }));
    connections.push_back(app.resumed.connect([this] { pulse.resume(); }));

    // Nothing of the game is shown until start_game() turns it on, since there may be no game yet:
    // the session or the choice of a race comes first.
    hide_game();
    shell.net.attach(game);
    if (shell.net.online())
        session.start();
    else
        start_alone(options);
}

MainScreen::~MainScreen() {
    app.controls.world = nullptr;
    // The layer belongs to app.controls and is held here by reference, so it doesn't go with the
    // members by itself.
    hud.remove();
}

// Into the game, and out of it.

void MainScreen::start_alone(const Options& options) {
    const DevWords& words = options.words;
    // Has to come before the game is loaded or made, so that the whole run counts as one that
    // isn't saved.
    if (!words.empty()) clock.set_offset(UNSAVED);
    const bool loaded = !words.has("fresh") && SaveFile(options.save).load(game);
    // A failed load alone is no reason to move the file. With dev words such as "fresh" it may not
    // have been read at all, and it has to stay where it is.
    if (!loaded && words.empty() && files::exists(options.save)) set_aside(options.save);
    dev::choose_game(words, game);
    // Without a game the start waits: the session calls on_new_game once a race is chosen, and the
    // dev changes below are skipped.
    if (!game.has_game()) return session.choose_race();
    dev::change_game(words, game);
    start_game();
    if (words.has("citycut")) city.apply_cut(text::split(words.text("citycut"), "+"));
}

/// After a lost connection the player goes on where he was. Whoever was away, or comes as somebody else,
/// begins in his city.
void MainScreen::enter_kingdom() {
    const bool newcomer = session.take_newcomer();
    const std::string key = text::filled("%s|%s|%d", game.uid.text(), name_of(game.map_id), game.world_seed);
    // The exchange stands first in the condition so that the new key is stored even for a
    // newcomer; behind `!newcomer` it would be skipped, and the next reconnection would compare
    // with an old key. The key joins player, map and world seed, so a change of one of them means
    // a fresh start.
    const bool resumes = std::exchange(entered_key, key) == key && !newcomer && !session.hide_game();
    session.leave();
    if (resumes) return resume_game();
    start_game();
    toasts.show(greeting(game));
}

void MainScreen::start_game() {
    // Taken before the first frame, or pass() would celebrate buildings that stood there already.
    last_levels = game.buildings;
    hud.set_visible(true);
    map.setup();
    city.setup();
    show_screen(World::city);
    show_changes();
}

void MainScreen::resume_game() {
    // Read before city.setup() and put back after it, so the player keeps his view whatever
    // setup() does to the camera. last_levels is left alone here: what was finished during the
    // break is still celebrated.
    const Camera place = city.camera();
    map.resume();
    city.setup();
    city.set_camera(place);
    show_screen(world);
    show_changes();
}

void MainScreen::hide_game() {
    hud.set_visible(false);
    city.set_active(false);
    map.set_active(false);
}

void MainScreen::show_screen(World shown) {
    world = shown;
    popup.hide();
    city.set_active(world == World::city);
    map.set_active(world == World::map);
    if (world == World::city) map.deselect();
}

// What happens while it runs.

void MainScreen::pass(double seconds) {
    pulse.update(seconds);
    // The flag is cleared before the refresh, so a change made during it is shown in the next
    // frame. pulse.update() runs earlier, so what it changes is shown in this one.
    if (std::exchange(changed, false)) show_changes();
    if (windows.is_open() || !city.active()) return;
    // Held back while a window is open or the city is hidden. If a building goes from 4 to 5
    // behind a window, last_levels keeps 4; the first frame after closing finds 5 > 4, celebrates
    // and stores 5. A level that falls is stored without a celebration.
    for (const auto& [key, level] : game.buildings)
        if (level > std::exchange(last_levels[key], level)) city.celebrate(key, level);
}

void MainScreen::show_changes() {
    // A change can be signalled before a race is chosen, when there is nothing to show.
    if (!game.has_game()) return;
    strip.refresh(game);
    city.refresh();
}

void MainScreen::take(const InputEvent& event) {
    if (event.kind == InputEvent::Kind::BACK)
        go_back();
    else if (world == World::map)
        map.take(event);
    else
        city.take(event);
}

// One press undoes one step, from the top down: popup, window, map. In the bare city it takes two
// presses to leave.
void MainScreen::go_back() {
    if (popup.shown()) return popup.hide();
    if (windows.is_open()) return windows.close();
    if (world == World::map) return show_screen(World::city);
    if (frames::now() < back_armed_until) {
        pulse.pause();
        return app.quit();
    }
    back_armed_until = frames::now() + BACK_TWICE_WITHIN;
    toasts.show("Нажмите «Назад» ещё раз, чтобы выйти");
}

void MainScreen::open_building(BuildingId key) { windows.open(window::building, key); }

bool MainScreen::covered() const {
    // A window closed at 10.0 still covers the city until 10.4.
    return windows.is_open() || popup.shown() || frames::now() < windows.closed_at() + BLOCKED_AFTER_WINDOW;
}
