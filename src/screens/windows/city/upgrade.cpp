/*
 * Builds the controls that raise a building by a level, either in the ordinary time or at once
 * with speedups, and runs the actions behind them. The ordinary button may ask a question and then
 * starts the upgrade; the instant one makes a speedup plan, may ask too, starts the same upgrade
 * and then spends speedups until the building has left the queue. Captions and block reasons are
 * callbacks over the shared GameState, so they can follow it without new controls. A block reason
 * is a string, and an empty one means that nothing stands in the way.
 */
#include "screens/windows/city/upgrade.h"

#include "base/format.h"
#include "content/buildings.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/shell/popup.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/guide_pulse.h"
#include "screens/windows/city/needs.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/city/speedup_texts.h"

namespace {

std::string time_text(const GameState& game, BuildingId key) {
    return text::fmt_time(static_cast<double>(rules::build_time(game, key)));
}

/// Questions stand beside the button that has raised them.
Vec2 beside(const Button& button) {
    const Rect rect = button.on_canvas();
    return {rect.right, rect.center().y};
}

/// Players fear for their wounded when the hospital is built over them. "" when nobody is healed there.
std::string healing_text(const GameState& game, BuildingId key) {
    // The queue matters for the hospital alone, so for other buildings an empty text comes back
    // and no question is raised on this account.
    if (key != rules::HOSPITAL || game.heal_queue.empty()) return "";
    return text::filled("Идёт лечение %s бойцов — оно продолжится",
                        text::fmt(army_size(game.heal_queue.troops)));
}

void ask(Shell& shell, Vec2 at, const std::string& head, const std::string& text, Callback<void()> go,
         std::string dismiss = "") {
    // The upgrade runs from the first choice alone; the cancelling choice carries an empty
    // callback. A caller that passes no dismiss text leaves it empty.
    shell.popup.show({.at = at,
                      .head = head,
                      .choices = {{"Улучшить", std::move(go), "green"}, {"Отмена", {}}},
                      .extra = UI::label(text, 22, UI::CREAM, true),
                      .dismiss = std::move(dismiss)});
}

/// Starts an upgrade, or says what stops it. Tells whether it began.
bool start(Shell& shell, BuildingId key) {
    GameState& game = shell.game;
    const Call call = action::start_upgrade(game, key);
    // A false call means that the action was turned down here, before any answer from the server.
    // The toast needs a reason, so without one the function returns false silently.
    if (!call) {
        if (const std::string why = rules::upgrade_block(game, key); !why.empty())
            shell.toasts.show(text::filled("Стройка не началась: %s", why));
        return false;
    }
    // Success needs no further work, hence the empty callback. The text is for a refusal that
    // comes from the server later, when true has already been returned to the caller.
    call.after_ok([](const ActionResult&) {},
                  text::filled("Стройка «%s» не началась — сервер отказал, данные обновлены",
                               data().building_name(key, game.race)));
    return true;
}

void start_and_tell(Shell& shell, BuildingId key) {
    if (start(shell, key)) shell.toasts.show("Стройка началась");
}

int minutes_needed(const GameState& game, BuildingId key) {
    // Rounds up to whole minutes: 61 seconds give (61 + 59) / 60 = 2, 60 give 1 and 0 gives 0.
    return static_cast<int>((rules::build_time(game, key) + 59) / 60);
}

/// The speedups that would finish the next level at once; nothing when the player has too few.
std::optional<SpeedupPlan> instant_plan(const GameState& game, BuildingId key) {
    // Compares rounded-up minutes, the same figure that instant_text and instant_block show, so
    // the button and the plan agree on whether there are enough speedups.
    if (rules::speedup_minutes(game) < minutes_needed(game, key)) return std::nullopt;
    return rules::speedup_plan(static_cast<double>(rules::build_time(game, key)), game.speedups);
}

/// Uses speedups until the building is done. The first that is refused ends it.
bool finish(GameState& game, BuildingId key, const SpeedupPlan& plan) {
    // Done means that the building has no queue entry. That is also true before an upgrade has
    // begun, so the upgrade must be started before this function is called.
    const auto is_done = [&game, key] { return !rules::building_queue_entry(game, key); };
    const auto use = [&game, key](Speedup size) {
        return bool(action::use_speedup(game, QueueKind::build, OrNone<BuildingId>(key), size));
    };
    // The plan is spent size by size, and the queue is looked at before each use, so that nothing
    // more goes once the building is finished.
    for (const Speedup size : SPEEDUPS)
        for (int i = 0; i < plan.counts[size] && !is_done(); ++i)
            if (!use(size)) return false;
    // The kingdom's clock may see a little more time left than the plan did.
    for (const Speedup size : speedups::SIZES)
        while (!is_done() && game.speedups.get(size) > 0)
            if (!use(size)) return false;
    // False here means that the speedups ran out while the building was still in the queue.
    return is_done();
}

void build_at_once(Shell& shell, BuildingId key, const SpeedupPlan& plan) {
    // The order matters: finish would take a building that never entered the queue for a finished
    // one, so it runs only after start has succeeded. If finish fails, the started upgrade is left
    // as it is and no toast of completion is shown.
    if (start(shell, key) && finish(shell.game, key, plan))
        shell.toasts.show(text::filled("Готово: %s", data().building_name(key, shell.game.race)));
}

/// Asks before it spends much.
void ask_instant(Shell& shell, BuildingId key, Vec2 at) {
    constexpr int MUCH = 60;
    const auto plan = instant_plan(shell.game, key);
    if (!plan) return;
    const std::string healing = healing_text(shell.game, key);
    // Holds its own copy of the plan, since the local one is gone by the time the player answers
    // the question.
    const auto go = [&shell, key, plan = *plan] { build_at_once(shell, key, plan); };
    // A plan of 59 minutes runs straight away and one of 60 asks first. Wounded in the hospital
    // bring up the question however small the plan is.
    if (plan->minutes() < MUCH && healing.empty()) return go();
    ask(shell, at, text::filled("Улучшить «%s» мгновенно?", data().building_name(key, shell.game.race)),
        text::filled("Спишется: %s ускорений", speedups::plan_text(*plan)) +
            (healing.empty() ? "" : "\n" + healing),
        go);
}

std::string instant_text(const GameState& game, BuildingId key) {
    const auto plan = instant_plan(game, key);
    return plan ? "Мгновенно · " + speedups::plan_text(*plan)
                : text::filled("Мгновенно · нужно %d мин ускорений", minutes_needed(game, key));
}

std::string instant_block(const GameState& game, BuildingId key) {
    // What blocks the upgrade itself comes before a lack of speedups, because more speedups would
    // not help there. With 30 minutes needed and 20 at hand the second reason is given; with 30
    // and 30 the text is empty.
    if (std::string why = rules::upgrade_block(game, key); !why.empty()) return why;
    const int need = minutes_needed(game, key), have = rules::speedup_minutes(game);
    return have < need ? text::filled("Нужно %d мин ускорений, у вас %d", need, have) : "";
}

std::unique_ptr<Button> instant_button(Body& body, BuildingId key) {
    const GameState& game = body.game;
    auto button = UI::button("", {}, 24);
    button->set_min_size({320, 64});
    button->set_name("instant");
    button->set_icon(UI::icon_tex("speedup", UI::LATER), {34, 34});
    // The reference is to the button itself and not to the local pointer, so it stays good when
    // the pointer is moved into the wrappers below. The place for the question is worked out at
    // the press.
    button->on_press = [&shell = body.shell, key, &own = *button] { ask_instant(shell, key, beside(own)); };
    return UI::why(UI::titled(std::move(button), [&game, key] { return instant_text(game, key); }),
                   [&game, key] { return instant_block(game, key); });
}

std::string time_line(const GameState& game, BuildingId key) {
    const double faster = rules::race_bonus(game, Bonus::build_speed);
    // The share becomes whole percent, 0.15 giving 15, and the bracket is left out when the race
    // adds nothing.
    return text::filled(
        "Время: %s%s", time_text(game, key),
        faster > 0 ? text::filled(" (раса: −%d%%)", math::to_int(math::round(faster * 100))) : "");
}

}  // namespace

bool upgrade::is_heavy(const GameState& game, BuildingId key) {
    static const std::array<BuildingId, 5> HEAVY{"hospital", "embassy", "watchtower", "market", "academy"};
    // The listed buildings count at any level, but one that trains troops counts only once it
    // stands. At level 0 it is not heavy, so add_next_level puts the ordinary button into its
    // card.
    return std::ranges::count(HEAVY, key) > 0 ||
           (rules::building_level(game, key) > 0 && std::ranges::any_of(TROOP_TYPES, [key](TroopType type) {
                return rules::troop_building(type) == key;
            }));
}

std::unique_ptr<Control> upgrade::button(Body& body, BuildingId key) {
    const GameState& game = body.game;
    // The verb is fixed when the button is made, while the time beside it is worked out in the
    // caption's callback.
    const char* const verb = rules::building_level(game, key) == 0 ? "Построить" : "Улучшить";
    auto button = UI::gold_button("", {}, 26, 280);
    button->set_name("upgrade");
    button->on_press = [&shell = body.shell, key, &own = *button] {
        // Looked up at the press and not when the button is made, since healing may begin or end
        // in between.
        const std::string healing = healing_text(shell.game, key);
        if (healing.empty()) return start_and_tell(shell, key);
        ask(
            shell, beside(own), text::filled("Улучшить «%s»?", data().building_name(key, shell.game.race)),
            healing, [&shell, key] { start_and_tell(shell, key); }, "Улучшение не начато — вопрос закрыт");
    };
    auto live = UI::why(
        UI::titled(std::move(button),
                   [&game, key, verb] { return text::filled("%s · %s", verb, time_text(game, key)); }),
        [&game, key] { return rules::upgrade_block(game, key); });
    // The pulse is decided once, when the button is made: it needs a building that is free to
    // upgrade and is also the next task.
    if (!rules::upgrade_block(game, key).empty() || !is_next_task(body.shell, key)) return live;
    return guide_pulse(std::move(live));
}

void upgrade::add_next_level(Body& body, Column& column, BuildingId key) {
    const GameState& game = body.game;
    // Level 0 means not built yet, so next is 1 and the title speaks of building; from level 4 it
    // speaks of level 5.
    const int next = rules::building_level(game, key) + 1;
    auto card =
        UI::vbox({UI::title(next == 1 ? "Построить" : text::filled("Улучшить до %d ур.", next), 28)}, 10);
    needs::add(body, *card, key);
    card->add(
        UI::hbox({UI::cost_row([&game, key] { return rules::build_cost(game, key); }, game.resources, 24)}));
    card->add(UI::label([&game, key] { return time_line(game, key); }, 22));
    // Unlike the cost and the time, these figures are filled in once, for the level that was next
    // when the card was made.
    if (rules::is_production(key))
        card->add(UI::label(
            text::filled("Станет: %s в час, ёмкость %s", text::fmt(rules::prod_rate(game, key, next)),
                         text::fmt(rules::prod_capacity(game, key, next))),
            22, UI::GREEN));
    auto buttons = UI::hbox({}, 16);
    // A heavy building gets just the instant button here; its ordinary one has to be placed by
    // whoever lays out the window.
    if (!is_heavy(game, key)) buttons->add(upgrade::button(body, key));
    buttons->add(instant_button(body, key));
    card->add(std::move(buttons));
    column.add(UI::card(std::move(card)));
}
