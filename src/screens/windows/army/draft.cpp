#include "screens/windows/army/draft.h"

#include "base/format.h"
#include "base/text.h"
#include "content/world.h"
#include "game/city/hospital.h"
#include "game/march/squads.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "kit/settings.h"
#include "screens/windows/army/parts.h"

using Level = FightWarning::Level;

Draft::Draft(GameState& game, MarchTarget target, MarchKind kind, Vec2 to)
    : game(&game), target(target), kind(kind), to(to), stays(settings::get(settings::STAY)) {
    const MapObject* const at = object();
    army = rules::compose(
        game, at && kind == MarchKind::attack ? static_cast<std::size_t>(rules::rally_size(*at)) : 1);
}

const MapObject* Draft::object() const { return rules::obj(*game, target); }

bool Draft::can_stay() const {
    const MapObject* const there = object();
    if (!there || kind != MarchKind::attack || has_squads()) return false;
    switch (there->kind) {
        case ObjectKind::ai:
        case ObjectKind::boss:
        case ObjectKind::shrine:
        case ObjectKind::fort:
        case ObjectKind::afort:
            return true;
        default:
            return false;
    }
}

void Draft::gather_at(const AllianceView::Member& leader) {
    prospects_.gather_at(Id("p_" + std::string(leader.uid.text())), {leader.x, leader.y});
}

const MarchProspect& Draft::prospect() {
    return prospects_.of(*game, target, kind, to, rules::chosen_squads(army), has_squads());
}

void Draft::renew() {
    rules::recompose(*game, army);
    prospects_.forget();
}

std::string Draft::title() const {
    const char* const what = has_squads()                    ? "Сбор на бегемота: "
                             : kind == MarchKind::reinforce  ? "Подкрепление: "
                             : kind == MarchKind::rally      ? "Сбор альянса: "
                             : kind == MarchKind::rally_join ? "В сбор альянса: "
                                                             : "Поход: ";
    if (target.empty()) return what + cell_text(to);
    if (const MapObject* const there = object()) return what + rules::obj_name(*there);
    const std::optional<FieldMarch> march = game->world->field_obj(*game, target);
    return what + (march ? rules::obj_name(*march) : "");
}

std::string Draft::strength() {
    const MarchProspect& seen = prospect();
    return text::filled("Бойцов: %s · сила %s · груз %s", text::fmt(seen.soldiers), text::fmt(seen.power),
                        text::fmt(seen.load));
}

std::string Draft::way() {
    const MarchProspect& seen = prospect();
    std::vector<std::string> parts;
    if (seen.faster > 0) parts.push_back(text::filled("быстрее: по своей земле +%d %%", seen.faster));
    std::vector<std::string> over;
    if (seen.crossings.bridges > 0) over.emplace_back(seen.crossings.bridges > 1 ? "мосты" : "мост");
    if (seen.crossings.passes > 0) over.emplace_back(seen.crossings.passes > 1 ? "перевалы" : "перевал");
    if (seen.flies)
        parts.emplace_back("летуны — напрямик");
    else if (!over.empty())
        parts.push_back("через " + text::join(over, " и "));
    return text::join(parts, " · ");
}

std::string Draft::lateness() {
    const auto joined = rally ? game->world->rally(rally->joins) : std::nullopt;
    if (!joined || !prospect().seconds) return "";
    const double left = std::max(0.0, static_cast<double>(joined->launch_at) - game->sys_time());
    return *prospect().seconds > left
               ? text::filled("Отряд не успеет: сбор выйдет через %s", text::fmt_time(left))
               : "";
}

std::string Draft::enemy() {
    const MapObject* const there = object();
    const Behemoth* const behemoth =
        there && there->kind == ObjectKind::boss ? data().behemoth(there->sub) : nullptr;
    if (behemoth)
        return text::filled("Здоровье бегемота: %s из %s", text::fmt(there->hp_left.value_or(behemoth->hp)),
                            text::fmt(behemoth->hp));
    const double power = prospect().fight.enemy;
    return power > 0 ? text::filled("Сила врага: %s", text::fmt(power)) : "";
}

std::string Draft::beds() {
    const bool fights =
        kind == MarchKind::attack || kind == MarchKind::rally || kind == MarchKind::rally_join;
    return fights && rules::hosp_full(*game) ? full_hospital_text(*game) : "";
}

std::string Draft::chances() {
    const FightWarning& warning = prospect().fight;
    if (warning.level == Level::low)
        return text::filled("Враг сильнее: шанс низкий (ваша сила %s против %s)", text::fmt(warning.mine),
                            text::fmt(warning.enemy));
    if (warning.level == Level::none || !warning.forecast) return "";
    return text::filled("Шанс средний: в %d из %d боёв поражение (%s против %s)",
                        warning.forecast->runs - warning.forecast->wins, warning.forecast->runs,
                        text::fmt(warning.mine), text::fmt(warning.enemy));
}

std::string Draft::go() {
    const MarchProspect& seen = prospect();
    if (!seen.refusal.empty()) return seen.refusal;
    if (has_squads()) return "Начать сбор";
    if (kind == MarchKind::rally) return "Объявить сбор";
    const char* const what = kind == MarchKind::reinforce    ? "В подкрепление"
                             : kind == MarchKind::move       ? "Марш"
                             : kind == MarchKind::rally_join ? "В сбор"
                                                             : "В поход";
    return seen.seconds ? text::filled("%s · ⏱ %s", what, text::fmt_time(*seen.seconds)) : what;
}
