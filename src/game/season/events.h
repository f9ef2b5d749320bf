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

/// What gives points in an event. 0: nothing.
struct EventPoints {
    int goblins = 0;  ///< for each level of a beaten camp or band that isn't of the undead
    int undead = 0;   ///< for each level of a beaten camp of the undead
    int power = 0;    ///< one for so much power that a player has gained
    int city = 0;     ///< for a player's city that was taken
    int defence = 0;  ///< for a defence that held

    // While a bloody stage runs.
    int killed = 0, wounded = 0;  ///< one for so many enemies in fights between players
    int scouted = 0;              ///< for a player's city that was scouted
};

/// A part of an event, in seconds from its beginning.
struct EventStage {
    const char* name;
    std::int64_t from, to;
    std::string description;
    bool is_bloody = false;
};

/// What is given when a player has reached so many points.
struct EventMilestone {
    int points;
    Reward reward;
};

/// What a player did for his points, and how many that gives, in words.
struct EventDeed {
    std::string what, points;
    static constexpr auto row = std::tuple{&EventDeed::what, &EventDeed::points};
};

/// All that makes up an event.
struct LiveEvent {
    EventKind kind;
    std::int64_t from, to;  ///< in seconds from the beginning of the week
    const char* name;
    std::string description;
    const char *colour, *picture;
    EventPoints points;
    std::vector<EventMilestone> milestones;
    std::vector<EventStage> stages = {};
    std::string camps = {};  ///< everybody gets camps of this sort around his city, until the event ends

    /// What a player can't read in the description.
    std::vector<EventDeed> deeds() const;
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

/// One of each kind, in their order, one after the other. Together they fill the week.
extern const std::array<LiveEvent, names_of<EventKind>.size()> EVENTS;
inline const LiveEvent& row_of(EventKind kind) { return EVENTS[static_cast<std::size_t>(kind)]; }

EventRun event_at(std::int64_t t);
/// The stage that runs at a time, or nothing for an event without stages.
std::optional<int> stage_of(const EventRun& run, std::int64_t t);
bool is_bloody(const EventRun& run, std::int64_t t);

}  // namespace live
