#include "game/march/status.h"

#include "base/format.h"
#include "base/text.h"
#include "game/march/fight_counts.h"
#include "game/march/gathering.h"
#include "game/march/orders.h"
#include "game/march/position.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "game/world.h"

namespace {

constexpr std::string_view SEPARATOR = " · ";
constexpr const char* FIGHT = "Бой!";
/// For so many seconds an army is shown as the victor it is.
constexpr double FRESH_FIGHT = 4;

/// In the order of `Resource`.
constexpr std::array OF_RESOURCE{"еды", "дерева", "камня", "золота", "маны"};

std::string under_way(const GameState& state, MarchKind kind) {
    switch (kind) {
        case MarchKind::attack:
            return "Идёт в атаку";
        case MarchKind::gather:
            return "Идёт на сбор";
        case MarchKind::ruins:
            return "Идёт к руинам";
        case MarchKind::scout:
            return "Разведка";
        case MarchKind::cart:
            return state.bw("Повозка рынка");
        case MarchKind::reinforce:
            return "В подкрепление";
        case MarchKind::move:
        case MarchKind::rally:
        case MarchKind::rally_go:
        case MarchKind::rally_join:
            break;
    }
    return "Марш";
}

std::string target_name(const GameState& state, const MarchTarget& target) {
    if (target.is_march()) {
        const auto march = state.world->field_obj(state, target);
        return march ? rules::obj_name(*march) : "";
    }
    const MapObject* const object = rules::obj(state, target);
    if (!object) return "";
    const std::string name = rules::obj_name(*object);
    return object->level > 0 ? text::filled("%s, ур. %d", name, object->level) : name;
}

bool has_just_fought(const GameState& state, const March& march) {
    return state.sys_time() - static_cast<double>(march.battle_at) < FRESH_FIGHT;
}

std::string fight_status(const GameState& state, const March& march) {
    if (!march.fight) return FIGHT;
    const auto seconds = std::max<std::int64_t>(0, state.now() - march.fight->start);
    if (march.fight->field_battle && !march.fight->enemy.name.empty())
        return text::filled("Бой: %s · %d с", march.fight->enemy.name, seconds);
    return text::filled("Бой · %d с", seconds);
}

std::string standing_status(const GameState& state, const March& march) {
    if (has_just_fought(state, march)) return "Победа · стоит";
    if (march.kind == MarchKind::rally_join) {
        const auto rally = state.world->rally(march.rally);
        if (!rally) return "В сборе · ждёт выхода";
        return text::filled("В сборе: %s · выход %s", rally->leader,
                            text::fmt_time(static_cast<double>(rally->launch_at) - state.sys_time()));
    }
    return text::filled("Стоит · %d, %d", static_cast<int>(march.to.x), static_cast<int>(march.to.y));
}

std::string garrison_status(const GameState& state, const March& march) {
    const MapObject* const city = rules::obj(state, march.target);
    return city ? "В городе союзника · " + rules::obj_name(*city) : "В городе союзника";
}

}  // namespace

MarchPhase rules::shown_phase(const GameState& state, const March& march) {
    return watched_second(state, march) ? MarchPhase::fight : march.phase;
}

Vec2 rules::shown_pos(const GameState& state, const March& march) {
    const bool is_watched = watched_fight(state, march);
    return march_pos(state, march, is_watched ? static_cast<double>(march.back_start) : state.sys_time());
}

std::string rules::march_status(const GameState& state, const March& march) {
    const std::string left = text::fmt_time(
        static_cast<double>(phase_eta(march, static_cast<std::int64_t>(state.sys_time())).first));
    switch (shown_phase(state, march)) {
        case MarchPhase::fight:
            return fight_status(state, march);
        case MarchPhase::fight_join:
            return "Подмога в бою";
        case MarchPhase::garrison:
            return garrison_status(state, march);
        case MarchPhase::idle:
            return standing_status(state, march);
        case MarchPhase::rally:
            if (has_just_fought(state, march)) return FIGHT;
            return march.army && !march.army->name.empty()
                       ? text::filled("В армии сбора: %s · %s", march.army->name, left)
                       : "В армии сбора";
        case MarchPhase::out:
            return text::filled("%s · %s", under_way(state, march.kind), left);
        case MarchPhase::work:
            if (has_just_fought(state, march)) return FIGHT;
            return (march.gather ? "Сбор · " : "Обыск · ") + left;
        case MarchPhase::back:
            return "Возвращается · " + left;
        case MarchPhase::srv:
            return has_just_fought(state, march) ? FIGHT : "";
    }
    return "";
}

std::string rules::march_status_full(const GameState& state, const March& march) {
    std::string status = march_status(state, march);
    if (march.phase == MarchPhase::work && march.gather)
        return status + std::string(SEPARATOR) + gather_line(state, march);
    if (march.phase != MarchPhase::out) return status;
    std::string aim = target_name(state, march.target);
    if (aim.empty())
        aim = text::filled("клетка %d, %d", static_cast<int>(march.to.x), static_cast<int>(march.to.y));
    status.insert(std::min(status.find(SEPARATOR), status.size()), " → " + aim);
    return status;
}

std::int64_t rules::soldiers_now(const GameState& state, const March& march) {
    return math::to_int<std::int64_t>(math::round(FightCounts().soldiers(state, march)));
}

std::string rules::gather_line(const GameState& state, const March& march) {
    if (!march.gather) return "";
    return text::filled("собрано %s / %s %s", text::fmt(gather_got(state, march, state.now())),
                        text::fmt(march.gather->amount),
                        OF_RESOURCE[static_cast<std::size_t>(march.gather->res)]);
}
