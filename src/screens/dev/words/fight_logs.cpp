/*
 * Tells about fights in two ways. One task looks every frame through the player's marches and the
 * fights known to the net, and FieldLog lets each pair of names through once; the other function
 * listens for forecasts and tells how long each took.
 */
#include <set>

#include "engine/frames.h"
#include "game/march/fight.h"
#include "game/march/forecast_log.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"

// Lines about fights.

namespace {

/// Tells of each pair of enemies who meet in the field, once.
class FieldLog {
  public:
    // The order of names counts, so A against B and B against A are two pairs. After 50 pairs no
    // more are told, which bounds both the set and the output.
    template <class Groups>
    void see(const std::string& name, const std::string& enemy, const Groups& own, const Groups& others,
             std::size_t frames) {
        constexpr std::size_t MOST = 50;
        if (seen_.size() >= MOST || !seen_.emplace(name, enemy).second) return;
        const auto soldiers = [](const Groups& groups) {
            double sum = 0;
            for (const auto& group : groups) sum += group.initial;
            return math::to_int(sum);
        };
        dev::tell("FXFIELD %s против %s: %d / %d бойцов, кадров %d", name, enemy, soldiers(own),
                  soldiers(others), frames);
    }

  private:
    std::set<std::pair<std::string, std::string>> seen_;
};

}  // namespace

Task<> dev::log_field_fights(Player& player) {
    FieldLog log;
    // Never ends by itself; it runs as long as its task is kept. The game is asked for anew each
    // frame.
    for (;; co_await frames::next()) {
        const GameState& game = player.game();
        for (const March& march : game.marches) {
            if (!march.fight || !march.fight->field_battle) continue;
            const BattleState& state = march.fight->state;
            log.see(game.pname, march.fight->enemy.name, state.sides[0].groups, state.sides[1].groups,
                    state.frames.size());
        }
        for (const FightView& fight : player.screen.parts().net.fights())
            if (fight.in_field)
                log.see(fight.name, fight.enemy.name, fight.groups_a, fight.groups_b, fight.frames.size());
    }
}

void dev::log_forecasts(Player& player, const Said&) {
    player.change(forecast_log, [](const FightForecast& forecast, double seconds) {
        // Seconds become whole microseconds, and milliseconds are cut from those: 0.0129 gives
        // us=12900 and wall_ms=12.
        const int us = math::to_int(seconds * 1e6);
        tell("FWARN us=%d wall_ms=%d wins=%d runs=%d each=[%d]", us, us / 1000, forecast.wins, forecast.runs,
             us);
    });
}
