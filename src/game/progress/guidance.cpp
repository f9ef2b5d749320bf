#include "game/progress/guidance.h"

#include <algorithm>
#include <cmath>

#include "base/format.h"
#include "base/text.h"
#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/resources.h"
#include "game/city/troops.h"
#include "game/march/refusals.h"
#include "game/march/routes.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"

namespace {

using Place = QuestTarget::Place;

const BuildingId BARRACKS{"barracks"}, FARM{"farm"};
/// The band that the first chapter sends its player to.
const Id FIRST_CAMP{"goblin_0"}, FIRST_CAMP_TASK{"c1_camp"};

QuestTarget at_building(BuildingId key, std::string toast = {}) {
    return {.place = Place::building, .building = key, .toast = std::move(toast)};
}

bool in_queue(const GameState& state, BuildingId key) { return rules::building_queue_entry(state, key); }

/// What stands in the way of the next level although it is being built already: "Стена 2 (строится)".
std::string awaited(const GameState& state, BuildingId key) {
    std::vector<std::string> parts;
    for (const Requirement& missing : rules::missing_requirements(state, key))
        parts.push_back(
            text::filled("%s %d (строится)", data().building_name(missing.key, state.race), missing.level));
    return text::join(parts, ", ");
}

QuestTarget to_build(const GameState& state, const QuestTask& task) {
    const std::string& name = data().building_name(task.key, state.race);
    if (rules::building_level(state, task.key) >= task.level) return at_building(task.key);
    const Requirement step = rules::build_step(state, task.key);
    if (step.key == task.key) {
        const std::string waits = awaited(state, task.key);
        if (waits.empty()) return at_building(task.key);
        return at_building(task.key, text::filled("Для «%s %d» ждём: %s", name, task.level, waits));
    }
    QuestTarget target =
        at_building(step.key, text::filled("Для «%s %d» сначала нужно: %s %d", name, task.level,
                                           data().building_name(step.key, state.race), step.level));
    target.step_level = step.level;
    target.goal = {task.key, task.level};
    return target;
}

QuestTarget to_collect(const GameState& state) {
    BuildingId fullest;
    double most = -1;
    for (const BuildingId key : rules::PROD) {
        if (rules::building_level(state, key) == 0) continue;
        const double stored = rules::stored(state, key);
        if (stored > most) fullest = key, most = stored;
    }
    QuestTarget target = at_building(fullest.empty() ? FARM : fullest);
    target.collects = true;
    return target;
}

QuestTarget to_grow(const GameState& state) {
    BuildingId lowest;
    int least = 0;
    for (const auto& [key, level] : state.buildings) {
        if (!lowest.empty() && level >= least) continue;
        if (rules::upgrade_block(state, key).empty()) lowest = key, least = level;
    }
    return at_building(lowest.empty() ? BARRACKS : lowest,
                       "Сила растёт от зданий, обученных войск и исследований");
}

ObjectKind kind_for(const QuestTask& task) {
    switch (task.type) {
        case TaskType::gathered:
            return task.res.only == Resource::mana ? ObjectKind::mana : ObjectKind::node;
        case TaskType::ruins:
            return ObjectKind::ruins;
        case TaskType::raid_ai:
            return ObjectKind::ai;
        case TaskType::boss:
            return ObjectKind::boss;
        default:
            return ObjectKind::camp;
    }
}

bool fits(const GameState& state, const QuestTask& task, const MapObject& object) {
    if (task.type == TaskType::defeat_camp) {
        const bool first_steps = task.level == 1 && !state.quest_claimed.contains(FIRST_CAMP_TASK);
        const bool of_event = object.event || object.id.text().starts_with('e');
        return object.level == task.level && !of_event && (!first_steps || object.sub == FIRST_CAMP);
    }
    if (task.type == TaskType::gathered)
        return !task.res.only || task.res.only == Resource::mana || object.sub == Id(name_of(*task.res.only));
    if (task.type == TaskType::boss) return task.id_boss.empty() || object.sub == task.id_boss;
    return true;
}

/// What speaks against an object as a target, the worst first.
struct Drawbacks {
    bool is_behind_gates = false;  ///< that are shut for the player
    bool has_shield = false;
    double distance = 0;  ///< squared

    friend auto operator<=>(const Drawbacks&, const Drawbacks&) = default;
};

QuestTarget to_object(const GameState& state, const QuestTask& task) {
    if (!state.kingdom) return {};
    const Vec2 home = state.home_pos();
    const MapObject* best = nullptr;
    Drawbacks least;
    for (const MapObject* const object : state.kingdom->objects.of(kind_for(task))) {
        Drawbacks its{.distance = (object->at() - home).length_squared()};
        if ((best && its >= least) || !rules::obj_alive(*object) || !fits(state, task, *object)) continue;
        its.is_behind_gates = !rules::ring_block_to(state, home, object->at(), object->id).empty();
        its.has_shield = !rules::target_block(state, object->id).empty();
        if (!best || its < least) best = object, least = its;
    }
    if (!best) return {};
    return {.place = Place::object, .object = best->id};
}

QuestTarget to_scout(const GameState& state) {
    if (const auto cell = rules::scout_cell(state)) return {.place = Place::fog, .cell = *cell};
    return {.toast = rules::scout_going(state) ? "Разведчики в пути — задание засчитается, когда они дойдут"
                                               : "Туман вокруг уже разведан — разведчики открыли всю карту"};
}

/// The pieces of the fog around the city, one ring after the other.
class FogSearch {
  public:
    explicit FogSearch(const GameState& state) : state_(state), fog_(state.fog), side_(fog_.side()) {}

    std::optional<Vec2> nearest() {
        if (side_ == 0 || fog_.chunk() == 0) return {};
        const int home = fog_.place_of(state_.home_pos());
        const int row = home / side_, column = home % side_;
        const int rings = std::max({row, column, side_ - 1 - row, side_ - 1 - column});
        for (int r = 0; r <= rings; ++r) {
            // Whatever lies in this ring or beyond it is at least so far away.
            if (best_ && (r - 1) * fog_.chunk() - 1 > distance_) break;
            look_at_ring(row, column, r);
        }
        return best_ ? std::optional(middle_of(*best_)) : std::nullopt;
    }

  private:
    void look_at_ring(int row, int column, int r) {
        for (int y = std::max(0, row - r); y <= std::min(side_ - 1, row + r); ++y) {
            const bool is_edge = std::abs(y - row) == r;
            for (int x = column - r; x <= column + r; x += is_edge || r == 0 ? 1 : 2 * r)
                if (x >= 0 && x < side_) look_at(y * side_ + x);
        }
    }

    void look_at(int place) {
        if (fog_.is_open(place)) return;
        const Vec2 middle = middle_of(place);
        const double away = middle.distance(state_.home_pos());
        if (best_ && (away > distance_ || (away == distance_ && place > *best_))) return;
        if (rules::scout_going(state_, middle) || !leads_there(middle)) return;
        best_ = place;
        distance_ = away;
    }

    /// Many pieces lie behind shut gates or in forest: one sees that without looking for a way.
    bool leads_there(Vec2 cell) const {
        const Vec2 home = state_.home_pos();
        return !rules::forest_cell(state_, cell) && rules::ring_block_to(state_, home, cell).empty() &&
               !rules::march_route(state_, home, cell, {}).fallback;
    }

    Vec2 middle_of(int place) const {
        const double last = state_.kingdom->size() - 1;
        const auto along = [&](int at) { return std::floor(std::min((at + 0.5) * fog_.chunk(), last)); };
        return {along(place % side_), along(place / side_)};
    }

    const GameState& state_;
    const Fog& fog_;
    const int side_;
    std::optional<int> best_;
    double distance_ = 0;
};

}  // namespace

const QuestTask* rules::current_quest(const GameState& state) {
    const QuestChapter* const chapter = current_chapter(state);
    if (!chapter) return nullptr;
    const QuestTask* first = nullptr;
    for (const QuestTask& task : chapter->tasks) {
        if (state.quest_claimed.contains(task.id)) continue;
        if (quest_progress(state, task).done()) return &task;
        if (!first) first = &task;
    }
    return first;
}

bool rules::heal_quest_on(const GameState& state) {
    if (!hosp_full(state) || !state.heal_queue.empty() || troops_total(state.wounded) == 0) return false;
    const QuestTask* const task = current_quest(state);
    return task ? !quest_progress(state, *task).done() : !chapter_complete(state);
}

QuestTarget rules::quest_target(const GameState& state, const QuestTask& task) {
    switch (task.type) {
        case TaskType::building:
            return to_build(state, task);
        case TaskType::trained: {
            QuestTarget target = at_building(BARRACKS);
            target.opens = true;
            return target;
        }
        case TaskType::collect:
            return to_collect(state);
        case TaskType::defeat_camp:
        case TaskType::gathered:
        case TaskType::ruins:
        case TaskType::raid_ai:
        case TaskType::boss:
            return to_object(state, task);
        case TaskType::hero_level:
            return {.place = Place::heroes};
        case TaskType::alliance:
            if (state.is_offline()) return {.toast = "Альянсы — в королевстве"};
            return {.place = Place::alliance};
        case TaskType::scout:
            return to_scout(state);
        case TaskType::defend:
            return at_building(
                WALL, "Засчитается, когда город отобьёт набег: крепче стена и войска дома — меньше потерь");
        case TaskType::power:
            return to_grow(state);
    }
    return {};
}

Requirement rules::build_step(const GameState& state, BuildingId key) {
    constexpr int MOST_STEPS = 8;
    Requirement step{key, 0};
    for (int i = 0; i < MOST_STEPS; ++i) {
        if (!state.buildings.contains(step.key) || in_queue(state, step.key)) break;
        const std::vector<Requirement> missing = missing_requirements(state, step.key);
        const auto next =
            std::ranges::find_if(missing, [&](const Requirement& one) { return !in_queue(state, one.key); });
        if (next == missing.end()) break;
        step = *next;
    }
    return step;
}

std::optional<Vec2> rules::scout_cell(const GameState& state) { return FogSearch(state).nearest(); }

const March* rules::scout_going(const GameState& state, std::optional<Vec2> cell) {
    const auto goes_there = [&](const March& march) {
        if (march.kind != MarchKind::scout || march.phase != MarchPhase::out || !march.target.empty())
            return false;
        return !cell || state.fog.place_of(march.to) == state.fog.place_of(*cell);
    };
    const auto found = std::ranges::find_if(state.marches, goes_there);
    return found == state.marches.end() ? nullptr : &*found;
}
