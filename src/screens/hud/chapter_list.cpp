#include "screens/hud/chapter_list.h"

#include <algorithm>

#include "base/format.h"
#include "game/progress/actions.h"
#include "game/progress/guidance.h"
#include "kit/settings.h"
#include "kit/ui.h"
#include "screens/hud/plaque.h"
#include "screens/shell/guide.h"
#include "screens/shell/outlook.h"

namespace {

constexpr double LEFT = 14, LIST_WIDTH = 300;
constexpr std::size_t MOST = 3;
constexpr Colour CREAM = Colour::hex("ffe7a8");

std::unique_ptr<ProgressBar> thin_bar(double have, double need, double width, const Colour& colour) {
    return UI::bar(have, need, width, 5, colour);
}

/// The first thing of a reward that has a picture.
std::unique_ptr<Control> reward_sign(const Reward& reward) {
    constexpr double ICON = 28;
    for (const RewardPart& part : reward) {
        const Texture icon = UI::icon_tex(name_of(part.kind));
        if (!icon) continue;
        auto row = UI::hbox({UI::image(icon, {ICON, ICON})}, 2);
        if (part.amount > 0) row->add(UI::outlined("×" + text::fmt(part.amount), 14));
        return row;
    }
    return UI::image(UI::icon_tex("chest"), {ICON, ICON});
}

}  // namespace

std::vector<const QuestTask*> next_tasks(const GameState& game) {
    std::vector<const QuestTask*> next;
    const QuestChapter* const chapter = rules::current_chapter(game);
    if (!chapter) return next;
    const QuestTask* const current = rules::current_quest(game);
    for (const QuestTask& task : chapter->tasks)
        if (&task != current && !game.quest_claimed.contains(task.id) && next.size() < MOST)
            next.push_back(&task);
    return next;
}

ChapterList::ChapterList(Control& root, Shell& shell)
    : shell_(shell), box_(root.add<Column>(3)), open_in_city_(settings::get(settings::CHAPTER_CITY_OPEN)) {
    box_.set_name("chapter_box");
    box_.set_position({LEFT, 190});
}

bool ChapterList::is_open() const { return shell_.outlook.on_city() ? open_in_city_ : open_on_map_; }

void ChapterList::refresh(double y, bool is_wanted) {
    const GameState& game = shell_.game;
    const std::vector<const QuestTask*> tasks = next_tasks(game);
    box_.set_position({LEFT, y});
    box_.set_visible(is_wanted && !tasks.empty());
    if (tasks.empty()) return;
    const QuestChapter& chapter = *rules::current_chapter(game);
    const auto done = static_cast<int>(std::ranges::count_if(
        chapter.tasks, [&](const QuestTask& task) { return game.quest_claimed.contains(task.id); }));
    std::string now = text::filled("%s|%d|%d", name_of(game.race), is_open(), done);
    for (const QuestTask* const task : tasks) {
        const TaskProgress progress = rules::quest_progress(game, *task);
        now += text::filled("|%s:%d:%d", task->id.text(), progress.have, progress.need);
    }
    if (std::exchange(signature_, std::move(now)) != signature_) fill(chapter, tasks, done);
}

void ChapterList::fill(const QuestChapter& chapter, const std::vector<const QuestTask*>& tasks, int done) {
    box_.clear();
    add_head(chapter, done);
    if (!is_open()) return;
    for (const QuestTask* const task : tasks) add_task(*task);
}

void ChapterList::add_head(const QuestChapter& chapter, int done) {
    const bool open = is_open();
    Panel& head = box_.add<Panel>(hud_box(UI::EDGE));
    head.set_name("chapter_head");
    head.set_min_size({open ? LIST_WIDTH : 0, 0});
    head.set_align(open ? Align::FILL : Align::BEGIN, Align::BEGIN);
    head.on_tap = [this] { fold(); };
    const auto total = static_cast<int>(chapter.tasks.size());
    auto title = UI::label(
        text::filled("Глава %d · %s · %d / %d", shell_.game.chapter + 1, chapter.title, done, total), 17,
        CREAM);
    title->set_min_size({open ? 256.0 : 200.0, 0});
    title->expand_width();
    Column& column = head.add<Column>(3);
    column.add(UI::hbox({std::move(title), UI::label(open ? "▴" : "▾", 17, CREAM)}, 4));
    column.add(thin_bar(done, total, open ? 280 : 200, UI::GOLD));
}

void ChapterList::add_task(const QuestTask& task) {
    constexpr double TEXT = 218, SIGN = 62;
    const TaskProgress progress = rules::quest_progress(shell_.game, task);
    const auto have = static_cast<double>(progress.have), need = static_cast<double>(progress.need);
    Panel& panel = box_.add<Panel>(hud_box(progress.done() ? UI::GREEN : UI::EDGE, progress.done() ? 2 : 1));
    panel.set_name("task_" + std::string(task.id.text()));
    panel.set_min_size({LIST_WIDTH, 0});
    panel.on_tap = [this, &task, &panel](Vec2) { tap(task, panel.on_canvas().center()); };

    std::string what = data().quest_text(task, shell_.game.race);
    if (!progress.done()) what += text::filled("  %s/%s", text::fmt(have), text::fmt(need));
    auto label = UI::label(std::move(what), 16);
    label->set_min_size({TEXT, 0});
    auto left = UI::vbox({std::move(label), thin_bar(have, need, TEXT, Colour::hex("6fd0ff"))}, 3);
    left->set_align(Align::FILL, Align::CENTER);
    std::unique_ptr<Control> right;
    if (progress.done())
        right = UI::outlined("Забрать", 16, UI::GOLD);
    else
        right = reward_sign(task.reward);
    right->set_min_size({SIGN, 0});
    right->set_align(Align::FILL, Align::CENTER);
    panel.add(UI::hbox({std::move(left), std::move(right)}, 6));
}

void ChapterList::fold() {
    if (shell_.outlook.on_map()) {
        open_on_map_ = !open_on_map_;
    } else {
        open_in_city_ = !open_in_city_;
        settings::set(settings::CHAPTER_CITY_OPEN, open_in_city_);
    }
    refresh(box_.rect().top, box_.visible());
}

void ChapterList::tap(const QuestTask& task, Vec2 from) {
    if (!rules::quest_progress(shell_.game, task).done()) return shell_.guide.goto_quest(task);
    if (action::claim_quest(shell_.game, task.id)) shell_.guide.fly_reward(task.reward, from);
}
