#pragma once

#include "game/season/events.h"
#include "game/season/pass.h"
#include "protocol/season.h"

// The week's event and the season's pass, as they are stored.

/// A run of an event, with all that players have done in it.
struct EventRecord : EventRun {
    OrderedMap<Id, std::int64_t> points;
    OrderedMap<Id, std::vector<int>> got;  ///< places of the milestones that each player has reached

    std::vector<Id> camps;      ///< of the undead, that stand on a map
    std::vector<Id> camps_for;  ///< the players who have had theirs

    // Of the tournament.
    OrderedMap<Id, int> base;            ///< each player's power at first; older versions had a lower one
    OrderedMap<Id, std::int64_t> bonus;  ///< points for other things than power
    OrderedMap<Id, BloodPoints> blood;
    OrderedMap<std::string, std::int64_t> scouted;  ///< by scout and city, "u1>u2": when it last counted

    static constexpr Fields fields{
        field("id", &EventRecord::id),          field("kind", &EventRecord::kind),
        field("i", &EventRecord::index),        field("start", &EventRecord::start),
        field("end", &EventRecord::end),        field("pts", &EventRecord::points),
        field("got", &EventRecord::got),        field("spawned", &EventRecord::camps),
        field("for", &EventRecord::camps_for),  field("power", &EventRecord::base),
        field("bonus", &EventRecord::bonus),    field("blood", &EventRecord::blood),
        field("scouted", &EventRecord::scouted)};
};

struct PassRecord : PassSeason {
    OrderedMap<Id, std::int64_t> points;
    OrderedMap<Id, std::vector<int>> claimed;  ///< levels

    static constexpr Fields fields{field("n", &PassRecord::number), field("start", &PassRecord::start),
                                   field("end", &PassRecord::end), field("sp", &PassRecord::points),
                                   field("claimed", &PassRecord::claimed)};
};

struct EventsRecord {
    EventRecord event;
    PassRecord pass;
    OrderedMap<Id, int> seen;  ///< the number of each player's last report that has given its points
    Id time_zone;              ///< "utc" once its times are those of UTC

    static constexpr Fields fields{field("cur", &EventsRecord::event), field("season", &EventsRecord::pass),
                                   field("seen", &EventsRecord::seen), field("tz", &EventsRecord::time_zone)};
};
