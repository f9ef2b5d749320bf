#include "game/city/speedup_plan.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "base/math.h"

int SpeedupPlan::items() const {
    return std::accumulate(SPEEDUPS.begin(), SPEEDUPS.end(), 0,
                           [&](int sum, Speedup size) { return sum + counts[size]; });
}

int SpeedupPlan::minutes() const {
    return std::accumulate(SPEEDUPS.begin(), SPEEDUPS.end(), 0,
                           [&](int sum, Speedup size) { return sum + counts[size] * minutes_of(size); });
}

std::optional<SpeedupPlan> rules::speedup_plan(double seconds_left, const OrderedMap<Speedup, int>& have) {
    const int hours = have.get(Speedup::min_60), quarters = have.get(Speedup::min_15),
              fives = have.get(Speedup::min_5);
    if (hours + quarters + fives <= 0 || seconds_left <= 0) return std::nullopt;
    const int need = math::to_int(math::round_up(seconds_left / 60));

    const auto plan_of = [](int a, int b, int c) {
        SpeedupPlan plan;
        plan.counts[Speedup::min_60] = a;
        plan.counts[Speedup::min_15] = b;
        plan.counts[Speedup::min_5] = c;
        return plan;
    };
    std::optional<SpeedupPlan> best;
    for (int a = 0; a <= std::min(hours, need / 60 + 1); ++a)
        for (int b = 0; b <= std::min(quarters, need / 15 + 1); ++b) {
            const int rest = need - 60 * a - 15 * b;
            const SpeedupPlan plan = plan_of(a, b, math::clamp((rest + 4) / 5, 0, fives));
            const auto waste = [](const SpeedupPlan& each) {
                return std::pair(each.minutes(), each.items());
            };
            if (plan.minutes() >= need && (!best || waste(plan) < waste(*best))) best = plan;
            if (rest <= 0) break;  // more would only be wasted
        }
    return best ? best : plan_of(hours, quarters, fives);
}
