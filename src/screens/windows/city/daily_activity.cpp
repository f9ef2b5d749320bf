/*
 * Builds the activity part of the window: a bar of points with chests standing at their
 * thresholds, and the tasks that earn the points. The state of a chest is worked out from the game
 * on each build. A tap tries to open the chest; if the action refuses, the index goes into `peek`,
 * which the body keeps, and the renewal adds a card with its contents. Tasks show their progress
 * and may carry a button that closes the windows and hands over to the guide.
 */
#include <numbers>

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "engine/frames.h"
#include "game/march/gathering.h"
#include "game/progress/actions.h"
#include "game/progress/rewards.h"
#include "kit/gfx_textures.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/shell/reward_display.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"
#include "screens/windows/city/daily_parts.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/heroes/emblems.h"

namespace {

constexpr Vec2 BAR_AREA{1150, 132};
// The bar runs from 30 to 1090 in an area 1150 wide. The 60 left over give room to a chest at full
// points, whose middle lies on the very end of the bar.
constexpr double BAR_FROM = 30, BAR_LENGTH = 1060, ACT_BAR_H = 24, ACT_BAR_MID = 56;

const std::vector<ActivityChest>& chests() { return data().game.activity.chests; }
const ActivityChest& chest_at(int i) { return chests()[static_cast<std::size_t>(i)]; }

// Chests.

enum class Seal : std::uint8_t { got, ready, locked };
// In the order of `Seal`, since `add_chest` uses the value of the state as the index.
constexpr std::array STATES{"got", "ready", "locked"};

Seal state_of(const GameState& game, int i) {
    // Asked first, so a chest that can be opened is ready whatever the record says.
    if (rules::can_open_chest(game, i)) return Seal::ready;
    // The record counts only if it isn't older than today: chests opened yesterday are locked
    // again, even before a new record is made.
    return game.daily.activity && game.daily.activity->day >= game.today() &&
                   game.daily.activity->opened.has(i)
               ? Seal::got
               : Seal::locked;
}

std::string_view closed_picture(int i) { return i < 2 ? "chest_silver" : "chest_gold"; }

/// How high a chest that can be opened jumps, at a second.
double jump(double second) {
    // Half a sine wave up and down takes 0.64 s, then comes a rest of 0.5 s, 1.14 s in all. At
    // 0.16 s the height is about 6.4, at 0.32 s it is the full 9.
    constexpr double HEIGHT = 9, UP = 0.32, PERIOD = 2 * UP + 0.5;
    const double t = std::fmod(second, PERIOD);
    return t < 2 * UP ? HEIGHT * std::sin(std::numbers::pi * t / (2 * UP)) : 0;
}

/// One that can be opened jumps and glows.
void draw_ready(Item& item, Vec2 size, const Texture& picture) {
    const double now = frames::now();
    // Swings between 0.75 and 1. A full swing takes 2 × 0.57 = 1.14 s, the same as a period of
    // `jump`, so glow and jump stay in step.
    const auto light = static_cast<float>(0.875 + 0.125 * std::sin(std::numbers::pi * now / 0.57));
    // Two layers, the wide faint one first, both beneath the picture. `reach` is a share of the
    // size added on each side: at a width of 100 the wide one goes from -55 to 155.
    for (const auto& [reach, alpha] : {std::pair{0.55, 0.5F}, {0.2, 0.75F}})
        item.draw_texture_rect(Gfx::soft(),
                               {-reach * size.x, -reach * size.y, (1 + reach) * size.x, (1 + reach) * size.y},
                               false, Colour::hex("ffd65a").with_alpha(alpha * light));
    // Without a picture the glow is still drawn, and no scale is derived from a size that isn't
    // there.
    if (!picture) return;
    // The smaller ratio keeps the proportions and lets the whole picture fit into the button.
    const double scale = std::min(size.x / picture.width(), size.y / picture.height());
    // The jump is subtracted because y grows downwards.
    const Vec2 half = picture.size() * (scale / 2), middle = size / 2 - Vec2{0, jump(now)};
    item.draw_texture_rect(picture, Rect::around(middle - half, middle + half), false,
                           {1.12F, 1.12F, 1.12F, 1});
}

void add_picture(Button& button, const Texture& picture, Seal state) {
    if (state == Seal::ready) {
        Control& shown = button.add<Control>();
        shown.place(Control::FULL);
        // The drawing runs after this function has returned, so it holds its own copy of the
        // texture.
        shown.set_drawing([picture](Item& item, Vec2 size) { draw_ready(item, size, picture); });
        // Glow and height come from the clock alone, so without steady redrawing the chest would
        // freeze in mid-air.
        return shown.every(0, [&shown] { shown.redraw(); });
    }
    Image& shown = button.add(UI::image(picture, {}));
    shown.place(Control::FULL);
    if (state == Seal::locked) {
        shown.item().set_tint({0.62F, 0.62F, 0.66F, 1});
        return button.add(emblems::lock_badge(46)).place(Control::BOTTOM_CENTER, {-23, -34, 23, 12});
    }
    // What is left here is a chest already got: greyed, with a tick across it.
    shown.item().set_material(Material::grey());
    Label& tick = button.add(UI::outlined("✔", 34, UI::GREEN));
    tick.set_text_align(Align::CENTER, Align::CENTER);
    tick.place(Control::FULL);
}

void open_chest(Body& body, int& peek, int i) {
    Shell& shell = body.shell;
    // Worked out before the action, as something to show if the answer doesn't tell what was
    // given.
    const Reward expected = rules::activity_reward(shell.game, i);
    const Call call = action::claim_activity(shell.game, i);
    // A refused action isn't an error for the player: the tap then means "what is inside?".
    // `add_activity` reads `peek` on the renewal and adds the details.
    if (!call) {
        peek = i;
        return body.renew();
    }
    // The answer may come later, so index and reward are copied and nothing of the body is
    // captured: the reward can be shown without this window.
    call.after_ok([&guide = shell.guide, expected, i](const ActionResult& result) {
        Reward got;
        // `parse` gives something true on failure, hence the negation. An answer that can't be
        // read or holds an empty reward falls back to `expected`.
        const bool is_told = !json::parse(result.got.text, got) && !got.empty();
        guide.show_received(is_told ? got : expected, text::filled("Сундук %d очков", chest_at(i).at),
                            closed_picture(i));
    });
}

void add_chest(Body& body, Control& area, int& peek, int i) {
    const GameState& game = body.game;
    const Seal state = state_of(game, i);
    const bool is_ready = state == Seal::ready;
    const Texture picture = UI::icon_tex(state == Seal::got ? "chest" : closed_picture(i), UI::LATER);
    // Chests grow along the bar, and a ready one is 1.15 times larger. The first is 64 by 51.2
    // when locked and 73.6 by 58.88 when ready; the last division by 2 makes these into halves.
    const Vec2 half = Vec2{80, 64} * ((0.8 + 0.1 * i) * (is_ready ? 1.15 : 1) / 2);
    // A chest at half of the points stands at 30 + 1060 / 2 = 560. The product is a double before
    // the division, so no fraction is cut off.
    const Vec2 middle{BAR_FROM + BAR_LENGTH * chest_at(i).at / rules::MOST_POINTS, ACT_BAR_MID};
    // Shared by the picture and its caption. It holds a reference to `peek`, which therefore has
    // to be the value kept by the body and not a local one.
    const auto open = [&body, &peek, i] { open_chest(body, peek, i); };

    auto& button = area.add<ImageButton>();
    button.place(Control::TOP_LEFT,
                 {middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y});
    button.set_name(text::filled("chest_%d", i));
    button.add_tag(STATES[static_cast<std::size_t>(state)]);
    button.set_halo(true);
    button.set_tooltip(rules::reward_text(game, rules::activity_reward(game, i)));
    button.on_press = open;

    add_picture(button, picture, state);

    const std::string at = std::to_string(chest_at(i).at);
    Label& caption = area.add(UI::outlined(state == Seal::got ? "✔ " + at
                                           : is_ready         ? at + " · Забрать"
                                                              : at,
                                           20,
                                           state == Seal::got ? UI::GREEN
                                           : is_ready         ? UI::GOLD
                                                              : UI::DIM));
    caption.set_text_align(Align::CENTER, Align::CENTER);
    // 160 wide around the middle of the chest and resting on the lower edge of the area, 132.
    // Being tappable as well, it enlarges the target under the picture.
    caption.place(Control::TOP_LEFT, {middle.x - 80, 104, middle.x + 80, 132});
    caption.on_tap = [open](Vec2) { open(); };
}

std::unique_ptr<Control> chest_bar(Body& body, int& peek) {
    auto area = std::make_unique<Control>();
    area->set_min_size(BAR_AREA);
    area->set_align(Align::CENTER, Align::BEGIN);
    // Added before the chests so that they lie on top of it. Both are centred on `ACT_BAR_MID`:
    // the bar takes 44 to 68.
    area->add(UI::bar(rules::activity_points(body.game), rules::MOST_POINTS, BAR_LENGTH, ACT_BAR_H, UI::GOLD))
        .place(Control::TOP_LEFT,
               {BAR_FROM, ACT_BAR_MID - ACT_BAR_H / 2, BAR_FROM + BAR_LENGTH, ACT_BAR_MID + ACT_BAR_H / 2});
    for (int i = 0; i < std::ssize(chests()); ++i) add_chest(body, *area, peek, i);
    return area;
}

/// What a chest holds that can't be opened now.
std::unique_ptr<Control> chest_details(const GameState& game, int i) {
    const bool is_got = state_of(game, i) == Seal::got;
    const int at = chest_at(i).at;
    auto words = UI::vbox({UI::label(text::filled("Сундук %d очков · ", at) +
                                         (is_got ? "уже получен"
                                                 : text::filled("откроется при %d очках (сейчас %d)", at,
                                                                rules::activity_points(game))),
                                     22, UI::GOLD),
                           UI::reward_icons(game, rules::activity_reward(game, i), is_got)},
                          6);
    auto row = UI::hbox({UI::image(UI::icon_tex(is_got ? "chest" : closed_picture(i), UI::LATER), {90, 76}),
                         UI::expand(std::move(words))},
                        16);
    row->set_name("chest_details");
    return UI::card(std::move(row));
}

// Tasks.

/// Where the guide leads for a task.
struct Way {
    const char* task;
    TaskType type;
    const char* building = "";
};
// The building is given just for tasks of the `building` type; for the others the type alone tells
// the guide where to go.
constexpr Way WAYS[] = {{"collect", TaskType::collect},
                        {"build", TaskType::building, "town_hall"},
                        {"train", TaskType::trained},
                        {"camps", TaskType::defeat_camp},
                        {"gather", TaskType::gathered},
                        {"research", TaskType::building, "academy"},
                        {"heal", TaskType::building, "hospital"},
                        {"scout", TaskType::scout}};

/// Nothing for a task that has no place.
std::optional<QuestTask> way_to(Id task) {
    for (const Way& way : WAYS) {
        if (task != Id(way.task)) continue;
        QuestTask to;
        to.type = way.type;
        to.key = BuildingId(way.building);
        return to;
    }
    // "help" has a picture below but no entry in `WAYS`, so it ends here: it gets no button to go
    // to and is never suggested.
    return std::nullopt;
}

Texture picture_of(Race race, Id task) {
    const std::pair<Id, Id> BUILDINGS[] = {{"collect"_id, "farm"_id},   {"build"_id, "town_hall"_id},
                                           {"train"_id, "barracks"_id}, {"research"_id, "academy"_id},
                                           {"heal"_id, "hospital"_id},  {"help"_id, "embassy"_id}};
    // Buildings come first as they depend on the race. An unknown task isn't a failure, it falls
    // through to the common quest icon.
    for (const auto& [of, building] : BUILDINGS)
        if (of == task) return UI::building_tex(race, building, UI::LATER);
    if (task == "camps"_id) return UI::tex("assets/sprites/map/m_goblin_camp1.png", UI::LATER);
    if (task == "gather"_id) return UI::tex("assets/sprites/map/m_node_food.png", UI::LATER);
    return UI::icon_tex("quest", UI::LATER);
}

bool is_done(const GameState& game, const ActivityTask& task) {
    const auto [have, need] = rules::activity_progress(game, task);
    return have >= need;
}

/// The one that is nearest to its end.
const ActivityTask* suggested(const GameState& game) {
    const ActivityTask* best = nullptr;
    // Below any share, so that a task not yet begun, with a share of 0, can still be suggested.
    double most = -1;
    for (const ActivityTask& task : data().game.activity.tasks) {
        const auto [have, need] = rules::activity_progress(game, task);
        // The lower bound of 1 avoids a division by zero.
        const double share = have / std::max(1.0, need);
        // 3 of 4 (0.75) beats 10 of 20 (0.5). On equal shares the earlier task stays, and if all
        // are done or have no way the result is null.
        if (have >= need || !way_to(task.id) || share <= most) continue;
        most = share;
        best = &task;
    }
    return best;
}

std::string progress_text(const GameState& game, const ActivityTask& task) {
    const auto [have, need] = rules::activity_progress(game, task);
    std::string text = text::filled("%s / %s", text::fmt(have), text::fmt(need));
    // What the troops still carry is told apart and not added to the count: with 300 of 1000 and
    // 200 on the way, both text and bar stay at 300. A finished task doesn't need the hint.
    if (task.stat != Counter::gathered_any || have >= need) return text;
    const double coming = rules::gathering_now(game);
    if (coming >= 1)
        text += text::filled(" · ещё %s у отрядов — засчитается, когда привезут", text::fmt(coming));
    return text;
}

std::unique_ptr<Button> task_button(Shell& shell, const ActivityTask& task, bool done, bool is_suggested) {
    constexpr double WIDTH = 190;
    const std::optional<QuestTask> way = way_to(task.id);
    // Tested before the way, so a finished task without a place still gets its plate. It stays
    // pressable to point the player to the chests.
    if (done) {
        auto plate = UI::button(
            "✔ Зачтено",
            [&shell] { shell.toasts.show("Очки за дело уже на шкале — сундуки забирайте на ней"); }, 22,
            WIDTH);
        UI::style_button(*plate, "grey");
        return plate;
    }
    // `task_row` fills the gap with a spacer of the same width, 190, which keeps the points of all
    // rows in line.
    if (!way) return nullptr;
    auto button = UI::button(
        "Перейти",
        [&shell, way = *way] {
            // The windows go first, so that the guide starts with this one out of the way. `way`
            // is captured as a copy because the optional above ends with this function.
            shell.windows.close_all();
            shell.guide.goto_quest(way);
        },
        22, WIDTH);
    if (is_suggested) UI::style_button(*button, "green");
    return button;
}

std::unique_ptr<Control> task_row(Body& body, const ActivityTask& task, bool is_suggested) {
    const GameState& game = body.game;
    const bool done = is_done(game, task);
    const auto [have, need] = rules::activity_progress(game, task);
    auto picture = UI::image(picture_of(game.race, task.id), {64, 56});
    picture->set_align(Align::BEGIN, Align::CENTER);
    if (done) picture->item().set_tint({1, 1, 1, 0.55F});
    auto words = UI::vbox(
        {UI::label(game.bw(task.text), 22, done ? UI::DIM : UI::CREAM),
         UI::hbox({UI::bar(have, need, 260, 16), UI::label(progress_text(game, task), 21, UI::DIM)}, 12)},
        4);
    words->set_align(Align::FILL, Align::CENTER);
    auto points = UI::hbox({UI::points_star(34), UI::label(text::filled("+%d", task.pts), 24, UI::GOLD)}, 6);
    points->set_min_size({92, 0});
    auto button = task_button(body.shell, task, done, is_suggested);
    std::unique_ptr<Control> end = button ? std::move(button) : UI::spacer(190, 56);
    end->set_align(Align::FILL, Align::CENTER);
    auto card = UI::card(
        UI::hbox({std::move(picture), UI::expand(std::move(words)), std::move(points), std::move(end)}, 16));
    card->set_name("activity_" + std::string(task.id.text()));
    return card;
}

std::unique_ptr<Control> head(const GameState& game) {
    std::string reset = "сброс в " + reset_text();
    // Turns "X (у вас Y)" into "X · у вас Y": two characters, the space and the bracket, are
    // replaced, and the last character is dropped as the closing bracket. A text without that part
    // is left as it is.
    if (const auto at = reset.find(" (у вас"); at != std::string::npos) {
        reset.replace(at, 2, " · ");
        reset.pop_back();
    }
    // A multiplier of 1.3 gives 13 and is written "×1,3", with the decimal comma. Rounding comes
    // before the conversion, or a product like 12.999 could lose a tenth.
    const int tenths = math::to_int(math::round(rules::activity_mult(game) * 10));
    // Given to the label as a function and not as a text, so the time left can be asked for again
    // without a renewal; 3725 seconds read "01:02:05". It refers to the game, which has to outlive
    // the label.
    const auto left = [&game] {
        const int s = day_left(game.sys_time());
        return text::filled("%02d:%02d:%02d", s / 3600, s / 60 % 60, s % 60);
    };
    return UI::hbox(
        {UI::points_star(44),
         UI::label(text::filled("%d / %d", rules::activity_points(game), rules::MOST_POINTS), 28, UI::GOLD),
         UI::spacer(10), UI::hourglass(36), UI::label(left, 24), UI::label(reset, 22, UI::DIM),
         UI::expand(UI::spacer()),
         UI::label(text::filled("Сундуки ×%d,%d за серию", tenths / 10, tenths % 10), 22, UI::GREEN)},
        10);
}

}  // namespace

void daily::add_activity(Body& body) {
    const GameState& game = body.game;
    // -1 means that no chest is looked into. The value outlasts renewals, which is what lets a tap
    // in `open_chest` show its result on the next build.
    int& peek = body.keep("peek", -1);
    auto card = UI::vbox({head(game), chest_bar(body, peek)}, 8);
    // A chest looked into earlier may have become ready since; its details then vanish, as a tap
    // now opens it.
    if (peek >= 0 && state_of(game, peek) != Seal::ready) card->add(chest_details(game, peek));
    body.add(UI::card(std::move(card)));
    const ActivityTask* const next = suggested(game);
    // Two passes put the finished tasks first and keep the order of the data within both groups.
    // The suggested one is known by its address, which works because both loops walk the same list
    // by reference.
    for (const bool done : {true, false})
        for (const ActivityTask& task : data().game.activity.tasks)
            if (is_done(game, task) == done) body.add(task_row(body, task, &task == next));
}
