#include "game/march/speed.h"

#include "content/game.h"
#include "content/troops.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/talents.h"

namespace {

bool is_present(double count) { return count >= 1; }

}  // namespace

bool rules::army_flies(const Army& army) {
    bool any = false;
    for (const auto& [troop, count] : army) {
        if (!is_present(count)) continue;
        if (!data().troops.units[troop.type].ignores_terrain) return false;
        any = true;
    }
    return any;
}

double rules::army_speed(const GameState& state, const Army& army, HeroId hero) {
    std::optional<double> slowest;
    for (const auto& [troop, count] : army)
        if (const double speed = data().troops.units[troop.type].speed; is_present(count))
            slowest = std::min(slowest.value_or(speed), speed);
    return slowest.value_or(data().game.scout_speed) * data().game.tiles_per_min_per_speed *
           (1 + race_bonus(state, Bonus::march_speed) + research_bonus(state, Bonus::march_speed) +
            talent(state, hero, Bonus::march_speed) + card_passive(state, hero, CardKind::march_speed));
}
