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
#include "screens/shell/errand.h"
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
    : app_(app),
      is_watched_(options.watched),
      tells_story_(options.tells_story),
      pulse_(game, SaveFile(options.save)),
      audio_(options.audio),
      sound_(audio_, app.controls),
      painted_({.folder = options.paint}),
      hud_layer_(app.controls.add_layer(2)),
      hud_root_(hud_layer_.add<HudRoot>(app.canvas)),
      shell_{game,     options.net ? *options.net : alone_,
             windows_, toasts_,
             popup_,   sound_,
             quality_, hud_root_,
             map_,     hud_,
             outlook_, chat_},
      quality_(app.canvas),
      pacing_(app),
      city_(app.canvas, app.controls, game, sound_, *this),
      map_(app.canvas, game, *this),
      outlook_(shell_, city_),
      windows_(app.controls, shell_),
      chat_(app.controls, shell_),
      popup_(app.controls, shell_),
      toasts_(app.controls, shell_),
      session_(app.controls, shell_),
      hud_(hud_layer_, shell_),
      freeze_(app.canvas, app.controls, hud_layer_),
      explanations_(app.controls, shell_),
      cards_(shell_),
      replay_bar_(app.controls, shell_, map_) {
    log_tables();
    UI::set_canvas(&app.canvas);
    app.controls.set_theme(UI::make_theme());
    quality_.set_gfx(Quality::gfx_level(), false);
    map_.set_fx_low(quality_.fx_low());
    listen(options);
    if (is_watched_) {
        windows_.on_appear = [this](WindowFrame& frame) {
            freeze_.cover(frame);
            frame.pop_in();
        };
        hud_.on_cover = [this](Control& splash) { freeze_.cover(splash); };
        chat_.on_cover = [this](Control& panel) { freeze_.hide_behind(panel); };
    }

    hud_root_.add<Minimap>(map_, [this] { return hud_.has_room_for_map(); }).set_position({20, 270});

    hide_game();
    shell_.net.attach(game, clock);
    if (shell_.net.online())
        session_.start();
    else
        start_alone(options);
    if (is_watched_ && !game.has_game() && !shell_.net.has_session()) reading_ = read_land();
}

MainScreen::~MainScreen() {
    app_.controls.world = nullptr;
    app_.controls.hook = nullptr;
    hud_layer_.remove();
}

void MainScreen::listen(const Options& options) {
    Controls& controls = app_.controls;
    controls.world = [this](const InputEvent& event) { take(event); };
    controls.hook = [this](const InputEvent& event) {
        if (event.pointer()) pacing_.touched();
        explanations_.take(event);
        return false;
    };
    for (Control* const area : {&hud_layer_, &windows_.screen(), &popup_.screen()})
        explanations_.cover(*area);
    popup_.on_beside = [this](Vec2 at) { hud_.tap_army(at); };
    windows_.on_beside = [this](Vec2 at) { press_below(at); };
    freeze_.on_freeze = [this](bool frozen) {
        // What stands on city and map makes room for the HUD.
        if (!frozen && game.has_game()) hud_.pass();
        outlook_.freeze(frozen);
    };
    toasts_.keep_below(*hud_root_.find("items_btn"));
    for (Control* const banner : hud_.banners()) toasts_.keep_below(*banner);
    toasts_.leave_out(
        [this](const Toast& toast) { return toast.about == Toast::About::raid && hud_.tells_of_raid(); });
    toasts_.fight_is_open = [this] { return hud_.watches_wall(); };
    cards_.show_card = [this](const Report& report) { hud_.show_card(report); };
    toasts_.leave_out([this](const Toast& toast) {
        // Its own card tells it, and how the fight ends.
        return toast.about == Toast::About::reward &&
               (windows_.shows(window::summon) || arena::layer(app_.controls));
    });
    session_.on_hide_game = [this] { hide_game(); };
    session_.on_new_game = [this, land = options.land](Race race) {
        new_game(game, race, land);
        opening_ = open_game("");
    };

    const auto hear = [this](auto& signal, auto receiver) {
        connections_.push_back(signal.connect(std::move(receiver)));
    };
    hear(game.changed, [this] { changed_ = true; });
    hear(game.toast, [this](const Toast& toast) { toasts_.show(toast); });
    hear(game.sound, [this](std::string_view name) { sound_.play(std::string(name)); });
    hear(session_.trouble_changed, [this] { hud_.tell_trouble(session_.trouble()); });
    hear(shell_.net.city_moved, [this](Vec2 from) { map_.play_move(from); });
    hear(shell_.net.kicked, [this](Net::Kick) { plays_elsewhere_ = true; });
    hear(shell_.net.entered, [this] {
        plays_elsewhere_ = false;
        enter_kingdom();
    });
    hear(frames::passed(), [this](double seconds) { pass(seconds); });
    hear(controls.resized, [this] { hud_root_.fit(); });
    hear(app_.closing, [this] { pulse_.pause(); });
    hear(app_.paused, [this] { pulse_.pause(); });
    hear(app_.resumed, [this] {
        if (!plays_elsewhere_) pulse_.resume();
    });
    holding_ = hold_clock();
}

// Into the game, and out of it.

void MainScreen::start_alone(const Options& options) {
    if (options.prepare) clock.set_offset(UNSAVED);
    const bool loaded = pulse_.load();
    if (options.prepare)
        options.prepare(game);
    else if (!loaded && files::exists(options.save))
        set_aside(options.save);
    if (!game.has_game()) return session_.choose_race();
    start_game();
}

/// After a lost connection the player goes on where he was. Whoever was away, or comes as somebody else,
/// begins in his city.
void MainScreen::enter_kingdom() {
    const std::optional<WorldMessage::Paint> paint = shell_.net.paint();
    painted_.open(paint ? paint->geo : "", paint ? paint->url : "");
    const std::string key = text::filled("%s|%s|%d|%d", game.uid.text(), name_of(game.map_id),
                                         game.world_seed, game.kingdom->size());
    const bool resumes = std::exchange(entered_key_, key) == key && !session_.hides_game();
    if (!resumes) {
        // The land that it still shows is gone, and opening the game can take a while.
        if (map_.shown_land()) map_.setup();
        opening_ = open_game(greeting(game));
        return;
    }
    session_.leave();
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
    while (is_watched_ && (Texture::any_loading() || Texture::any_arriving())) co_await frames::next();
    session_.leave();
    start_game();
    toasts_.show(greeting);
    if (session_.take_newcomer() && tells_story_) hud_.tell_story();
}

void MainScreen::start_game() {
    last_levels_ = game.buildings;
    hud_layer_.set_visible(true);
    hud_.start();
    map_.setup();
    city_.setup();
    show_screen(View::city);
    show_changes();
}

void MainScreen::resume_game() {
    map_.resume();
    outlook_.resume();
    show_changes();
}

void MainScreen::hide_game() {
    opening_.end();
    chat_.close();
    arena::close(app_.controls);
    in_arena_ = false;
    hud_layer_.set_visible(false);
    outlook_.hide();
}

// What happens while it runs.

/// A frame shows one moment: nothing ends between two looks at it.
Task<> MainScreen::hold_clock() {
    for (;;) {
        co_await frames::next();
        clock.hold();
        co_await frames::ended();
        clock.go_on();
    }
}

void MainScreen::pass(double seconds) {
    if (!plays_elsewhere_) pulse_.update(seconds);
    const double start = clocks::steady();
    painted_.pass();
    profile::add("paint.pass", start);
    pacing_.update(outlook_.on_map() && !quality_.fx_low());
    app_.controls.halo = just_closed() ? 0 : UI::dp(HALO);
    if (std::exchange(changed_, false)) show_changes();
    if (!game.has_game()) return;
    make_room_for_arena();
    celebrate();
    hud_.pass();
    if (!session_.interrupts()) hud_.show_town_hall_when_free();
    set_music(seconds);
}

void MainScreen::celebrate() {
    if (windows_.is_open() || !city_.active()) return;
    for (const auto& [key, level] : game.buildings)
        if (level > std::exchange(last_levels_[key], level)) city_.celebrate(key, level);
}

void MainScreen::make_room_for_arena() {
    Control* const fight = arena::layer(app_.controls);
    const bool is_there = fight != nullptr;
    if (std::exchange(in_arena_, is_there) == is_there) return;
    hud_layer_.set_visible(!fight);
    if (fight && is_watched_) freeze_.cover(*fight);
}

void MainScreen::set_music(double seconds) {
    const bool battle = outlook_.in_battle();
    sound_.set_theme(battle || in_arena_           ? "battle"
                     : outlook_.on_city()          ? "city"
                     : game.map_id == MapName::war ? "war"
                                                   : "map");
    since_hit_ = battle ? since_hit_ + seconds : 0;
    if (since_hit_ < HIT_EVERY) return;
    since_hit_ = 0;
    if (const std::string hit = hit_sound(game); !hit.empty()) sound_.play(hit, HIT_DB);
}

void MainScreen::show_changes() {
    if (!game.has_game()) return;
    hud_.refresh();
    city_.refresh();
}

void MainScreen::take(const InputEvent& event) {
    if (event.kind == InputEvent::Kind::BACK)
        go_back();
    else if (outlook_.on_map())
        map_.take(event);
    else
        city_.take(event);
}

/// A splash takes it for a tap. Otherwise it closes what is on top, and at last the client.
void MainScreen::go_back() {
    const Vec2 middle = app_.canvas.size() / 2;
    Control* top = app_.controls.at(middle);
    while (top && top->parent()) top = top->parent();
    if (top && top->has_tag("splash")) {
        app_.controls.handle(InputEvent::press(middle));
        return app_.controls.handle(InputEvent::release(middle));
    }
    if (!session_.interrupts() && !session_.hides_game()) {
        if (in_arena_) return arena::go_on(app_.controls);
        if (popup_.shown()) return popup_.hide();
        if (chat_.is_open()) return chat_.close();
        if (windows_.is_open()) return windows_.close();
        if (outlook_.on_map()) return show_screen(View::city);
    }
    if (frames::now() < back_armed_until_) {
        pulse_.pause();
        return app_.quit();
    }
    back_armed_until_ = frames::now() + BACK_TWICE_WITHIN;
    const char* const warning = "Нажмите «Назад» ещё раз, чтобы выйти";
    if (session_.interrupts())
        session_.warn(warning);
    else
        toasts_.show(warning);
}

/// A tap beside a window closes it, and opens the section that the player meant.
void MainScreen::press_below(Vec2 point) {
    Control* const sections = hud_root_.find("nav_bottom");
    if (!sections) return;
    for (Button* const button : sections->all<Button>())
        if (button->shown() && button->enabled() && button->on_canvas().contains(point))
            return button->press();
}

void MainScreen::open_building(BuildingId key) { windows_.open(window::building, key); }

void MainScreen::open_object(Id object, std::vector<Id> selected) {
    windows_.open(window::object, object, selected);
}

void MainScreen::open_march(const MarchTarget& target, MarchKind kind, Vec2 cell) {
    windows_.open(window::march, target, kind, cell);
}

void MainScreen::open_scout(Vec2 cell) { windows_.open(window::scout, cell); }

void MainScreen::take_land(ObjectKind kind, Vec2 cell) {
    const auto ask = [](Net& net, Toasts& toasts, ObjectKind kind, Vec2 cell) -> Task<> {
        auto asked =
            net.ask(kind == ObjectKind::afort ? request::place_fort : request::place_flag, cell.x, cell.y);
        const Reply answer = co_await std::move(asked);
        tell_answer(toasts, answer);
    };
    windows_.screen().tasks().add(ask(shell_.net, toasts_, kind, cell));
}

void MainScreen::ask(Vec2 at, std::string head, std::vector<Choice> choices,
                     std::unique_ptr<Control> prices) {
    Popup::Question question{.at = at, .head = std::move(head), .extra = std::move(prices)};
    for (Choice& choice : choices)
        question.choices.push_back({std::move(choice.text), std::move(choice.run), std::move(choice.style)});
    popup_.show(std::move(question));
}

bool MainScreen::just_closed() const { return frames::now() < windows_.closed_at() + BLOCKED_AFTER_WINDOW; }

std::optional<Rect> MainScreen::hud_part(std::string_view name) const {
    const Control* const part = hud_root_.find(name);
    return part && part->shown() ? std::optional(part->on_canvas()) : std::nullopt;
}

bool MainScreen::covered() const {
    return windows_.is_open() || chat_.is_open() || popup_.shown() || just_closed();
}
