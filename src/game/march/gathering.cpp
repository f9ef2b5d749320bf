/*
 * Runs the work of a march at its target, from arrival to the way home. A gathering march carries
 * a plan in `march.gather`, while a search has none, and `end_work` tells the two apart by that.
 * Progress is not stored but worked out from the time passed between `work_start` and `work_end`;
 * source, cargo and statistics change only when the work ends or is broken off. A battle in the
 * field turns the unfinished rest into a `gather_pause`, from which `resume_gather` makes a new,
 * smaller plan.
 */
#include "game/march/gathering.h"

#include "base/format.h"
#include "base/random.h"
#include "base/text.h"
#include "content/game.h"
#include "content/resources.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/city/sight.h"
#include "game/heroes/levels.h"
#include "game/heroes/talents.h"
#include "game/march/marches.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"

namespace {

constexpr std::int64_t HOUR = 3600;

// A node names its resource in `sub`; a name that is not known counts as food.
Resource resource_of(const MapObject& source) {
    return source.kind == ObjectKind::mana ? Resource::mana
                                           : kind_named<Resource>(source.sub.text()).value_or(Resource::food);
}

/// In an hour.
double gather_rate(const GameState& state, const March& march, const MapObject& source) {
    const bool is_mana = source.kind == ObjectKind::mana;
    const ByLevel<Source>& levels = is_mana ? data().resources.mana_points : data().game.resource_node.levels;
    const Source& level = levels.nearest(source.level);
    const double faster = rules::research_bonus(state, Bonus::gather) +
                          rules::race_bonus(state, Bonus::gather) +
                          rules::talent(state, march.hero, Bonus::gather) +
                          rules::hero_gather(state, march.hero, resource_of(source));
    const double own_land =
        rules::in_territory(state, source.at()) ? data().resources.alliance_territory_bonus : 0;
    // The bonuses add up among themselves, but the land multiplies the result. With 1000 per hour,
    // a multiplier of 1, bonuses of 0.1 and 0.2 and a land bonus of 0.25, that is 1000 * 1.3 *
    // 1.25 = 1625.
    return level.per_hour * data().game.gather_speed_mult * (1 + faster) * (1 + own_land);
}

void work_on(March& march, const Gathering& plan, double seconds, std::int64_t t) {
    constexpr double SHORTEST = 10;
    march.phase = MarchPhase::work;
    march.gather = plan;
    march.work_start = t;
    // Even an empty plan takes ten seconds, so `work_end` lies after `work_start`.
    march.work_end = t + math::to_int<std::int64_t>(std::max(SHORTEST, seconds));
}

/// Takes what was gathered out of its source, and puts it on the march.
void bank(GameState& state, March& march, double amount, std::int64_t t) {
    // The resource has to be read before the plan is cleared. Without a plan, a second
    // `stop_gather` banks nothing.
    const Resource res = march.gather->res;
    march.gather.reset();
    // The kingdom tells what is left, and nothing is taken when it refuses the order to leave.
    if (state.mode != GameState::Mode::predicting)
        state.kingdom->objects.change(march.target.object, [&](MapObject& source) {
            // A source without `left` keeps no count, so nothing is taken from it.
            if (!source.left) return;
            *source.left -= amount;
            // A remainder below one unit counts as exhausted, and the source is due again three
            // hours later.
            if (*source.left < 1) source.respawn_at = t + 3 * HOUR;
        });
    if (amount <= 0) return;
    march.cargo[res] += amount;
    state.stats[gathered_of(res)] += amount;
    state.stats[Counter::gathered_any] += amount;
}

/// The planned amount, as far as it is still there.
double still_there(const GameState& state, const March& march, double amount) {
    // The source may hold less than was planned, for instance after another march has taken its
    // share. Where it is gone or keeps no count, the plan stands.
    const MapObject* const source = rules::obj(state, march.target);
    return source && source->left ? math::clamp(amount, 0, *source->left) : amount;
}

/// What the ruins hold, in words. The draws follow from march and second.
std::string find_in_ruins(GameState& state, March& march, std::int64_t t) {
    Random random(static_cast<std::int64_t>(hash_of(march.id.text())) + t);
    const double luck = random.real();
    // Six times in ten a chest with one of the first four resources, three in ten a speedup,
    // otherwise a medal. The order of the draws matters, as each one moves the generator on.
    if (luck < 0.6) {
        const Resource res = RES_KEYS[random.bits() % 4];
        const int amount = random.whole(1000, 3000);
        march.cargo[res] += amount;
        return text::filled("сундук: %s %s", text::fmt(amount),
                            text::lower(data().resources.resources[res].name));
    }
    if (luck < 0.9) {
        const auto size = static_cast<Speedup>(random.bits() % names_of<Speedup>.size());
        ++state.speedups[size];
        return text::filled("ускоритель на %s мин", name_of(size));
    }
    ++state.medals;
    return "медаль героя";
}

void end_search(GameState& state, March& march, std::int64_t t) {
    constexpr double EXP = 300;
    const MapObject* const ruins = rules::obj(state, march.target);
    // Whoever ends his search first finds the ruins alive and marks them as searched for four
    // hours. A later march gets neither find nor experience, only the message and the way home.
    const bool is_first = ruins && rules::obj_alive(*ruins);
    std::string text = "Руины уже обыскали";
    if (is_first) {
        text = text::filled("Руины: %s", find_in_ruins(state, march, t));
        state.stats[Counter::ruins] += 1;
        state.kingdom->objects.change(ruins->id, [t](MapObject& searched) {
            searched.alive = false;
            searched.respawn_at = t + 4 * HOUR;
        });
    }
    // Copied so that the experience can be given without reading the march after `start_return`.
    const HeroId hero = march.hero;
    rules::start_return(state, march, t);
    if (is_first) rules::add_hero_exp(state, hero, EXP);
    state.toast(text);
}

}  // namespace

void rules::start_gather(GameState& state, Id id, Id object, std::int64_t t) {
    March* const march = march_by_id(state, id);
    const MapObject* const source = state.kingdom->objects.find(object);
    if (!march || !source) return;
    // A source without a count gives a plan of 0 here.
    const double amount = std::min(source->left.value_or(0), cargo_room(state, *march));
    const double rate = gather_rate(state, *march, *source);
    // The rate is fixed on arrival, so later bonuses do not shorten this work. 1500 units at 3000
    // per hour take 1800 seconds.
    const double seconds = amount / rate * static_cast<double>(HOUR);
    work_on(*march, {resource_of(*source), amount}, seconds, t);
    state.toast(text::filled("Отряд начал сбор: %s", obj_name(*source)));
}

void rules::start_search(GameState& state, Id id, std::int64_t t) {
    March* const march = march_by_id(state, id);
    if (!march) return;
    march->phase = MarchPhase::work;
    march->work_start = t;
    march->work_end = t + math::to_int<std::int64_t>(data().game.ruins_stay_s);
}

double rules::gather_got(const GameState& state, const March& march, std::int64_t t) {
    if (march.phase != MarchPhase::work || !march.gather) return 0;
    const auto done = static_cast<double>(t - march.work_start);
    const auto whole = static_cast<double>(std::max<std::int64_t>(1, march.work_end - march.work_start));
    // The share of time passed, cut to whole units: of 1500 in 1800 seconds, 601 seconds give 500.
    // The clamp keeps times before the start or after the end within the plan.
    const double got = std::trunc(march.gather->amount * math::clamp(done / whole, 0, 1));
    return still_there(state, march, got);
}

double rules::gathering_now(const GameState& state, std::optional<Resource> res) {
    double sum = 0;
    for (const March& march : state.marches)
        if (march.gather && (!res || march.gather->res == *res)) sum += gather_got(state, march, state.now());
    return sum;
}

// Phase and `work_end` stay as they are, so the caller must give the march its next state.
// `end_work` would take it for a search now that the plan is gone.
void rules::stop_gather(GameState& state, March& march, std::int64_t t) {
    if (march.phase == MarchPhase::work && march.gather) bank(state, march, gather_got(state, march, t), t);
}

void rules::pause_gather(GameState& state, March& march, std::int64_t t) {
    march.gather_pause.reset();
    if (march.phase != MarchPhase::work || !march.gather) return;
    // Has to come before `stop_gather`, which clears the plan and takes the gathered part out of
    // the source.
    const double rest = march.gather->amount - gather_got(state, march, t);
    march.gather_pause = GatherPause{.target = march.target,
                                     .kind = march.kind,
                                     .res = march.gather->res,
                                     .amount = rest,
                                     .end = march.work_end,
                                     .at = t,
                                     .to = march.to};
    stop_gather(state, march, t);
}

bool rules::resume_gather(GameState& state, Id id, std::int64_t t) {
    March* const march = march_by_id(state, id);
    if (!march || !march->gather_pause) return false;
    // The pause is used up even when nothing can be resumed.
    const GatherPause pause = *std::exchange(march->gather_pause, {});
    const MapObject* const source = obj(state, pause.target);
    const double amount =
        source ? std::min({pause.amount, source->left.value_or(0), cargo_room(state, *march)}) : 0;
    // Also keeps the division below sound, since `pause.amount` is at least `amount`.
    if (amount < 1) return false;
    // Keeps the old pace: if 900 units had 600 seconds to go and only 300 still fit, they take
    // 200.
    const double seconds = static_cast<double>(pause.end - pause.at) * amount / pause.amount;
    march->kind = pause.kind;
    march->target = pause.target;
    march->to = pause.to;
    work_on(*march, {pause.res, amount}, seconds, t);
    state.toast(text::filled("Отряд отбился и снова собирает: %s", obj_name(*source)));
    return true;
}

void rules::end_work(GameState& state, Id id, std::int64_t t) {
    March* const march = march_by_id(state, id);
    if (!march) return;
    if (!march->gather) return end_search(state, *march, t);
    // Banks the full plan, not `gather_got`, so the result does not hang on the exact second. It
    // reads `march.target`, hence before the way home begins.
    bank(state, *march, still_there(state, *march, march->gather->amount), t);
    start_return(state, *march, t);
}
