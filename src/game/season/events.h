#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/rewards.h"
#include "game/progress/day.h"

// The kingdom's events, one after the other, week after week. The clock alone says which one runs.

enum class EventKind : std::uint8_t { goblins, undead, power };
template <>
inline constexpr auto names_of<EventKind> = std::array{"goblins", "undead", "power"};

/// A part of an event, in seconds from the beginning of the week.
struct EventStage {
    const char* name;
    std::int64_t from, to;
    const char* description;
};

/// What is given when a player has reached so many points.
struct EventMilestone {
    int points;
    Reward reward;
};

struct LiveEvent {
    EventKind kind;
    std::int64_t from, to;  ///< in seconds from the beginning of the week
    const char *name, *description;
    std::vector<EventMilestone> milestones;
    std::vector<EventStage> stages;
};

/// A run of an event.
struct EventRun {
    int index = 0;   ///< in `EVENTS`
    std::string id;  ///< its kind, and the number of the week
    EventKind kind = EventKind::goblins;
    std::int64_t start = 0, end = 0;
};

namespace live {

inline constexpr std::int64_t CYCLE = 7 * DAY_S;
/// A Monday, 00:00 UTC: week 0 begins.
inline constexpr std::int64_t EPOCH = 1'791'763'200;
/// How many whole spans of so many seconds lie between it and a time; before it, a negative number.
std::int64_t spans_at(std::int64_t t, std::int64_t length);

/// Together they fill the week.
extern const std::array<LiveEvent, 3> EVENTS;

EventRun event_at(std::int64_t t);
/// The stage that runs at a time, or nothing for an event without stages.
std::optional<int> stage_of(const EventRun& run, std::int64_t t);

}  // namespace live
