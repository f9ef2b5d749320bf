/*
 * Holds what a simulated player wants to do, as a list in order of priority that `Newcomer::tap`
 * goes through from the top. The functions here try their candidates in turn and stop at the first
 * action that succeeds, so a call does one thing at most, and false lets the next wish have its
 * try. Buildings on the way to the town hall come first: `to_spare` sets the cost of the next step
 * aside, and other buildings, research and training may only use what is left.
 */
#include "players/wishes.h"

#include "content/game.h"
#include "content/research.h"
#include "content/talents.h"
#include "game/city/actions.h"
#include "game/heroes/actions.h"
#include "game/progress/actions.h"
#include "game/progress/guidance.h"
#include "players/errands.h"

namespace {

// Offers every task of the chapter and leaves it to the action to refuse those that cannot be
// claimed. Without a current chapter there is nothing to do.
bool claim_task(GameState& state) {
    const QuestChapter* const chapter = rules::current_chapter(state);
    return chapter && std::ranges::any_of(chapter->tasks, [&](const QuestTask& task) {
               return static_cast<bool>(action::claim_quest(state, task.id));
           });
}

bool claim_path(GameState& state) {
    for (int day = 1; day <= rules::ROOKIE_DAYS; ++day)
        if (action::claim_rookie(state, day)) return true;
    return false;
}

bool open_day_chest(GameState& state) {
    const int chests = static_cast<int>(data().game.activity.chests.size());
    for (int chest = 0; chest < chests; ++chest)
        if (action::claim_activity(state, chest)) return true;
    return false;
}

bool finish_building(GameState& state) {
    // Goes over a copy, since finishing a building may take its entry out of the queue while the
    // search still runs.
    return std::ranges::any_of(std::vector(state.build_queue), [&](const BuildEntry& entry) {
        return rules::can_finish_free(state, entry.key) && action::free_finish(state, entry.key);
    });
}

/// Buildings show it when there is enough to be worth a tap.
bool collect(GameState& state) {
    return std::ranges::any_of(rules::PROD, [&](BuildingId key) {
        // At least 30, or a twentieth of the capacity if that is more: a store for 400 is worth a
        // tap at 30, one for 2000 at 100.
        return rules::stored(state, key) >= std::max(30.0, 0.05 * rules::prod_capacity(state, key)) &&
               action::collect(state, key, true);
    });
}

/// The first building on the way to another one that can be started now.
BuildingId first_towards(const GameState& state, BuildingId goal) {
    // Searches in depth: if the goal is blocked, each missing requirement is tried in the same
    // way, and the first that can start wins. Empty when all of them are blocked, or when the goal
    // is held up by something other than a building. The requirements must not form a circle, or
    // this would not end.
    if (rules::upgrade_block(state, goal).empty()) return goal;
    for (const Requirement& need : rules::missing_requirements(state, goal))
        if (const BuildingId first = first_towards(state, need.key); !first.empty()) return first;
    return {};
}

bool build_town_hall(GameState& state) {
    const BuildingId next = first_towards(state, rules::TOWN_HALL);
    return !next.empty() && action::start_upgrade(state, next);
}

bool build_for_task(GameState& state) {
    return std::ranges::any_of(errands::open_tasks(state), [&](const QuestTask* task) {
        if (task->type != TaskType::building) return false;
        const BuildingId next = first_towards(state, task->key);
        return !next.empty() && action::start_upgrade(state, next);
    });
}

/// What he has beyond the cost of the next step towards the town hall, for which he saves.
Resources to_spare(const GameState& state) {
    Resources spare = state.resources;
    const BuildingId next = rules::build_step(state, rules::TOWN_HALL).key;
    // Once that step is in the queue, nothing has to be set aside for it.
    if (rules::building_queue_entry(state, next)) return spare;
    // With 500 in store and a cost of 300, 200 are to spare; with 200 in store it is 0, never
    // less.
    for (const auto& [res, amount] : rules::build_cost(state, next))
        spare[res] = std::max(0.0, spare.get(res) - amount);
    return spare;
}

bool can_spare(const GameState& state, const Resources& cost) {
    const Resources spare = to_spare(state);
    return std::ranges::all_of(cost, [&](const auto& part) { return part.second <= spare.get(part.first); });
}

/// While all that has to wait, the quickest of the others is built.
bool build_quickest(GameState& state) {
    BuildingId next;
    // Keeps the shortest building time among those that are free to start and can be paid from the
    // spare resources. Of equal ones the first in the data stays.
    for (const Building& building : data().buildings)
        if (rules::upgrade_block(state, building.id).empty() &&
            can_spare(state, rules::build_cost(state, building.id)) &&
            (next.empty() || rules::build_time(state, building.id) < rules::build_time(state, next)))
            next = building.id;
    return !next.empty() && action::start_upgrade(state, next);
}

/// The largest speedup of which nothing is lost, on the longest work.
bool hurry(GameState& state) {
    const auto longest = std::ranges::max_element(state.build_queue, {}, &BuildEntry::end);
    // Has to come before `longest` is used, as an empty queue gives its end.
    if (longest == state.build_queue.end()) return false;
    const std::int64_t left = longest->end - state.now();
    // Copied, because the speedup may change the queue to which `longest` points.
    const BuildingId key = longest->key;
    // From large to small: with 20 minutes left the 60 is too long, so a 15 is used if he has one,
    // else a 5.
    for (const Speedup size : {Speedup::min_60, Speedup::min_15, Speedup::min_5})
        if (left >= minutes_of(size) * 60 && state.speedups.get(size) > 0 &&
            action::use_speedup(state, QueueKind::build, key, size))
            return true;
    return false;
}

bool study(GameState& state) {
    return std::ranges::any_of(data().research.list, [&](const ResearchItem& item) {
        // Follows the order of the research list, not cost or time.
        return can_spare(state, rules::research_cost(state, item.id)) &&
               rules::research_block(state, item.id).empty() && action::start_research(state, item.id);
    });
}

/// Half of what he can spare may go into soldiers, of the best tier that each building trains.
bool train(GameState& state) {
    constexpr int SMALLEST = 20;
    const Resources spare = to_spare(state);
    for (const TroopType type :
         {TroopType::infantry, TroopType::archer, TroopType::cavalry, TroopType::mage, TroopType::flying}) {
        const std::vector<int> tiers = rules::tiers_available(state, type);
        if (tiers.empty()) continue;
        int n = rules::train_batch_max(state, type);
        // The scarcest resource sets the number: with 1000 to spare at 10 each, half of it pays
        // for 50 soldiers. The building's largest batch is the upper limit.
        for (const auto& [res, each] : rules::train_cost(state, type, tiers.back(), 1))
            n = std::min(n, math::to_int(spare.get(res) / 2 / each));
        // A batch under 20 is not started, and the next type gets its turn.
        if (n >= SMALLEST && rules::train_block(state, type, tiers.back(), n).empty() &&
            action::start_train(state, type, tiers.back(), n))
            return true;
    }
    return false;
}

bool open_chests(GameState& state) {
    // Gold is tried only when silver gives nothing.
    return action::summon(state, Chest::silver) || action::summon(state, Chest::gold);
}

/// Asks for each of the player's heroes whether something can be done for him.
template <class Deed>
bool for_any_hero(const GameState& state, Deed deed) {
    // The ids are copied first, because `deed` may change the heroes in the state.
    std::vector<HeroId> heroes;
    for (const auto& [id, record] : state.heroes) heroes.push_back(id);
    return std::ranges::any_of(heroes, deed);
}

bool raise_hero(GameState& state) {
    // For each hero a star is tried before a skill, and both before the next hero.
    return for_any_hero(state, [&](HeroId hero) {
        return action::hero_star(state, hero) ||
               (rules::can_upgrade_skill(state, hero) && action::upgrade_skill(state, hero));
    });
}

bool learn_talent(GameState& state) {
    return for_any_hero(state, [&](HeroId hero) {
        // Without a free point there is no need to search his branches.
        if (rules::talent_used(state, hero) >= rules::talent_points(state, hero)) return false;
        for (const TalentBranch* const branch : rules::hero_branches(hero))
            for (int node = 0; node < static_cast<int>(branch->nodes.size()); ++node)
                if (rules::talent_block(state, hero, branch->id, node).empty() &&
                    action::learn_talent(state, hero, branch->id, node))
                    return true;
        return false;
    });
}

/// The next stage of the ladder, with the highest heroes.
bool climb(GameState& state) {
    constexpr std::size_t TEAM = 3;
    if (rules::exp_tries_left(state) <= 0) return false;
    // The first stage without stars. When all of them have some, it stays at the last one.
    int stage = 1;
    while (stage < rules::EXP_STAGES && rules::exp_stars(state, stage) > 0) ++stage;
    std::vector<std::pair<int, HeroId>> heroes;
    // Levels are negated so that an ascending sort puts the highest first: 5, 9, 7 become -9, -7,
    // -5. The stable sort keeps heroes of the same level in the state's order. With fewer than
    // three heroes the team is smaller.
    for (const auto& [id, record] : state.heroes) heroes.emplace_back(-record.level, id);
    std::ranges::stable_sort(heroes, {}, &std::pair<int, HeroId>::first);
    std::vector<HeroId> team;
    for (const auto& [level, id] : heroes)
        if (team.size() < TEAM) team.push_back(id);
    return rules::expedition_block(state, stage, team).empty() &&
           action::expedition_fight(state, stage, team);
}

/// What the shops sell for gems and for the coins of expeditions, he takes in hours.
bool buy_speedups(GameState& state) {
    const auto offers = rules::shop_offers(state);
    return std::ranges::any_of(offers,
                               [&](const ShopItem* item) {
                                   // Only the first part of a reward is looked at, so each offer
                                   // needs at least one. The shop for expedition coins comes after
                                   // all these offers.
                                   return speedup_of(item->reward.begin()->kind) &&
                                          rules::buy_block(state, item->id).empty() &&
                                          action::buy(state, item->id);
                               }) ||
           (rules::exp_buy_block(state, "sp60").empty() && action::exp_buy(state, "sp60"));
}

bool heal(GameState& state) {
    // Waits until the last healing is over, so there is one batch at a time.
    return state.heal_queue.empty() && !rules::heal_part(state).empty() && action::start_heal(state);
}

/// A wish for which one action is enough.
template <const auto& ACTION>
bool does(GameState& state) {
    // Turns the action's own result into the plain bool that a `Wish` expects from its function.
    return static_cast<bool>(ACTION(state));
}

// The order matters: rewards come first, and the town hall before other buildings. The names are
// more than labels, as `Newcomer` compares them with the unwanted ones and books gains under them.
// `true` marks a wish that makes a visit count as rewarded.
constexpr std::array WISHES{
    Wish{"tasks", claim_task, true},
    Wish{"chapters", does<action::claim_chapter>, true},
    Wish{"login", does<action::claim_daily>, true},
    Wish{"day's chests", open_day_chest, true},
    Wish{"newcomer's path", claim_path, true},
    Wish{"free finishes", finish_building},
    Wish{"production", collect},
    Wish{"tasks' buildings", build_for_task},
    Wish{"town hall", build_town_hall},
    Wish{"other buildings", build_quickest},
    Wish{"speedups", hurry},
    Wish{"idle armies", errands::lead_on},
    Wish{"armies", errands::send_army},
    Wish{"scouts", errands::send_scouts},
    Wish{"healing", heal},
    Wish{"training", train},
    Wish{"research", study},
    Wish{"chests", open_chests},
    Wish{"heroes", raise_hero},
    Wish{"talents", learn_talent},
    Wish{"expeditions", climb},
    Wish{"shops", buy_speedups},
};

}  // namespace

// The list lives as long as the program, so a pointer to one of its wishes, as `Newcomer::tap`
// returns it, stays valid.
std::span<const Wish> wishes() { return WISHES; }
