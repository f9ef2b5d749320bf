#include "base/format.h"
#include "content/quests.h"
#include "game/march/actions.h"
#include "game/march/prospects.h"
#include "game/march/routes.h"
#include "game/progress/guidance.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/parts.h"

namespace {

/// The map shows the next cell, with the arrow of the task on it if that is what it asks for.
void lead_on(Body& body, Vec2 cell) {
    Shell& shell = body.shell;
    body.close();
    const QuestTask* const task = shell.guide.current_quest();
    if (task && task->type == TaskType::scout) shell.guide.goto_quest(*task);
    shell.guide.focus_map(cell + Vec2{0, 1});
    shell.windows.open(window::scout, cell);
}

void offer_next(Body& body) {
    if (const std::optional<Vec2> next = rules::scout_cell(body.game))
        body.add(UI::gold_button(text::filled("К другому туману · %d, %d", static_cast<int>(next->x),
                                              static_cast<int>(next->y)),
                                 [&body, cell = *next] { lead_on(body, cell); }))
            .set_name("scout_next");
}

void add_others_on_their_way(Body& body, const March& march) {
    GameState& game = body.game;
    body.renew_at(static_cast<double>(march.arrive));
    auto line = UI::label(
        [&game, arrive = static_cast<double>(march.arrive)] {
            return text::filled(
                "Сюда уже идут разведчики — дойдут через %s. Задание засчитается, когда они дойдут.",
                text::fmt_time(arrive - game.sys_time()));
        },
        22, UI::GREEN, true);
    line->set_name("scout_going");
    body.add(std::move(line));
    offer_next(body);
}

void send(Body& body, Vec2 cell) {
    const Call sent = action::send_march(body.game, MarchTarget(), Army(), OrNone<HeroId>(), MarchKind::scout,
                                         OrderPoint(cell));
    body.shell.toasts.show(sent ? "Разведчики вышли" : sent.text);
    if (sent) body.close();
}

}  // namespace

void scout_window(Body& body, Vec2 cell) {
    GameState& game = body.game;
    body.set_title("Туман войны");
    body.set_compact({900, 0});
    body.add(
        UI::text_line("За туманом могут быть лагеря, источники маны, руины и чужие города. Разведчики идут "
                      "без войск и открывают округу."));
    const ScoutWay way = scout_way(game, cell);
    if (way.is_barred) {
        body.add(UI::text_line(text::filled("Клетка %d, %d · %s", static_cast<int>(cell.x),
                                            static_cast<int>(cell.y), rules::NO_PATH),
                               UI::RED));
        return offer_next(body);
    }
    body.add(UI::text_line(
        text::filled("Клетка %d, %d · путь около %s%s", static_cast<int>(cell.x), static_cast<int>(cell.y),
                     text::fmt_time(way.seconds), way.has_bridge ? ", через мост" : ""),
        UI::DIM));
    if (const March* const march = rules::scout_going(game, cell))
        return add_others_on_their_way(body, *march);
    body.add(UI::gold_button(
                 "Разведать", [&body, cell] { send(body, cell); }, 28, 300))
        .set_name("scout_go");
}
