/*
 * Decides whom the gates let through and tells players why not. make() turns the terrain's gates
 * into map objects with their guards; later the alliance written in a gate says who holds it.
 * open_for() is the one test of passing, on which shut_ids(), nearest_shut(), ring_block() and
 * view() rest. Throne gates also depend on a weekly window, kept in minutes since Monday and
 * compared with the time in the window's own zone.
 */
#include "kingdom/gates.h"

#include <fmt/core.h>

#include <algorithm>

#include "base/format.h"
#include "base/text.h"
#include "kingdom/garrison.h"

namespace gates {

namespace {

constexpr std::int64_t MINUTE = 60, HOUR = 3600, DAY = 86400;
constexpr int WEEK_MINUTES = 7 * 24 * 60;

// Second 0 fell on a Thursday, so three days are added to count from Monday: it gives minute 4320,
// or 4500 for MSK.
int week_minute(std::int64_t now, TimeZone zone) {
    constexpr std::int64_t EPOCH = 3 * DAY;  // time began on a Thursday
    const std::int64_t local = now + EPOCH + (zone == TimeZone::MSK ? 3 * HOUR : 0);
    return static_cast<int>(math::mod(local, 7 * DAY) / MINUTE);
}

// Needs a minute below 10080, as it picks one of seven days: 8340 is day 5 and 1140 minutes, so
// "сб 19:00".
std::string week_time_text(WeekTime time) {
    constexpr std::string_view DAYS[] = {"пн", "вт", "ср", "чт", "пт", "сб", "вс"};
    const int of_day = time.minute % 1440;
    return fmt::format("{} {:02}:{:02}", DAYS[time.minute / 1440], of_day / 60, of_day % 60);
}

// The reference matters: callers take begin() and end() from separate calls, and both must belong
// to one vector.
const std::vector<const MapObject*>& all(const Kingdom& kingdom) {
    return kingdom.objects.of(ObjectKind::gate);
}

/// The alliances that hold gates of a kind: "[ABC], [XYZ] и стража".
std::string holders_text(const Kingdom& kingdom, GateKind kind) {
    std::vector<std::string> tags;
    bool guarded = false;
    for (const MapObject* gate : all(kingdom)) {
        if (kind_of(*gate) != kind) continue;
        const std::string tag = "[" + gate->tag + "]";
        if (gate->alliance.empty())
            guarded = true;
        else if (std::find(tags.begin(), tags.end(), tag) == tags.end())
            tags.push_back(tag);
    }
    // Also the answer when there is no gate of the kind. barrier_text() compares with this very
    // word, so the two must change together.
    if (tags.empty()) return "стража";
    return text::join(tags, ", ") + (guarded ? " и стража" : "");
}

std::string barrier_text(const Kingdom& kingdom, Id aid, std::int64_t now, GateKind kind, Zone beyond) {
    const std::string closed = fmt::format("{} закрыт{}", ZONE_NAME[beyond], beyond == THRONE ? "" : "о");
    const std::string gate = cfg(kind).name.empty() ? std::string(name_of(kind)) : cfg(kind).name;
    const bool is_own = !aid.empty() && std::any_of(all(kingdom).begin(), all(kingdom).end(), [=](auto* own) {
        return kind_of(*own) == kind && own->alliance == aid;
    });
    if (is_own) {
        // Who holds a gate that is shut all the same stands before the throne.
        const auto wait = throne_wait(now);
        if (!wait) return text::filled("%s: %s открываются только в Битву за Трон", closed, gate);
        return text::filled("%s: %s открываются только в Битву за Трон (%s), до неё %s", closed, gate,
                            throne_window_text(), fmt_wait(*wait));
    }
    const std::string holders = holders_text(kingdom, kind);
    if (holders == "стража")
        return text::filled("%s: %s держит стража — пройти может только альянс, который их возьмёт", closed,
                            gate);
    return text::filled("%s: %s держит %s — пройти может только их альянс", closed, gate, holders);
}

// Zones by how deep they lie, and back: ring I, II, III, the throne.
int depth_of(Zone zone) { return (zone + 3) % 4; }
Zone zone_at(int depth) { return static_cast<Zone>((depth + 1) % 4); }

}  // namespace

Army owner_guard(GateKind kind) { return garrison::owner_guard(guard_army(kind), cfg(kind).owner_share); }

// A sub that names no kind counts as pass1.
GateKind kind_of(const MapObject& gate) {
    return kind_named<GateKind>(gate.sub.text()).value_or(GateKind::pass1);
}

std::vector<MapObject> make(const Terrain& terrain) {
    std::vector<MapObject> made;
    for (const GateSpec& spec : terrain.gates) {
        MapObject& gate = made.emplace_back();
        gate.id = spec.id;
        gate.kind = ObjectKind::gate;
        gate.sub = name_of(spec.sub);
        gate.name = spec.name;
        gate.level = cfg(spec.sub).garrison.level;
        gate.x = math::round(spec.p.x * 100) / 100;
        gate.y = math::round(spec.p.y * 100) / 100;
        gate.zone_inside = spec.zone_in;
        gate.zone_outside = spec.zone_out;
        gate.garrison = guard_army(spec.sub);
    }
    return made;
}

// The end is exclusive, so equal ends never open. A window across the end of the week has from
// above to: with 10020 and 60 it is open at minute 10050 and at minute 30.
bool throne_open(std::int64_t now, const std::optional<WeekWindow>& window) {
    if (!window) return false;
    const int minute = week_minute(now, window->tz), from = window->from.minute, to = window->to.minute;
    return from <= to ? from <= minute && minute < to : minute >= from || minute < to;
}

std::optional<std::int64_t> throne_wait(std::int64_t now, const std::optional<WeekWindow>& window) {
    if (!window) return {};
    if (throne_open(now, window)) return 0;
    // A start that has passed counts for next week. The seconds gone in the running minute are
    // taken off: 30 seconds into minute 8339, a start at 8340 is 30 seconds away.
    const int minutes = math::mod(window->from.minute - week_minute(now, window->tz), WEEK_MINUTES);
    return minutes * MINUTE - math::mod(now, MINUTE);
}

std::string throne_window_text() {
    const std::optional<WeekWindow>& window = cfg(GateKind::throne).window;
    if (!window) return {};
    return fmt::format("{} — {} {}", week_time_text(window->from), week_time_text(window->to),
                       name_of(window->tz));
}

// Shows two units at most and cuts off the rest: a day and 30 minutes is "1 д". Below an hour it
// rounds up instead, to one minute or more: 61 seconds give "2 мин", 0 gives "1 мин".
std::string fmt_wait(std::int64_t seconds) {
    seconds = std::max<std::int64_t>(seconds, 0);
    const std::int64_t days = seconds / DAY, hours = seconds % DAY / HOUR, minutes = seconds % HOUR / MINUTE;
    if (days > 0) return hours > 0 ? text::filled("%d д %d ч", days, hours) : text::filled("%d д", days);
    if (hours > 0)
        return minutes > 0 ? text::filled("%d ч %d мин", hours, minutes) : text::filled("%d ч", hours);
    return text::filled("%d мин", std::max<std::int64_t>(1, (seconds + MINUTE - 1) / MINUTE));
}

bool open_for(const Kingdom& kingdom, const MapObject& gate, Id aid, std::int64_t now) {
    if (kingdom.test_open) return true;
    // The empty aid must be turned away by itself: a gate without a holder has an empty alliance
    // too, and a player without one would match it.
    if (aid.empty() || gate.alliance != aid) return false;
    return kind_of(gate) != GateKind::throne || throne_open(now);
}

std::vector<Id> shut_ids(const Kingdom& kingdom, Id aid, std::int64_t now, std::span<const Vec2> near,
                         std::span<const Id> keep) {
    std::vector<Id> shut;
    for (const MapObject* gate : all(kingdom)) {
        if (open_for(kingdom, *gate, aid, now)) continue;
        if (std::find(keep.begin(), keep.end(), gate->id) != keep.end()) continue;
        // The distance depends on the gate's kind. A gate that has one of the points within it is
        // left off the list, though open_for() still calls it shut.
        const double reach = cfg(kind_of(*gate)).nav_r;
        const auto is_beside = [=](Vec2 p) { return p.distance(gate->at()) <= reach; };
        if (std::none_of(near.begin(), near.end(), is_beside)) shut.push_back(gate->id);
    }
    return shut;
}

// Null means that no fitting gate is shut. Of two gates equally far, the earlier one stays.
const MapObject* nearest_shut(const Kingdom& kingdom, Id aid, std::int64_t now, Vec2 p,
                              std::optional<GateKind> kind) {
    const MapObject* nearest = nullptr;
    for (const MapObject* gate : all(kingdom)) {
        if ((kind && kind_of(*gate) != *kind) || open_for(kingdom, *gate, aid, now)) continue;
        if (!nearest || gate->at().distance(p) < nearest->at().distance(p)) nearest = gate;
    }
    return nearest;
}

// Walks one depth at a time and stops at the first barrier where no gate is open; one open gate of
// the kind is enough. From ring II to the throne it goes from depth 1 to 3 and tests kinds 1 and
// 2. Equal zones take no step, and a map without gates blocks nothing.
std::optional<Barrier> ring_block(const Kingdom& kingdom, Id aid, std::int64_t now, Zone from, Zone to) {
    if (all(kingdom).empty()) return {};
    const int end = depth_of(to), step = depth_of(from) < end ? 1 : -1;
    for (int depth = depth_of(from); depth != end; depth += step) {
        // The barriers lie between the zones, and their kinds are told from the outer one inwards.
        const auto kind = static_cast<GateKind>(std::min(depth, depth + step));
        const bool is_open =
            std::any_of(all(kingdom).begin(), all(kingdom).end(), [&](const MapObject* gate) {
                return kind_of(*gate) == kind && open_for(kingdom, *gate, aid, now);
            });
        if (is_open) continue;
        const Zone beyond = zone_at(depth + step);
        return Barrier{kind, beyond, barrier_text(kingdom, aid, now, kind, beyond)};
    }
    return {};
}

Zone approach_zone(const MapObject& gate, Zone from) {
    const auto inside = static_cast<Zone>(gate.zone_inside.value_or(RING_II));
    const auto outside = static_cast<Zone>(gate.zone_outside.value_or(RING_I));
    if (from == inside || from == outside) return from;
    return depth_of(from) < depth_of(outside) ? outside : inside;
}

// pass and own can differ: the holder of a throne gate can't pass outside the battle, while
// test_open lets through those who hold nothing.
GateStatus view(const Kingdom& kingdom, const MapObject& gate, Id aid, Id uid, std::int64_t now) {
    const GateKind kind = kind_of(gate);
    const bool is_throne = kind == GateKind::throne;
    return {.id = gate.id,
            .sub = gate.sub,
            .name = gate.name,
            .level = gate.level,
            .alliance = gate.alliance,
            .tag = gate.tag,
            .since = gate.since,
            .garrison = gate.garrison,
            .garrison_n = garrison::troops_n(gate.garrison),
            .cap = math::to_int<std::int64_t>(cfg(kind).cap),
            .donors_n = static_cast<int>(gate.donors.size()),
            .mine = garrison::troops_n(gate.donors.get(uid)),
            .throne_open = is_throne && throne_open(now),
            .throne_wait = is_throne ? throne_wait(now).value_or(-1) : 0,
            .pass = open_for(kingdom, gate, aid, now),
            .own = !aid.empty() && gate.alliance == aid};
}

}  // namespace gates
