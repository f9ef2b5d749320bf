#include "players/errands.h"

#include <functional>
#include <numbers>

#include "base/math.h"
#include "content/game.h"
#include "game/city/buildings.h"
#include "game/city/sight.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/march/actions.h"
#include "game/march/forecast.h"
#include "game/march/marches.h"
#include "game/march/targets.h"
#include "game/progress/quests.h"
#include "game/progress/rookie.h"
#include "kingdom/kingdom.h"

namespace {

/// Some kind of object, and what an army does there.
struct Errand {
    ObjectKind object{};
    MarchKind kind = MarchKind::attack;
    int level = 0;          ///< 0 for any
    Id sub;                 ///< empty for any
    bool is_shown = false;  ///< a task leads to it, even through the fog

    bool fits(const MapObject& other) const {
        return other.kind == object && (level == 0 || other.level == level) &&
               (sub.empty() || other.sub == sub) && rules::obj_alive(other);
    }
};

/// What brings a task on; nothing for those that are done in the city.
std::optional<Errand> errand_of(const QuestTask& task) {
    switch (task.type) {
        case TaskType::defeat_camp:
            return Errand{.object = ObjectKind::camp, .level = task.level};
        case TaskType::ruins:
            return Errand{ObjectKind::ruins, MarchKind::ruins};
        case TaskType::gathered:
            if (task.res.only == Resource::mana) return Errand{ObjectKind::mana, MarchKind::gather};
            return Errand{.object = ObjectKind::node,
                          .kind = MarchKind::gather,
                          .sub = task.res.only ? Id(name_of(*task.res.only)) : Id()};
        case TaskType::raid_ai:
            return Errand{ObjectKind::ai};
        case TaskType::boss:
            return Errand{.object = ObjectKind::boss, .sub = Id(task.id_boss.text())};
        default:
            return std::nullopt;
    }
}

/// In the order in which they are tried. Behemoths send whole armies to the hospital, so they wait while he
/// saves for his town hall.
std::vector<Errand> errands_of(const GameState& state) {
    const bool saves = !rules::building_queue_entry(state, rules::TOWN_HALL);
    std::vector<Errand> all;
    for (const QuestTask* const task : errands::open_tasks(state)) {
        const auto errand = errand_of(*task);
        if (!errand || (saves && errand->object == ObjectKind::boss)) continue;
        all.push_back(*errand);
        all.back().is_shown = true;
    }
    for (int level = 3; level > 0; --level) all.push_back({.object = ObjectKind::camp, .level = level});
    all.push_back({ObjectKind::ruins, MarchKind::ruins});
    all.push_back({ObjectKind::node, MarchKind::gather});
    return all;
}

/// An army that waits to be told where to go.
struct Waiting {
    Squad squad;
    Vec2 at;
    std::function<bool(const MapObject&, MarchKind)> can_go;
    std::function<bool(const MapObject&, MarchKind)> go;
};

const MapObject* nearest(const GameState& state, const Errand& errand, const Waiting& army) {
    const MapObject* found = nullptr;
    for (const MapObject& object : state.kingdom->objects) {
        const bool is_nearer = !found || object.at().distance(army.at) < found->at().distance(army.at);
        if (is_nearer && errand.fits(object) && (errand.is_shown || rules::is_revealed(state, object.at())) &&
            std::ranges::find(state.marches, MarchTarget(object.id), &March::target) == state.marches.end() &&
            army.can_go(object, errand.kind))
            found = &object;
    }
    return found;
}

/// Whether the army is sure to win, and strong enough not to pay for it with half of its soldiers.
bool is_easy(const GameState& state, const Waiting& army, const MapObject& target, MarchKind kind) {
    constexpr double STRONGER = 1.25;
    const FightWarning warning = rules::fight_warn(state, std::span(&army.squad, 1), target, kind);
    return warning.level == FightWarning::Level::none && warning.mine >= STRONGER * warning.enemy;
}

/// Sends it on the first errand that is easy.
bool send(const GameState& state, const Waiting& army) {
    return std::ranges::any_of(errands_of(state), [&](const Errand& errand) {
        const MapObject* const target = nearest(state, errand, army);
        return target && is_easy(state, army, *target, errand.kind) && army.go(*target, errand.kind);
    });
}

/// Soldiers stay at home when a task wants a raid beaten back and one is on its way.
bool awaits_raid(const GameState& state) {
    const auto tasks = errands::open_tasks(state);
    return !state.incoming.empty() &&
           std::ranges::any_of(tasks, [](const QuestTask* task) { return task->type == TaskType::defend; });
}

}  // namespace

std::vector<const QuestTask*> errands::open_tasks(const GameState& state) {
    std::vector<const QuestTask*> open;
    const auto add = [&](const std::vector<QuestTask>& tasks) {
        for (const QuestTask& task : tasks)
            if (!rules::quest_progress(state, task).done()) open.push_back(&task);
    };
    if (const QuestChapter* const chapter = rules::current_chapter(state)) add(chapter->tasks);
    const int days = std::min(rules::account_day(state), rules::ROOKIE_DAYS);
    for (int day = 0; day < days; ++day)
        add(data().game.rookie_path.days.at(static_cast<std::size_t>(day)).tasks);
    return open;
}

HeroId errands::free_hero(const GameState& state) {
    if (rules::armies_out(state) >= rules::march_slots(state)) return {};
    HeroId best;
    int level = 0;
    for (const auto& [id, record] : state.heroes)
        if (record.level > level && !rules::hero_busy(state, id)) best = id, level = record.level;
    return best;
}

Army errands::army_for(const GameState& state, HeroId hero, double most) {
    const auto all = static_cast<double>(rules::troops_total(state.troops));
    const double share = std::min(most, rules::march_capacity(state, hero) / std::max(all, 1.0));
    Army army;
    for (const auto& [troop, count] : state.troops)
        if (const double part = std::floor(count * share); part > 0) army[troop] = part;
    return army;
}

bool errands::send_army(GameState& state) {
    constexpr int SMALLEST = 50;
    const HeroId hero = free_hero(state);
    if (hero.empty() || awaits_raid(state) || rules::armies_out(state) >= rules::march_slots(state))
        return false;
    const Army army = army_for(state, hero);
    if (rules::troops_total(army) < SMALLEST) return false;
    const auto can_go = [&](const MapObject& target, MarchKind kind) {
        return rules::march_block(state, target.id, army, hero, kind).empty();
    };
    const auto go = [&](const MapObject& target, MarchKind kind) {
        return static_cast<bool>(action::send_march(state, target.id, army, hero, kind));
    };
    return send(state, {{.hero = hero, .troops = army}, state.home_pos(), can_go, go});
}

bool errands::lead_on(GameState& state) {
    constexpr double FRESH = 0.8;  ///< the share of its soldiers with which an army goes on
    const auto idle = std::ranges::find(state.marches, MarchPhase::idle, &March::phase);
    if (idle == state.marches.end()) return false;
    const Id id = idle->id;
    const Squad squad{.hero = idle->hero, .troops = idle->troops};
    const auto can_go = [&](const MapObject& target, MarchKind kind) {
        return rules::redirect_block(state, id, target.id, kind, {}).empty();
    };
    const auto go = [&](const MapObject& target, MarchKind kind) {
        return static_cast<bool>(action::redirect(state, id, target.id, kind));
    };
    const bool is_fresh = static_cast<double>(rules::troops_total(squad.troops)) >= FRESH * idle->initial;
    return (is_fresh && send(state, {squad, idle->to, can_go, go})) || action::recall(state, id);
}

bool errands::send_scouts(GameState& state) {
    constexpr double STEP = 6, FARTHEST = 60;
    constexpr int DIRECTIONS = 12;
    if (std::ranges::find(state.marches, MarchKind::scout, &March::kind) != state.marches.end()) return false;
    for (double far = STEP; far < FARTHEST; far += STEP)
        for (int i = 0; i < DIRECTIONS; ++i) {
            const double angle = 2 * std::numbers::pi * i / DIRECTIONS;
            const Vec2 point = state.home_pos() + Vec2{math::cos(angle), math::sin(angle)} * far;
            const double side = state.kingdom->size();
            const bool is_inside = point.x > 0 && point.y > 0 && point.x < side && point.y < side;
            if (is_inside && !rules::is_revealed(state, point) &&
                action::send_march(state, MarchTarget(), Army(), HeroId(), MarchKind::scout, point))
                return true;
        }
    return false;
}
