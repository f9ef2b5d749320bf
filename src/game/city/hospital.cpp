/*
 * Splits a fight's losses, finds beds for the wounded and heals as many as the stock pays for. The
 * wounded lie in `state.wounded` until `start_heal` moves some to `heal_queue`, which holds one
 * group at a time; `end_heal` returns that group to `state.troops`. Both places take up beds, so
 * starting to heal frees none.
 */
#include "game/city/hospital.h"

#include "base/format.h"
#include "content/game.h"
#include "game/city/buildings.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/city/troops.h"
#include "game/untold.h"

namespace {

constexpr double NEARLY_FULL = 0.85;

void end_heal(GameState& state, std::size_t, std::int64_t) {
    // Empties the queue and keeps its content in one step; from here on the beds are free and the
    // next healing may start.
    const HealEntry healed = std::exchange(state.heal_queue, {});
    const std::int64_t total = rules::troops_total(healed.troops);
    rules::add_to(state.troops, healed.troops);
    state.stats[Counter::healed] += static_cast<double>(total);
    // How many had come from a fight that was just broken off only the kingdom knows, and says so.
    if (!rules::is_untold(state, healed.start))
        state.toast(state.bw(text::filled(Toast::HEALED, "Госпиталь", total)));
}

/// Leaves out a soldier whose healing takes that resource, of the kind that has most of them.
void leave_one_out(const GameState& state, Army& part, Resource res) {
    // Picks the most numerous kind that costs `res`; on a tie the first one stays. `heal_part`
    // calls this only while the cost is above 0, so there is such a kind, and each call brings the
    // loop closer to its end.
    Troop kind;
    double most = 0;
    for (const auto& [troop, n] : part) {
        if (n <= most || rules::heal_cost(state, {{troop, n}}).get(res) <= 0) continue;
        kind = troop;
        most = n;
    }
    // The last one of a kind is erased rather than left at 0, so that `part.empty()` tells
    // `start_heal` when nobody can be healed.
    if (most > 1)
        part[kind] -= 1;
    else
        part.erase(kind);
}

}  // namespace

int rules::hospital_capacity(const GameState& state) {
    const int level = building_level(state, HOSPITAL);
    if (level < 1) return 0;
    const int beds = data().game.hospital_base + data().game.hospital_per_level * level;
    // Rounded down: 110 beds with a bonus of 0.25 make 137.5, thus 137.
    return math::to_int(math::round_down(beds * (1 + research_bonus(state, Bonus::hospital))));
}

std::int64_t rules::hosp_used(const GameState& state) {
    return troops_total(state.wounded) + troops_total(state.heal_queue.troops);
}

bool rules::hosp_full(const GameState& state) {
    const double beds = hospital_capacity(state);
    // 200 beds count as full from 170 on. Without a hospital this is false, not full.
    return beds > 0 && static_cast<double>(hosp_used(state)) >= beds * NEARLY_FULL;
}

// Rounds up for each kind and resource separately: at a share of 0.5, two kinds that cost 25 to
// train come to 13 each, 26 together and not 25.
Resources rules::heal_cost(const GameState& state, const Army& part) {
    Resources cost;
    for (const auto& [troop, count] : part)
        for (const auto& [res, amount] : train_cost(state, troop.type, troop.tier, std::trunc(count)))
            cost[res] += math::round_up(amount * data().game.heal_cost_share);
    return cost;
}

Army rules::heal_part(const GameState& state) {
    // The scarcest resource sets the share. If all wounded need 300 food and 100 is there, it is a
    // third: of 10 and 5 soldiers, 3 and 1 are healed. A negative stock counts as 0.
    double share = 1;
    for (const auto& [res, amount] : heal_cost(state, state.wounded))
        if (amount > 0) share = std::min(share, std::max(0.0, state.resources.get(res)) / amount);
    Army part;
    for (const auto& [troop, count] : state.wounded)
        if (const double healed = math::round_down(count * share); healed > 0) part[troop] = healed;
    // Each kind's cost was rounded up, so the whole may still be a little too dear.
    for (const Resource res : RES_KEYS)
        while (heal_cost(state, part).get(res) > std::max(0.0, state.resources.get(res)))
            leave_one_out(state, part, res);
    return part;
}

bool rules::start_heal(GameState& state) {
    if (!state.heal_queue.empty()) return false;
    Army part = heal_part(state);
    if (part.empty()) return false;
    pay(state, heal_cost(state, part));
    for (const auto& [troop, count] : part) state.wounded[troop] -= count;
    // Kinds with less than one whole soldier left are dropped.
    state.wounded.erase_if([](const auto& entry) { return entry.second < 1; });
    const std::int64_t now = state.now();
    const double seconds = std::max(5.0, army_size(part) * data().game.heal_s_per_unit);
    // `part` is moved away here, so whatever reads it has to come before.
    state.heal_queue = {{now, now + math::to_int<std::int64_t>(seconds)}, std::move(part)};
    state.commit();
    return true;
}

void rules::offer_healing(const GameState& state, NextEvent& next) {
    if (!state.heal_queue.empty() && !is_untold(state, state.heal_queue))
        next.offer(state.heal_queue.end, end_heal);
}

bool rules::rookie_guard(const GameState& state) {
    // Either is enough: a low town hall, however old the city, or a young city, however high its
    // hall. A missing hall counts as level 1.
    const RookieRules& rookie = data().game.rookie;
    return std::max(1, building_level(state, TOWN_HALL)) <= rookie.th_max ||
           static_cast<double>(state.now() - state.created_at) < rookie.hours * 3600;
}

LossSplit rules::loss_split(const Army& lost, LossKind kind, double spared) {
    const double light_share = math::clamp(data().game.loss.light_share, 0, 1);
    // `spared` is capped at 0.95, so a hero can't save quite everyone.
    const double kill_share =
        math::clamp(data().game.loss.kill_share[kind], 0, 1) * (1 - math::clamp(spared, 0, 0.95));
    LossSplit split;
    for (const auto& [troop, count] : lost) {
        const auto note = [troop = troop](Army& part, double n) {
            if (n > 0) part[troop] = n;
        };
        // The rest is found by subtraction, so nobody is lost to rounding. With a light share of
        // 0.25 and a kill share of 0.25, 101 soldiers give 25 light and 76 heavy, of whom 19 die
        // and 57 need a bed.
        const double n = math::round(count);
        const double light = math::round_down(n * light_share);
        const double heavy = n - light;
        const double dead = math::clamp(math::round(heavy * kill_share), 0, heavy);
        note(split.light, light);
        note(split.heavy, heavy);
        note(split.dead_rule, dead);
        note(split.wounded, heavy - dead);
    }
    return split;
}

void rules::loss_fields(Report& report, const LossSplit& split, LossKind kind) {
    report.loss_kind = kind;
    report.light = split.light;
    report.dead_rule = split.dead_rule;
}

Army rules::add_wounded(GameState& state, const Army& wounded, LossKind kind) {
    // May be below 0 when more lie here than there are beds; the clamp below then gives out none.
    double beds = hospital_capacity(state) - army_size(state.wounded) - army_size(state.heal_queue.troops);
    const bool go_home = kind == LossKind::pve || rookie_guard(state);
    Army dead;
    // Cleared on each call, so it tells of the latest wounded only.
    state.last_back_city.clear();
    for (const auto& [troop, count] : wounded) {
        const double n = math::round(count);
        // Beds go to the kinds in the order of the army: with 10 free, the first kind's 8 all get
        // one, and of the next kind's 5 only 2 do. The other 3 go home or die.
        const double put = math::clamp(n, 0, std::max(0.0, beds));
        beds -= put;
        if (put > 0) state.wounded[troop] += put;
        if (n - put <= 0) continue;
        if (go_home) {
            state.troops[troop] += n - put;
            state.last_back_city[troop] += n - put;
        } else {
            dead[troop] += n - put;
        }
    }
    return dead;
}
