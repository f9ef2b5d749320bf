#include "screens/hud/quest_plaque.h"

#include "base/format.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/progress/actions.h"
#include "game/progress/guidance.h"
#include "kit/ui.h"
#include "screens/hud/plaque.h"
#include "screens/shell/guide.h"
#include "screens/windows/city/list.h"

namespace {

/// A tap that was meant for the task before must not meet the next one.
constexpr double GUARD = 0.6;
constexpr double TEXT_WIDTH = 244;

void paint(ProgressBar& bar, bool urgent) {
    const Colour colour = urgent ? UI::RED : UI::GREEN;
    bar.set_styles(UI::box(Colour::hex("0a0f1c"), CLEAR, 2, 0, 0), UI::box(colour, colour, 2, 0, 0));
}

PlaqueText healing(const GameState& game) {
    const std::string wounded = text::fmt(static_cast<double>(rules::troops_total(game.wounded)));
    return {.text = game.bw(text::filled("Вылечи раненых: %s в госпитале", wounded)),
            .key = "heal",
            .have = static_cast<double>(rules::hosp_used(game)),
            .need = std::max(1.0, static_cast<double>(rules::hospital_capacity(game))),
            .urgent = true};
}

PlaqueText of_task(const GameState& game, const QuestTask& task) {
    const TaskProgress progress = rules::quest_progress(game, task);
    const std::string text = data().quest_text(task, game.race);
    const auto have = static_cast<double>(progress.have), need = static_cast<double>(progress.need);
    return {.text = progress.done() ? "✔ Забрать: " + text
                                    : text::filled("%s  %s/%s", text, text::fmt(have), text::fmt(need)),
            .key = text::filled("%s:%d", task.id.text(), progress.done()),
            .have = have,
            .need = need};
}

}  // namespace

PlaqueText plaque_text(const GameState& game) {
    if (rules::heal_quest_on(game)) return healing(game);
    if (const QuestTask* const task = rules::current_quest(game)) return of_task(game, *task);
    const QuestChapter* const chapter = rules::current_chapter(game);
    if (!chapter) return {.text = "Все главы пройдены", .key = {}, .have = 1};
    return {
        .text = text::filled("Глава «%s» пройдена — заберите награду", chapter->title), .key = {}, .have = 1};
}

QuestPlaque::QuestPlaque(Control& root, Shell& shell)
    : shell_(shell), panel_(&root.add<Panel>(hud_box(UI::EDGE))) {
    panel_->set_name("quest_box");
    panel_->set_min_size({300, 40});
    panel_->set_position({14, 146});
    panel_->on_tap = [this] { tap(); };

    Row& row = panel_->add<Row>(8);
    row.add(UI::image(UI::tex("assets/sprites/ui/m_quests.png"), {30, 30}));
    Column& column = row.add<Column>(3);
    column.set_min_size({TEXT_WIDTH, 0});
    column.set_align(Align::FILL, Align::CENTER);
    label_ = &column.add(UI::label("", 16, UI::CREAM, true));
    label_->set_fit(Label::Fit::WRAPPED, 2);
    label_->set_name("quest_label");
    bar_ = &column.add(UI::bar(0, 1, TEXT_WIDTH, 4));
    paint(*bar_, false);
}

void QuestPlaque::refresh() {
    const PlaqueText now = plaque_text(shell_.game);
    label_->set_text(now.text);
    bar_->set_range(0, now.need);
    bar_->set_value(now.have);
    if (std::exchange(is_urgent_, now.urgent) != now.urgent) paint(*bar_, now.urgent);
    if (!now.key.empty()) mark(now.key);
}

void QuestPlaque::mark(const std::string& key) {
    if (shown_key_ == key) return;
    if (!shown_key_.empty()) changed_at_ = frames::now();
    shown_key_ = key;
}

void QuestPlaque::tap() {
    if (frames::now() < changed_at_ + GUARD) return;
    GameState& game = shell_.game;
    if (rules::heal_quest_on(game)) return shell_.guide.goto_building(rules::HOSPITAL);
    const QuestTask* const task = rules::current_quest(game);
    if (!task) {
        if (rules::chapter_complete(game)) return claim_chapter();
        return shell_.windows.open(window::quests);
    }
    if (!rules::quest_progress(game, *task).done()) return shell_.guide.goto_quest(*task);
    const Reward reward = task->reward;
    if (action::claim_quest(game, task->id)) shell_.guide.fly_reward(reward, panel_->on_canvas().center());
}

/// The feast waits until the kingdom has agreed.
void QuestPlaque::claim_chapter() {
    GameState& game = shell_.game;
    const QuestChapter& chapter = *rules::current_chapter(game);
    const RewardPart* const hero = chapter.reward.find(RewardKind::hero);
    const bool owned = hero && game.heroes.contains(rules::reward_hero_id(game, *hero));
    auto claimed = action::claim_chapter(game);
    if (!claimed) return;
    claimed.after_ok([&guide = shell_.guide, &chapter, owned](const ActionResult&) {
        guide.celebrate_chapter(chapter.reward, chapter.title, owned);
    });
}
