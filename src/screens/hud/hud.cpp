#include "screens/hud/hud.h"

#include "base/format.h"
#include "content/game.h"
#include "engine/controls.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/defence/alarms.h"
#include "game/heroes/heroes.h"
#include "game/progress/guidance.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "net/net.h"
#include "screens/hud/minimap_place.h"
#include "screens/hud/recall.h"
#include "screens/hud/reward_flight.h"
#include "screens/hud/town_hall_splash.h"
#include "screens/shell/outlook.h"
#include "screens/shell/popup.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/window_layer.h"

namespace {

constexpr double REFRESH_EVERY = 0.5, QUEUES_EVERY = 0.25;  // seconds: much of it goes by the clock
constexpr int NOTICE_DEPTH = 10;
constexpr double GAP = 8, SIDE_TOP = 76, SIDE_RIGHT = 14;

/// Keeps the numbers readable over a bright sky.
void add_shade(Control& layer) {
    constexpr double HEIGHT = 110;
    Control& shade = layer.add<Control>();
    shade.place(Control::TOP, {0, 0, 0, HEIGHT});
    shade.set_drawing([](Item& item, Vec2 size) {
        const Colour dark = BLACK.with_alpha(0.55F);
        const Vec2 corners[] = {{0, 0}, {size.x, 0}, size, {0, 0}, size, {0, size.y}};
        const Colour colours[] = {dark, dark, CLEAR, dark, CLEAR, CLEAR};
        item.draw_triangles(corners, colours);
    });
    shade.move_to(0);
}

Column& add_side(Control& root) {
    Column& side = root.add<Column>(6);
    side.set_name("queue_box");
    side.place(Control::TOP_RIGHT, {-SIDE_RIGHT, SIDE_TOP, -SIDE_RIGHT, SIDE_TOP});
    side.set_growth(Align::END, Align::BEGIN);
    return side;
}

Label& add_trouble(Control& root) {
    constexpr double TOP = 70;
    Label& label = root.add(UI::outlined("", 24, Colour::hex("ffb04a")));
    label.set_name("trouble");
    label.place(Control::TOP_CENTER, {0, TOP, 0, TOP});
    label.set_growth(Align::CENTER, Align::BEGIN);
    label.set_visible(false);
    return label;
}

}  // namespace

Hud::Hud(Control& layer, Shell& shell)
    : shell_(shell),
      notices_(shell.hud.controls()->add_layer(NOTICE_DEPTH)),
      ruler_(shell.hud, shell),
      top_(shell.hud, shell),
      plaque_(shell.hud, shell),
      chapter_(shell.hud, shell),
      chip_(shell.hud, shell),
      builders_(shell.hud, shell),
      arrow_(shell.hud, shell, plaque_.box()),
      side_(add_side(shell.hud)),
      queues_(side_, shell, counts_),
      armies_(side_, shell, counts_),
      rookie_(shell.hud, shell),
      trouble_(add_trouble(shell.hud)),
      incoming_(shell.hud, shell),
      fire_(shell.hud, shell),
      view_switch_(shell.hud, shell),
      alarm_(layer, view_switch_.button(), shell),
      sections_(shell.hud, shell),
      chat_(shell.hud, shell),
      ring_(layer, shell),
      help_(layer, shell),
      wall_(notices_, shell),
      card_(notices_, shell),
      intro_(shell),
      invite_(shell),
      splashes_(shell) {
    add_shade(layer);
    arrow_.is_quiet = [this] { return intro_.shown(); };
    armies_.is_muted = [this](Id march) { return ring_.is_muted(march); };
    splashes_.on_cover = [this](Control& splash) { on_cover(splash); };
    connections_.push_back(shell.outlook.switched.connect([this] {
        queues_.forget();
        armies_.forget();
        refresh();
    }));
    connections_.push_back(shell.windows.switched.connect([this] { next_refresh_ = 0; }));
    connections_.push_back(shell.game.wall_fight.connect([this](const Report& fight) {
        card_.hide();
        wall_.show(fight);
        alarm_.horn();
        refresh_alarms();
    }));
    connections_.push_back(shell.hud.size_changed().connect([this] { arrange(); }));
}

Hud::~Hud() {
    notices_.remove();
    if (town_hall_splash_) town_hall_splash_->remove();
}

void Hud::start() {
    arrow_.reset();
    town_hall_ = new_town_hall_ = 0;
}

void Hud::pass() {
    // Much of it makes room for a fight.
    const bool was_calm = std::exchange(is_calm_, shell_.outlook.is_calm());
    if (frames::now() >= next_refresh_ || is_calm_ != was_calm) refresh();
    if (frames::now() >= next_queues_) refresh_queues();
    builders_.tick();
    if (shell_.outlook.on_city()) queues_.count_soldiers();
    arrow_.update();
    ring_.update();
    notices_.set_visible(shell_.hud.shown());
}

void Hud::refresh() {
    if (!shell_.game.has_game()) return;
    next_refresh_ = frames::now() + REFRESH_EVERY;
    const HudView& city = shown_.look(shell_.game, shell_.net.fights());
    is_held_ = city.held;
    look_at_town_hall();
    ruler_.refresh(city);
    top_.refresh(city);
    plaque_.refresh();
    plaque_.box().set_visible(shell_.outlook.is_calm());
    builders_.refresh();
    view_switch_.refresh();
    sections_.refresh();
    chat_.refresh();
    invite_.update();
    arrange();
    refresh_queues();
    refresh_alarms();
}

void Hud::refresh_alarms() {
    constexpr double BANNER_TOP = 80;
    const GameState& game = shell_.game;
    wall_.update();
    const std::vector<const OtherMarch*> hostile = rules::hostile_marches(game, shell_.net.others());
    alarm_.update(hostile, wall_.live());
    double top = trouble_.visible() ? trouble_.rect().bottom + GAP : BANNER_TOP;
    incoming_.update(hostile, wall_.live(), top);
    rookie_.refresh(!incoming_.box().visible(), rookie_corner());
    if (incoming_.box().visible()) top = incoming_.box().rect().bottom + GAP;
    if (wall_.live())
        top = std::max(
            top, shell_.hud.to_local(wall_.box()->on_canvas().center()).y + wall_.box()->size().y / 2 + GAP);
    const WallState& state = shown_.look(game, shell_.net.fights()).wall;
    fire_.update(rules::wall_view(state, rules::wall_max(game), game.sys_time()), top);
}

/// Beside the queues or armies; below words about the line that would run into it.
Vec2 Hud::rookie_corner() const {
    constexpr double RIGHT = 346, TOP = 76, BESIDE_SIDE = 16;
    const double right = std::max(RIGHT, SIDE_RIGHT + side_.size().x + BESIDE_SIDE);
    const bool meets =
        trouble_.visible() && trouble_.rect().right > shell_.hud.size().x - right - RookieButton::WIDTH;
    return {right, meets ? trouble_.rect().bottom : TOP};
}

void Hud::tell_trouble(const std::string& text) {
    trouble_.set_text(text);
    trouble_.set_visible(!text.empty());
    next_refresh_ = 0;
}

/// It grows a level at a time; whatever else it does is no work of the player.
void Hud::look_at_town_hall() {
    const int level = rules::building_level(shell_.game, rules::TOWN_HALL);
    if (town_hall_ > 0 && level == town_hall_ + 1) new_town_hall_ = level;
    town_hall_ = level;
}

/// Over the town hall's own window it is no disturbance.
void Hud::show_town_hall_when_free() {
    if (new_town_hall_ == 0 || shell_.popup.shown() || intro_.shown()) return;
    const std::string& own_title = data().building_name(rules::TOWN_HALL, shell_.game.race);
    if (shell_.windows.is_open() && shell_.windows.title() != own_title) return;
    town_hall_splash_ = show_town_hall(shell_, std::exchange(new_town_hall_, 0));
}

void Hud::show_card(const Report& report) {
    wall_.hide();
    card_.show(report);
}

bool Hud::tells_of_raid() const {
    const auto& raids = shell_.game.incoming;
    return raids.size() == 1 && !wall_.live() && !shell_.windows.is_open() &&
           static_cast<double>(raids.front().arrive) > shell_.game.sys_time();
}

/// They go by the clock: what ends, ends on the screen in that second.
void Hud::refresh_queues() {
    next_queues_ = frames::now() + QUEUES_EVERY;
    const double height = shell_.hud.size().y;
    if (shell_.outlook.on_map()) {
        armies_.refresh(sections_.row().rect().top - GAP - SIDE_TOP);
    } else {
        const double end = builders_.shown() ? builders_.top() : sections_.row().rect().top;
        queues_.refresh(std::min(end, height) - GAP - SIDE_TOP);
    }
    chip_.refresh();
}

void Hud::arrange() {
    constexpr double BELOW_PLAQUE = 4, CHIP_BELOW = 6;
    chat_.keep_left_of(shell_.hud.size().x - sections_.from_right());
    const bool has_plaque = plaque_.box().visible();
    const Rect task = plaque_.box().rect();
    chapter_.refresh(task.bottom + BELOW_PLAQUE, has_plaque);
    const Control& list = chapter_.area();
    const double above = list.visible() ? list.rect().bottom : task.bottom;
    chip_.place(has_plaque ? above + CHIP_BELOW : task.top, view_switch_.zoom_box().rect().top);

    arrange_map();

    constexpr double FROM_RIGHT = 18, FROM_BOTTOM = 128, BESIDE = 12;
    const Rect root = shell_.hud.on_canvas();
    Vec2 corner{root.right - FROM_RIGHT - BESIDE, root.bottom - FROM_BOTTOM};
    if (shell_.outlook.on_map() && chat_.box().shown())
        corner = {chat_.box().on_canvas().right, chat_.box().on_canvas().top - GAP};
    else if (builders_.shown())
        corner.x = root.left + builders_.place().left - BESIDE;
    help_.refresh(corner);
}

bool Hud::has_room_for_map() const {
    return shell_.outlook.on_map() && !chip_.is_open() && !chapter_.is_open();
}

void Hud::arrange_map() {
    Control* const minimap = shell_.hud.find("minimap");
    if (!minimap) return;
    const Control& tasks = chapter_.area();
    double above = plaque_.box().visible() ? plaque_.box().rect().bottom : 0;
    if (tasks.visible()) above = tasks.rect().bottom;
    if (const auto queues_at = chip_.area()) above = queues_at->bottom;
    minimap->set_position(minimap_place(minimap->size(), above, view_switch_.zoom_box().rect()));
}

// What windows ask for.

void Hud::show_screen(View view) { shell_.outlook.show(view); }

void Hud::focus_map(Vec2 cell) {
    if (!shell_.outlook.on_map()) shell_.outlook.show(View::map);
    shell_.map.center_on(cell);
}

void Hud::look_at_wall() {
    constexpr Vec2 FROM_HOME{0.5, -1};
    shell_.windows.close_all();
    focus_map(shell_.game.home_pos() + FROM_HOME);
    shell_.map.set_zoom_level(0);
    wall_.hide();
}

double Hud::shown_wounded() { return shown_.look(shell_.game, shell_.net.fights()).wounded; }

const QuestTask* Hud::current_quest() const { return rules::current_quest(shell_.game); }

void Hud::recall(std::vector<Id> marches, Vec2 at, bool always, Callback<void()> after) {
    recall_marches(shell_, std::move(marches), at, always, std::move(after));
}

void Hud::show_hero_splash(HeroId hero, Callback<void()> then) { splashes_.show_hero(hero, std::move(then)); }

void Hud::show_received(const Reward& reward, std::string why, std::string_view chest) {
    splashes_.show_received({reward_parts(shell_.game, reward), std::move(why), std::string(chest)},
                            [this, reward](Vec2 from) { fly_reward(reward, from, "reward"); });
}

/// A hero whom the player had already comes as shards, or as medals when he has all his stars.
void Hud::celebrate_chapter(const Reward& reward, std::string_view title, bool owned) {
    const RewardPart* const part = reward.find(RewardKind::hero);
    const HeroId hero = part ? rules::reward_hero_id(shell_.game, *part) : HeroId();
    Reward rest;
    for (const RewardPart& other : reward)
        if (other.kind != RewardKind::hero) rest.add(other);
    std::vector<ShownReward> shards;
    if (!hero.empty() && owned) {
        if (rules::hero_stars(shell_.game, hero) >= rules::hero_star_max(hero))
            rest.add(RewardKind::medal, rules::hero_dup_shards());
        else
            shards.push_back(shown_shards(hero, rules::hero_dup_shards()));
    }
    Splashes::Received received{
        reward_parts(shell_.game, rest),
        title.empty() ? "Глава пройдена" : text::filled("Глава пройдена: «%s»", title),
        {}};
    received.parts.insert(received.parts.end(), shards.begin(), shards.end());
    const auto show_rest = [this, received, rest] {
        splashes_.show_received(received, [this, rest](Vec2 from) { fly_reward(rest, from, "reward"); });
    };
    if (hero.empty() || owned) return show_rest();
    splashes_.show_hero(hero, show_rest);
}

void Hud::fly_reward(const Reward& reward, Vec2 from, std::string_view sound) {
    ::fly_reward(arrow_.overlay(), shell_.game, top_, reward, from);
    shell_.sound.play(std::string(sound));
}
