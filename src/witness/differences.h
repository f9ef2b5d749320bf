#pragma once

#include <map>
#include <set>
#include <string>

#include "game/save_state.h"

/// A value as a client has it and as its kingdom does; empty where one lacks it.
struct Difference {
    std::string client, kingdom;

    friend bool operator==(const Difference&, const Difference&) = default;
};
/// By where they stand: "marches[2].arrive".
using Differences = std::map<std::string, Difference>;

/// What differs between two texts of one record.
Differences differences(const std::string& client, const std::string& kingdom, const std::string& name);
/// What differs between two states of a player in all that travels. How a fight goes is played by whoever
/// looks at it: only that it is there, and its end, count.
Differences differences(const SaveState& client, const SaveState& kingdom);

/// Tells news that are late from what a client never gets to know.
class LastingDifferences {
  public:
    /// Takes what differs now. Answers what has done so for longer than `late` seconds, each once.
    Differences follow(Differences now, double late);
    void forget() { since_.clear(); }

  private:
    struct Since {
        Difference values;
        double at = 0;
    };
    std::map<std::string, Since> since_;
    std::set<std::string> told_;
};
