#include "screens/main/main_screen.h"

#include <random>

#include "base/files.h"
#include "base/format.h"
#include "base/log.h"
#include "base/profile.h"
#include "base/text.h"
#include "content/buildings.h"
#include "content/heroes.h"
#include "engine/frames.h"
#include "game/new_game.h"
#include "kingdom/kingdom.h"
#include "kit/ui.h"
#include "screens/city/pictures.h"
#include "screens/kingdom/minimap.h"
#include "screens/windows/alliance/errand.h"
#include "screens/windows/army/list.h"
#include "screens/windows/city/list.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/season/arena_replay.h"

namespace {

/// A shift of the clock that nobody notices. A game under a shifted clock is not saved.
constexpr double UNSAVED = 0.001;
/// The finger that closed a window may still be down.
constexpr double BLOCKED_AFTER_WINDOW = 0.4;
constexpr double BACK_TWICE_WITHIN = 2;
/// What a finger has to meet at least, in dp.
constexpr double HALO = 48;
constexpr double HIT_EVERY = 1.5, HIT_DB = -6;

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

bool is_fighting(const March& march) {
    return march.phase == MarchPhase::fight || march.phase == MarchPhase::fight_join;
}

/// The blow of some troops that fight now; "" when there are none.
std::string hit_sound(const GameState& game) {
    static std::minstd_rand random;
    std::vector<TroopType> types;
    for (const March& march : game.marches)
        if (is_fighting(march))
            for (const auto& [troop, count] : march.troops) types.push_back(troop.type);
    if (types.empty()) return "";
    const TroopType type = types[std::uniform_int_distribution<std::size_t>(0, types.size() - 1)(random)];
    return "hit_" + std::string(name_of(type == TroopType::siege ? TroopType::infantry : type));
}

void log_tables() {
    const Data& tables = data();
    logs::info(
        "{}", text::filled("Тарвелия · рас: %d · зданий: %d · родов войск: %d · героев: %d", RACE_KEYS.size(),
                           tables.buildings.size(), TROOP_TYPES.size(), tables.heroes.size()));
}

}  // namespace

MainScreen::MainScreen(App& app, const Options& options)
    : app(app),
      is_watched(options.watched),
      tells_story(options.tells_story),
      pulse(game, SaveFile(options.save)),
      audio(options.audio),
      sound(audio, app.controls),
      painted({.folder = options.paint}),
      hud_layer(app.controls.add_layer(2)),
      hud_root(hud_layer.add<HudRoot>(app.canvas)),
      shell{game,    options.net ? *options.net : alone,
            windows, toasts,
            popup,   sound,
            quality, hud_root,
            map,     hud,
            outlook, chat},
      quality(app.canvas),
      pacing(app),
      city(app.canvas, app.controls, game, sound, *this),
      map(app.canvas, game, *this),
      outlook(shell, city),
      windows(app.controls, shell),
      chat(app.controls, shell),
      popup(app.controls, shell),
      toasts(app.controls, shell),
      session(app.controls, shell),
      hud(hud_layer, shell),
      freeze(app.canvas, app.controls, hud_layer),
      explanations(app.controls, shell),
      cards(shell),
      replay_bar(app.controls, shell, map) {
    log_tables();
    UI::set_canvas(&app.canvas);
    app.controls.set_theme(UI::make_theme());
    quality.set_gfx(Quality::gfx_level(), false);
    map.set_fx_low(quality.fx_low());
    listen(options);
    if (is_watched) {
        windows.on_appear = [this](WindowFrame& frame) {
            freeze.cover(frame);
            frame.pop_in();
        };
        hud.on_cover = [this](Control& splash) { freeze.cover(splash); };
        chat.on_cover = [this](Control& panel) { freeze.hide_behind(panel); };
    }

    hud_root.add<Minimap>(map, [this] { return hud.has_room_for_map(); }).set_position({20, 270});

    hide_game();
    shell.net.attach(game, clock);
    if (shell.net.online())
        session.start();
    else
        start_alone(options);
    if (is_watched && !game.has_game() && !shell.net.has_session()) reading = read_land();
}

MainScreen::~MainScreen() {
    app.controls.world = nullptr;
    app.controls.hook = nullptr;
    hud_layer.remove();
}

void MainScreen::listen(const Options& options) {
    Controls& controls = app.controls;
    controls.world = [this](const InputEvent& event) { take(event); };
    controls.hook = [this](const InputEvent& event) {
        if (event.pointer()) pacing.touched();
        explanations.take(event);
        return false;
    };
    for (Control* const area : {&hud_layer, &windows.screen(), &popup.screen()}) explanations.cover(*area);
    popup.on_beside = [this](Vec2 at) { hud.tap_army(at); };
    windows.on_beside = [this](Vec2 at) { press_below(at); };
    freeze.on_freeze = [this](bool frozen) { outlook.freeze(frozen); };
    toasts.keep_below(*hud_root.find("items_btn"));
    for (Control* const banner : hud.banners()) toasts.keep_below(*banner);
    toasts.leave_out(
        [this](const Toast& toast) { return toast.about == Toast::About::raid && hud.tells_of_raid(); });
    toasts.fight_is_open = [this] { return hud.watches_wall(); };
    cards.show_card = [this](const Report& report) { hud.show_card(report); };
    toasts.leave_out([this](const Toast& toast) {
        // Its own card tells it, and how the fight ends.
        return toast.about == Toast::About::reward &&
               (windows.shows(window::summon) || arena::layer(app.controls));
    });
    session.on_hide_game = [this] { hide_game(); };
    session.on_new_game = [this, land = options.land](Race race) {
        new_game(game, race, land);
        opening = open_game("");
    };

    const auto hear = [this](auto& signal, auto receiver) {
        connections.push_back(signal.connect(std::move(receiver)));
    };
    hear(game.changed, [this] { changed = true; });
    hear(game.toast, [this](const Toast& toast) { toasts.show(toast); });
    hear(game.sound, [this](std::string_view name) { sound.play(std::string(name)); });
    hear(session.trouble_changed, [this] { hud.tell_trouble(session.trouble()); });
    hear(shell.net.city_moved, [this](Vec2 from) { map.play_move(from); });
    hear(shell.net.entered, [this] { enter_kingdom(); });
    hear(frames::passed(), [this](double seconds) { pass(seconds); });
    hear(controls.resized, [this] { hud_root.fit(); });
    hear(app.closing, [this] { pulse.pause(); });
    hear(app.paused, [this] { pulse.pause(); });
    hear(app.resumed, [this] { pulse.resume(); });
}

// Into the game, and out of it.

void MainScreen::start_alone(const Options& options) {
    if (options.prepare) clock.set_offset(UNSAVED);
    const bool loaded = pulse.load();
    if (options.prepare)
        options.prepare(game);
    else if (!loaded && files::exists(options.save))
        set_aside(options.save);
    if (!game.has_game()) return session.choose_race();
    start_game();
}

/// After a lost connection the player goes on where he was. Whoever was away, or comes as somebody else,
/// begins in his city.
void MainScreen::enter_kingdom() {
    const std::optional<WorldMessage::Paint> paint = shell.net.paint();
    painted.open(paint ? paint->geo : "", paint ? paint->url : "");
    const std::string key = text::filled("%s|%s|%d", game.uid.text(), name_of(game.map_id), game.world_seed);
    const bool resumes = std::exchange(entered_key, key) == key && !session.hides_game();
    if (!resumes) {
        opening = open_game(greeting(game));
        return;
    }
    session.leave();
    resume_game();
}

/// Behind the first screen of a newcomer, as soon as he sees that.
Task<> MainScreen::read_land() {
    co_await frames::drawn();
    const double start = clocks::steady();
    co_await frames::drawn();
    MapView::read_ahead();
    while (Texture::any_loading() || Texture::any_arriving()) co_await frames::next();
    logs::info("{}", text::filled("Z-002: сцена игры загружена фоном за %d мс после первого экрана (аккаунт "
                                  "или народ)",
                                  math::to_int(1000 * (clocks::steady() - start))));
}

/// The screen that is still shown goes on moving while the pictures of city and land are read.
Task<> MainScreen::open_game(std::string greeting) {
    city::read_ahead(game.race);
    MapView::read_ahead();
    while (is_watched && (Texture::any_loading() || Texture::any_arriving())) co_await frames::next();
    session.leave();
    start_game();
    toasts.show(greeting);
    if (session.take_newcomer() && tells_story) hud.tell_story();
}

void MainScreen::start_game() {
    last_levels = game.buildings;
    hud_layer.set_visible(true);
    hud.start();
    map.setup();
    city.setup();
    show_screen(View::city);
    show_changes();
}

void MainScreen::resume_game() {
    map.resume();
    outlook.resume();
    show_changes();
}

void MainScreen::hide_game() {
    opening.end();
    chat.close();
    arena::close(app.controls);
    in_arena = false;
    hud_layer.set_visible(false);
    outlook.hide();
}

// What happens while it runs.

void MainScreen::pass(double seconds) {
    // Else the player plays on at another device, and this one could only guess how.
    if (shell.net.state() != Net::State::kicked) pulse.update(seconds);
    const double start = clocks::steady();
    painted.pass();
    profile::add("paint.pass", start);
    pacing.update(outlook.on_map() && !quality.fx_low());
    app.controls.halo = just_closed() ? 0 : UI::dp(HALO);
    if (std::exchange(changed, false)) show_changes();
    if (!game.has_game()) return;
    make_room_for_arena();
    celebrate();
    hud.pass();
    if (!session.interrupts()) hud.show_town_hall_when_free();
    set_music(seconds);
}

void MainScreen::celebrate() {
    if (windows.is_open() || !city.active()) return;
    for (const auto& [key, level] : game.buildings)
        if (level > std::exchange(last_levels[key], level)) city.celebrate(key, level);
}

void MainScreen::make_room_for_arena() {
    Control* const fight = arena::layer(app.controls);
    const bool is_there = fight != nullptr;
    if (std::exchange(in_arena, is_there) == is_there) return;
    hud_layer.set_visible(!fight);
    if (fight && is_watched) freeze.cover(*fight);
}

void MainScreen::set_music(double seconds) {
    const bool battle = outlook.in_battle();
    sound.set_theme(battle || in_arena            ? "battle"
                    : outlook.on_city()           ? "city"
                    : game.map_id == MapName::war ? "war"
                                                  : "map");
    since_hit = battle ? since_hit + seconds : 0;
    if (since_hit < HIT_EVERY) return;
    since_hit = 0;
    if (const std::string hit = hit_sound(game); !hit.empty()) sound.play(hit, HIT_DB);
}

void MainScreen::show_changes() {
    if (!game.has_game()) return;
    hud.refresh();
    city.refresh();
}

void MainScreen::take(const InputEvent& event) {
    if (event.kind == InputEvent::Kind::BACK)
        go_back();
    else if (outlook.on_map())
        map.take(event);
    else
        city.take(event);
}

/// A splash takes it for a tap. Otherwise it closes what is on top, and at last the client.
void MainScreen::go_back() {
    const Vec2 middle = app.canvas.size() / 2;
    Control* top = app.controls.at(middle);
    while (top && top->parent()) top = top->parent();
    if (top && top->has_tag("splash")) {
        app.controls.handle(InputEvent::press(middle));
        return app.controls.handle(InputEvent::release(middle));
    }
    if (!session.interrupts() && !session.hides_game()) {
        if (in_arena) return arena::go_on(app.controls);
        if (popup.shown()) return popup.hide();
        if (chat.is_open()) return chat.close();
        if (windows.is_open()) return windows.close();
        if (outlook.on_map()) return show_screen(View::city);
    }
    if (frames::now() < back_armed_until) {
        pulse.pause();
        return app.quit();
    }
    back_armed_until = frames::now() + BACK_TWICE_WITHIN;
    const char* const warning = "Нажмите «Назад» ещё раз, чтобы выйти";
    if (session.interrupts())
        session.warn(warning);
    else
        toasts.show(warning);
}

/// A tap beside a window closes it, and opens the section that the player meant.
void MainScreen::press_below(Vec2 point) {
    Control* const sections = hud_root.find("nav_bottom");
    if (!sections) return;
    for (Button* const button : sections->all<Button>())
        if (button->shown() && button->enabled() && button->on_canvas().contains(point))
            return button->press();
}

void MainScreen::open_building(BuildingId key) { windows.open(window::building, key); }

void MainScreen::open_object(Id object, std::vector<Id> selected) {
    windows.open(window::object, object, selected);
}

void MainScreen::open_march(const MarchTarget& target, MarchKind kind, Vec2 cell) {
    windows.open(window::march, target, kind, cell);
}

void MainScreen::open_scout(Vec2 cell) { windows.open(window::scout, cell); }

void MainScreen::take_land(ObjectKind kind, Vec2 cell) {
    const auto ask = [](Net& net, Toasts& toasts, ObjectKind kind, Vec2 cell) -> Task<> {
        auto asked =
            net.ask(kind == ObjectKind::afort ? request::place_fort : request::place_flag, cell.x, cell.y);
        const Reply answer = co_await std::move(asked);
        tell_answer(toasts, answer);
    };
    windows.screen().tasks().add(ask(shell.net, toasts, kind, cell));
}

void MainScreen::ask(Vec2 at, std::string head, std::vector<Choice> choices) {
    Popup::Question question{.at = at, .head = std::move(head)};
    for (Choice& choice : choices)
        question.choices.push_back({std::move(choice.text), std::move(choice.run), std::move(choice.style)});
    popup.show(std::move(question));
}

bool MainScreen::just_closed() const { return frames::now() < windows.closed_at() + BLOCKED_AFTER_WINDOW; }

std::optional<Rect> MainScreen::hud_part(std::string_view name) const {
    const Control* const part = hud_root.find(name);
    return part && part->shown() ? std::optional(part->on_canvas()) : std::nullopt;
}

bool MainScreen::covered() const {
    return windows.is_open() || chat.is_open() || popup.shown() || just_closed();
}
