#include "game/progress/quests.h"

#include "base/format.h"
#include "game/heroes/heroes.h"
#include "game/progress/actions.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/shell/reward_display.h"
#include "screens/windows/city/list.h"
#include "screens/windows/city/pictures.h"

namespace {

enum class Stand : std::uint8_t { done, open, claimed };

Stand stand_of(const GameState& game, const QuestTask& task) {
    if (game.quest_claimed.contains(task.id)) return Stand::claimed;
    return rules::quest_progress(game, task).done() ? Stand::done : Stand::open;
}

/// What can be taken stands first, what was taken last. Rows don't move while the window is open.
void put_in_order(std::vector<Id>& rows, const GameState& game, const QuestChapter& chapter) {
    const auto is_here = [&chapter](Id id) {
        return std::ranges::find(chapter.tasks, id, &QuestTask::id) != chapter.tasks.end();
    };
    if (rows.size() == chapter.tasks.size() && std::ranges::all_of(rows, is_here)) return;
    rows.clear();
    for (const Stand stand : {Stand::done, Stand::open, Stand::claimed})
        for (const QuestTask& task : chapter.tasks)
            if (stand_of(game, task) == stand) rows.push_back(task.id);
}

void claim(Shell& shell, const QuestTask& task, Vec2 from) {
    const Call call = action::claim_quest(shell.game, TaskRef(task.id));
    call.after_ok([&guide = shell.guide, reward = task.reward, from](const ActionResult&) {
        guide.fly_reward(reward, from);
    });
}

std::unique_ptr<Button> task_button(Shell& shell, const QuestTask& task, Stand stand) {
    constexpr double WIDTH = 190;
    if (stand == Stand::claimed) return nullptr;
    auto button = stand == Stand::done ? UI::gold_button("Забрать", {}, 24, WIDTH)
                                       : UI::button("Перейти", {}, 24, WIDTH);
    button->set_align(Align::END, Align::CENTER);
    if (stand == Stand::done)
        button->on_press = [&shell, &task, &own = *button] { claim(shell, task, own.on_canvas().center()); };
    else
        button->on_press = [&shell, &task] {
            shell.windows.close_all();
            shell.guide.goto_quest(task);
        };
    return button;
}

std::unique_ptr<Control> task_row(Body& body, const QuestTask& task) {
    constexpr double REWARDS = 330;
    const GameState& game = body.game;
    const Stand stand = stand_of(game, task);
    const bool is_claimed = stand == Stand::claimed;
    const TaskProgress progress = rules::quest_progress(game, task);
    const auto amount = [](std::int64_t n) { return text::fmt(static_cast<double>(n)); };

    auto bar =
        UI::expand(UI::bar(static_cast<double>(progress.have), static_cast<double>(progress.need), 200, 18));
    bar->set_align(Align::FILL, Align::CENTER);
    auto words = UI::vbox(
        {UI::label((is_claimed ? "✔ " : "") + data().quest_text(task, game.race), 24,
                   is_claimed ? UI::DIM : UI::CREAM, true),
         UI::hbox({std::move(bar),
                   UI::label(text::filled("%s / %s", amount(progress.have), amount(progress.need)), 22)},
                  12),
         UI::label("Награда: " + UI::reward_line(game, task.reward), 21, UI::GREEN, true)},
        6);
    words->set_align(Align::FILL, Align::CENTER);
    auto rewards = UI::vbox({UI::reward_icons(game, task.reward, is_claimed)});
    rewards->set_min_size({REWARDS, 0});
    rewards->expand_width(0);
    rewards->set_align(Align::FILL, Align::CENTER);
    auto row = UI::hbox({UI::medal(UI::quest_icon(game, task), stand == Stand::done, 92, 0.78),
                         UI::expand(std::move(words)), std::move(rewards)},
                        16);
    if (auto button = task_button(body.shell, task, stand)) row->add(std::move(button));
    auto card = UI::card(std::move(row));
    card->set_name("task_" + std::string(task.id.text()));
    return card;
}

void finish_chapter(Shell& shell, const QuestChapter& chapter) {
    const RewardPart* const hero = chapter.reward.find(RewardKind::hero);
    const bool owned = hero && shell.game.heroes.contains(rules::reward_hero_id(shell.game, *hero));
    const Call call = action::claim_chapter(shell.game);
    call.after_ok([&guide = shell.guide, &chapter, owned](const ActionResult&) {
        guide.celebrate_chapter(chapter.reward, chapter.title, owned);
    });
}

std::unique_ptr<Control> chapter_row(Body& body, const QuestChapter& chapter) {
    const GameState& game = body.game;
    auto words =
        UI::expand(UI::label("Награда главы: " + UI::reward_line(game, chapter.reward), 22, UI::GOLD, true));
    words->set_align(Align::FILL, Align::CENTER);
    auto finish = UI::gold_button(
        "Завершить главу", [&shell = body.shell, &chapter] { finish_chapter(shell, chapter); }, 26, 300);
    finish->set_name("finish_chapter");
    finish->set_align(Align::FILL, Align::CENTER);
    if (!rules::chapter_complete(game)) UI::why(*finish, "Сначала выполните и заберите все задания главы");
    return UI::hbox({std::move(words), std::move(finish)}, 20);
}

void tell_the_end(Body& body) {
    body.set_compact({960, 0});
    body.add(UI::image(UI::tex("assets/sprites/map/m_troll.png", UI::LATER), {240, 200}))
        .set_align(Align::CENTER, Align::BEGIN);
    body.add(UI::label("Все семь глав пройдены. Дальше — бегемоты, дракон и набеги на ИИ-города.", 28,
                       UI::GOLD, true))
        .set_text_align(Align::CENTER, Align::BEGIN);
}

}  // namespace

void quests_window(Body& body) {
    const GameState& game = body.game;
    body.set_title("Задания");
    const QuestChapter* const chapter = rules::current_chapter(game);
    if (!chapter) return tell_the_end(body);
    body.add(UI::title(
        text::filled("Глава %d из %d: «%s»", game.chapter + 1, data().quests.chapters.size(), chapter->title),
        28));
    auto& rows = body.keep<std::vector<Id>>("rows");
    put_in_order(rows, game, *chapter);
    for (const Id id : rows) body.add(task_row(body, *rules::quest_by_id(game, id)));
    body.pin(chapter_row(body, *chapter));
}
