#include "game/dispatch.h"

#include "game/actions.h"

namespace {

constexpr NamedAction<GameState> ACTIONS[] = {
#define ACTION(name, ...) named_action<action::name>(),
#include "game/actions.def"
#undef ACTION
};

}  // namespace

std::optional<ActionResult> dispatch(GameState& state, std::string_view method, std::string_view arguments) {
    const NamedAction<GameState>* const called = find_action<GameState>(ACTIONS, method);
    ActionResult result;
    if (!called || called->run(state, arguments, result)) return std::nullopt;
    return result;
}
