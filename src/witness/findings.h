#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

/// What players were told otherwise than it was.
class Findings {
  public:
    /// Findings that differ only in numbers count as one kind. `example` tells of a single one.
    void note(int player, std::string_view what, std::string_view detail, const std::string& example);

    /// How many kinds there are that may not be.
    int faults() const;
    /// All of them, the most frequent first: how often, to how many players, why it may be, and examples.
    std::string text() const;

  private:
    struct Kind {
        int count = 0;
        std::set<int> players;
        std::string_view allowed;  ///< why; empty: it is a fault
        std::vector<std::string> examples;
    };
    std::map<std::string, Kind> kinds_;
};
