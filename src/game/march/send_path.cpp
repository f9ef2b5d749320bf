#include "game/march/send_path.h"

#include "game/march/routes.h"
#include "game/march/speed.h"
#include "kingdom/kingdom.h"

const Route& SendPath::path(GameState& state, const Army& army, const MarchTarget& target, Vec2 to) {
    const Question question{state.now(),
                            state.kingdom->objects.obstacles_version(),
                            state.marches.size(),
                            rules::army_flies(army),
                            target,
                            to};
    if (std::exchange(asked_, question) != question) found_ = rules::path_for(state, army, target, to);
    return found_;
}
