/*
 * Puts together the window of the day: the streak and the activity from their own builders, then a
 * row of cards for the daily rewards and one button to claim. Cards and button ask the same rules,
 * so the highlighted card is the reward that the button takes. `daily::claim` notes the reward and
 * the broken streak before it acts and shows them after the action has succeeded.
 */
#include "base/format.h"
#include "content/game.h"
#include "game/progress/actions.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/shell/reward_display.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/daily_parts.h"
#include "screens/windows/city/list.h"
#include "screens/windows/city/pictures.h"

namespace {

std::unique_ptr<Control> day_card(const GameState& game, int i) {
    const Reward& reward = data().game.daily[static_cast<std::size_t>(i)];
    const int next = rules::daily_index(game);
    // With `next` at 2 and a reward waiting, days 1 and 2 are ticked and day 3 is golden. Once
    // today's is taken no card is golden.
    const bool is_got = i < next, is_next = i == next && rules::daily_available(game);
    auto column = UI::vbox(
        {UI::label(text::filled("День %d", i + 1), 22, is_next ? UI::GOLD : UI::CREAM),
         UI::reward_icons(game, reward, is_got), UI::label(UI::reward_line(game, reward), 19, UI::DIM, true)},
        6);
    if (is_got) column->add(UI::label("✔ получено", 21, UI::GREEN));
    return is_next ? UI::card(std::move(column), Colour::hex("4a3510"), Colour::hex("ffd65a"))
                   : UI::card(std::move(column));
}

std::unique_ptr<Button> claim_button(Body& body) {
    const GameState& game = body.game;
    const bool waits = rules::daily_available(game);
    auto button = UI::gold_button(
        waits ? "Забрать награду дня"
              : "Сегодня уже получено — следующая через " + daily::hours_text(day_left(game.sys_time())),
        [&shell = body.shell] { daily::claim(shell); });
    button->set_name("claim_daily");
    // The caption doubles as the reason, so the two can't differ.
    if (!waits) UI::why(*button, button->text());
    return button;
}

}  // namespace

void daily::claim(Shell& shell) {
    GameState& game = shell.game;
    // Copied before the action, which may move the index on to another day.
    const Reward reward = data().game.daily[static_cast<std::size_t>(rules::daily_index(game))];
    // A stored streak of 5 while `streak_now` gives 0 means that 5 days were lost. A player who
    // had no streak gets 0 and no toast.
    const int lost = rules::streak_now(game) == 0 ? game.daily.streak : 0;
    const Call call = action::claim_daily(game);
    call.after_ok([&shell, reward, lost](const ActionResult&) {
        shell.guide.show_received(reward, "Награда за вход");
        if (lost > 0)
            shell.toasts.show(
                text::filled("Серия %d дн. прервалась — день пропущен. Новая серия: 1 день", lost));
    });
}

void daily_window(Body& body) {
    const GameState& game = body.game;
    body.set_title("Дела дня");
    // The cards and the remaining time on the button are fixed when built, so the window is
    // renewed as the day ends.
    body.renew_at(game.sys_time() + day_left(game.sys_time()));
    daily::add_streak(body);
    daily::add_activity(body);
    body.add(UI::title("Награда за вход", 28));
    body.add(
        UI::label("Заходите каждый день: семь дней наград, на седьмой — медали героя. Без доната и рекламы.",
                  22, UI::DIM, true));
    auto days = UI::hbox({}, 8);
    for (int i = 0; i < std::ssize(data().game.daily); ++i) days->add(UI::expand(day_card(game, i)));
    body.add(std::move(days));
    body.add(claim_button(body));
}
