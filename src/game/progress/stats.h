#pragma once

#include "base/json_reader.h"
#include "content/counters.h"
#include "content/ids.h"

/// What a player has done since the beginning.
struct PlayerStats {
    OrderedMap<Counter, double> counters;
    OrderedMap<BehemothId, bool> bosses;  ///< beaten ones
    OrderedMap<Id, double> kill;          ///< beaten soldiers by tier
    bool first_alliance = false;          ///< was ever in one

    double& operator[](Counter counter) { return counters[counter]; }
    double get(Counter counter) const { return counters.get(counter); }

    static constexpr Fields fields{field("bosses", &PlayerStats::bosses, omit_empty),
                                   field("kill", &PlayerStats::kill, omit_empty),
                                   field("first_alliance", &PlayerStats::first_alliance, omit_empty)};
    static constexpr auto keyless = std::tuple{&PlayerStats::counters};
    void write_other(json::Keys& keys) const;
    bool read_other(json::Reader& in, std::string_view key);
};
