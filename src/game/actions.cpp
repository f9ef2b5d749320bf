/*
 * Looks up a player's action by name in a table built at compile time and runs it; answers nothing
 * when the name is unknown or `run` returns true.
 */
#include "game/actions.h"

std::optional<ActionResult> dispatch(GameState& state, std::string_view method, std::string_view arguments) {
    static constexpr auto ACTIONS =
        actions_of<GameState, action::collect, action::collect_all, action::start_upgrade,
                   action::use_speedup, action::free_finish, action::start_train, action::start_heal,
                   action::start_research>;
    const NamedAction<GameState>* const called = find_action<GameState>(ACTIONS, method);
    ActionResult result;
    if (!called || called->run(state, arguments, result)) return std::nullopt;
    return result;
}
