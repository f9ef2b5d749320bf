#include "mapview/shown_objects.h"

#include "game/march/others.h"
#include "game/state.h"
#include "mapview/battle_views.h"
#include "mapview/host.h"

namespace {

/// The kingdom forgets beaten camps, but a fight for one can be shown again.
std::optional<MapObject> camp_of_report(const GameState& game, Id id) {
    // Of other reports about it only the heads may be here.
    const auto report = std::ranges::find_if(game.reports, [id](const Report& one) {
        return one.target_id == id && one.kind == ReportKind::camp && one.pos && one.battle;
    });
    if (report == game.reports.end()) return {};
    const EnemyInfo& enemy = report->battle->enemy;
    MapObject camp{.id = id, .sub = enemy.sub, .level = enemy.level};
    camp.put_at(*report->pos);
    return camp;
}

}  // namespace

bool ShownObjects::look(const GameState& game, const MapHost& host, std::span<const Id> undecided) {
    const double now = game.sys_time();
    is_changed_ = false;
    for (const March& march : game.marches) await(march, now);
    for (const OtherMarch& march : host.others()) await(march, now);
    for (const Id object : undecided) {
        hold(object, now, true);
        if (find(object)) continue;
        if (const auto camp = camp_of_report(game, object)) {
            held_.push_back({*camp, now});
            is_changed_ = true;
        }
    }
    for (const FightView& fight : host.fights()) {
        const double last = static_cast<double>(fight.frames.size()) - 1;
        if (!fight.live && battle_views::seconds_of(fight, now) >= last) continue;
        const auto city = fight.wall ? Id::known("p_" + std::string(fight.uid.text())) : std::nullopt;
        hold(city.value_or(fight.target.object), now, true);
    }
    is_changed_ |= std::erase_if(held_, [now](const Held& held) { return held.until < now; }) > 0;
    return is_changed_;
}

/// What an attack has changed can be known some seconds before the fight is.
template <class Army>
void ShownObjects::await(const Army& army, double now) {
    constexpr double BEFORE = 1, AFTER = 4;
    const bool attacks = army.kind == MarchKind::attack || army.kind == MarchKind::rally_go;
    const auto arrive = static_cast<double>(army.arrive);
    if (attacks && army.phase == MarchPhase::out && arrive - BEFORE <= now && now < arrive + AFTER)
        hold(army.target.object, arrive + AFTER, false);
}

void ShownObjects::hold(Id id, double until, bool fights) {
    auto known = std::ranges::find(held_, id, [](const Held& held) { return held.object.id; });
    if (known == held_.end()) {
        const MapObject* const real = real_.find(id);
        if (!real) return;
        known = held_.insert(known, Held{*real, until});
        is_changed_ = true;
    }
    known->until = until;
    MapObject& object = known->object;
    if (!fights || !object.is_waiting()) return;
    // Nobody has seen it before, but whoever fights is not beaten yet.
    object.alive = true;
    object.left.reset();
    is_changed_ = true;
}

const MapObject* ShownObjects::find(Id id) const {
    for (const Held& held : held_)
        if (held.object.id == id) return &held.object;
    return real_.find(id);
}

std::vector<const MapObject*> ShownObjects::of(ObjectKind kind) const {
    return as_shown(real_.of(kind), [kind](const MapObject& object) { return object.kind == kind; });
}

std::vector<const MapObject*> ShownObjects::in(const Rect& cells) const {
    return as_shown(real_.in(cells), [&](const MapObject& object) { return cells.contains(object.at()); });
}

/// Some of them are gone already.
template <class Fits>
std::vector<const MapObject*> ShownObjects::as_shown(std::vector<const MapObject*> real, Fits fits) const {
    for (const Held& held : held_) {
        if (!fits(held.object)) continue;
        const auto found = std::ranges::find(real, held.object.id, &MapObject::id);
        if (found == real.end())
            real.push_back(&held.object);
        else
            *found = &held.object;
    }
    return real;
}
