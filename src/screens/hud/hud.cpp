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
    constexpr double TOP = 70, HALF_WIDTH = 420;
    Label& label = root.add(UI::outlined("", 24, Colour::hex("ffb04a")));
    label.set_name("trouble");
    label.place(Control::TOP_CENTER, {-HALF_WIDTH, TOP, HALF_WIDTH, TOP});
    label.set_text_align(Align::CENTER, Align::CENTER);
    label.set_visible(false);
    return label;
}

}  // namespace

Hud::Hud(Control& layer, Shell& shell)
    : shell(shell),
      notices(shell.hud.controls()->add_layer(NOTICE_DEPTH)),
      ruler(shell.hud, shell),
      top(shell.hud, shell),
      plaque(shell.hud, shell),
      chapter(shell.hud, shell),
      chip(shell.hud, shell),
      builders(shell.hud, shell),
      arrow(shell.hud, shell, plaque.box()),
      side(add_side(shell.hud)),
      queues(side, shell, counts),
      armies(side, shell, counts),
      rookie(shell.hud, shell),
      trouble(add_trouble(shell.hud)),
      incoming(shell.hud, shell),
      fire(shell.hud, shell),
      view_switch(shell.hud, shell),
      alarm(layer, view_switch.button(), shell),
      sections(shell.hud, shell),
      chat(shell.hud, shell),
      ring(layer, shell),
      help(layer, shell),
      wall(notices, shell),
      card(notices, shell),
      intro(shell),
      invite(shell),
      splashes(shell) {
    add_shade(layer);
    arrow.is_quiet = [this] { return intro.shown(); };
    armies.is_muted = [this](Id march) { return ring.is_muted(march); };
    splashes.on_cover = [this](Control& splash) { on_cover(splash); };
    connections.push_back(shell.outlook.switched.connect([this] {
        queues.forget();
        armies.forget();
        refresh();
    }));
    connections.push_back(shell.windows.switched.connect([this] { next_refresh = 0; }));
    connections.push_back(shell.game.wall_fight.connect([this](const Report& fight) {
        card.hide();
        wall.show(fight);
        alarm.horn();
        refresh_alarms();
    }));
    connections.push_back(shell.hud.size_changed().connect([this] { arrange(); }));
}

Hud::~Hud() {
    notices.remove();
    if (town_hall_splash) town_hall_splash->remove();
}

void Hud::start() {
    arrow.reset();
    town_hall = new_town_hall = 0;
}

void Hud::pass() {
    // Much of it makes room for a fight.
    const bool was_calm = std::exchange(is_calm, shell.outlook.is_calm());
    if (frames::now() >= next_refresh || is_calm != was_calm) refresh();
    if (frames::now() >= next_queues) refresh_queues();
    builders.tick();
    if (shell.outlook.on_city()) queues.count_soldiers();
    arrow.update();
    ring.update();
    notices.set_visible(shell.hud.shown());
}

void Hud::refresh() {
    if (!shell.game.has_game()) return;
    next_refresh = frames::now() + REFRESH_EVERY;
    const HudView& city = shown.look(shell.game, shell.net.fights());
    is_held = city.held;
    look_at_town_hall();
    ruler.refresh(city);
    top.refresh(city);
    plaque.refresh();
    plaque.box().set_visible(shell.outlook.is_calm());
    builders.refresh();
    view_switch.refresh();
    sections.refresh();
    chat.refresh();
    invite.update();
    arrange();
    refresh_queues();
    refresh_alarms();
}

void Hud::refresh_alarms() {
    constexpr double BANNER_TOP = 80, ROOKIE_RIGHT = 346, BESIDE_SIDE = 16;
    const GameState& game = shell.game;
    wall.update();
    const std::vector<const OtherMarch*> hostile = rules::hostile_marches(game, shell.net.others());
    alarm.update(hostile, wall.live());
    double top = trouble.visible() ? trouble.rect().bottom + GAP : BANNER_TOP;
    incoming.update(hostile, wall.live(), top);
    rookie.refresh(!incoming.box().visible(),
                   std::max(ROOKIE_RIGHT, SIDE_RIGHT + side.size().x + BESIDE_SIDE));
    if (incoming.box().visible()) top = incoming.box().rect().bottom + GAP;
    if (wall.live())
        top = std::max(
            top, shell.hud.to_local(wall.box()->on_canvas().center()).y + wall.box()->size().y / 2 + GAP);
    const WallState& state = shown.look(game, shell.net.fights()).wall;
    fire.update(rules::wall_view(state, rules::wall_max(game), game.sys_time()), top);
}

void Hud::tell_trouble(const std::string& text) {
    trouble.set_text(text);
    trouble.set_visible(!text.empty());
    next_refresh = 0;
}

/// It grows a level at a time; whatever else it does is no work of the player.
void Hud::look_at_town_hall() {
    const int level = rules::building_level(shell.game, rules::TOWN_HALL);
    if (town_hall > 0 && level == town_hall + 1) new_town_hall = level;
    town_hall = level;
}

/// Over the town hall's own window it is no disturbance.
void Hud::show_town_hall_when_free() {
    if (new_town_hall == 0 || shell.popup.shown() || intro.shown()) return;
    const std::string& own_title = data().building_name(rules::TOWN_HALL, shell.game.race);
    if (shell.windows.is_open() && shell.windows.title() != own_title) return;
    town_hall_splash = show_town_hall(shell, std::exchange(new_town_hall, 0));
}

void Hud::show_card(const Report& report) {
    wall.hide();
    card.show(report);
}

bool Hud::tells_of_raid() const {
    const auto& raids = shell.game.incoming;
    return raids.size() == 1 && !wall.live() && !shell.windows.is_open() &&
           static_cast<double>(raids.front().arrive) > shell.game.sys_time();
}

/// They go by the clock: what ends, ends on the screen in that second.
void Hud::refresh_queues() {
    next_queues = frames::now() + QUEUES_EVERY;
    const double height = shell.hud.size().y;
    if (shell.outlook.on_map()) {
        armies.refresh(sections.row().rect().top - GAP - SIDE_TOP);
    } else {
        const double end = builders.shown() ? builders.top() : sections.row().rect().top;
        queues.refresh(std::min(end, height) - GAP - SIDE_TOP);
    }
    chip.refresh();
}

void Hud::arrange() {
    constexpr double BELOW_PLAQUE = 4, CHIP_BELOW = 6;
    chat.keep_left_of(shell.hud.size().x - sections.from_right());
    const bool has_plaque = plaque.box().visible();
    const Rect task = plaque.box().rect();
    chapter.refresh(task.bottom + BELOW_PLAQUE, has_plaque);
    const Control& list = chapter.area();
    const double above = list.visible() ? list.rect().bottom : task.bottom;
    chip.place(has_plaque ? above + CHIP_BELOW : task.top, view_switch.zoom_box().rect().top);

    arrange_map();

    constexpr double FROM_RIGHT = 18, FROM_BOTTOM = 128, BESIDE = 12;
    const Rect root = shell.hud.on_canvas();
    Vec2 corner{root.right - FROM_RIGHT - BESIDE, root.bottom - FROM_BOTTOM};
    if (shell.outlook.on_map() && chat.box().shown())
        corner = {chat.box().on_canvas().right, chat.box().on_canvas().top - GAP};
    else if (builders.shown())
        corner.x = root.left + builders.place().left - BESIDE;
    help.refresh(corner);
}

bool Hud::has_room_for_map() const { return shell.outlook.on_map() && !chip.is_open() && !chapter.is_open(); }

void Hud::arrange_map() {
    Control* const minimap = shell.hud.find("minimap");
    if (!minimap) return;
    const Control& tasks = chapter.area();
    double above = plaque.box().visible() ? plaque.box().rect().bottom : 0;
    if (tasks.visible()) above = tasks.rect().bottom;
    if (const auto queues_at = chip.area()) above = queues_at->bottom;
    minimap->set_position(minimap_place(minimap->size(), above, view_switch.zoom_box().rect()));
}

// What windows ask for.

void Hud::show_screen(View view) { shell.outlook.show(view); }

void Hud::focus_map(Vec2 cell) {
    if (!shell.outlook.on_map()) shell.outlook.show(View::map);
    shell.map.center_on(cell);
}

void Hud::look_at_wall() {
    constexpr Vec2 FROM_HOME{0.5, -1};
    shell.windows.close_all();
    focus_map(shell.game.home_pos() + FROM_HOME);
    shell.map.set_zoom_level(0);
    wall.hide();
}

double Hud::shown_wounded() { return shown.look(shell.game, shell.net.fights()).wounded; }

const QuestTask* Hud::current_quest() const { return rules::current_quest(shell.game); }

void Hud::recall(std::vector<Id> marches, Vec2 at, bool always, Callback<void()> after) {
    recall_marches(shell, std::move(marches), at, always, std::move(after));
}

void Hud::show_hero_splash(HeroId hero, Callback<void()> then) { splashes.show_hero(hero, std::move(then)); }

void Hud::show_received(const Reward& reward, std::string why, std::string_view chest) {
    splashes.show_received({reward_parts(shell.game, reward), std::move(why), std::string(chest)},
                           [this, reward](Vec2 from) { fly_reward(reward, from, "reward"); });
}

/// A hero whom the player had already comes as shards, or as medals when he has all his stars.
void Hud::celebrate_chapter(const Reward& reward, std::string_view title, bool owned) {
    const RewardPart* const part = reward.find(RewardKind::hero);
    const HeroId hero = part ? rules::reward_hero_id(shell.game, *part) : HeroId();
    Reward rest;
    for (const RewardPart& other : reward)
        if (other.kind != RewardKind::hero) rest.add(other);
    std::vector<ShownReward> shards;
    if (!hero.empty() && owned) {
        if (rules::hero_stars(shell.game, hero) >= rules::hero_star_max(hero))
            rest.add(RewardKind::medal, rules::hero_dup_shards());
        else
            shards.push_back(shown_shards(hero, rules::hero_dup_shards()));
    }
    Splashes::Received received{
        reward_parts(shell.game, rest),
        title.empty() ? "Глава пройдена" : text::filled("Глава пройдена: «%s»", title),
        {}};
    received.parts.insert(received.parts.end(), shards.begin(), shards.end());
    const auto show_rest = [this, received, rest] {
        splashes.show_received(received, [this, rest](Vec2 from) { fly_reward(rest, from, "reward"); });
    };
    if (hero.empty() || owned) return show_rest();
    splashes.show_hero(hero, show_rest);
}

void Hud::fly_reward(const Reward& reward, Vec2 from, std::string_view sound) {
    ::fly_reward(arrow.overlay(), shell.game, top, reward, from);
    shell.sound.play(std::string(sound));
}
