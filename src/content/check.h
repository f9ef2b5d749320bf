#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <span>
#include <string>
#include <vector>

class Data;

// What the tables have to fulfil together, beyond what their types say. A rule is one sentence about one
// file, with a test that names the places where it does not hold.

namespace content {

struct Problem {
    std::string file;
    std::string place;
    std::string reason;
    std::string text() const { return file + ": " + place + ": " + reason; }
};

/// Collects the places where a rule does not hold.
class Places {
  public:
    template <class... Parts>
    void unless(bool sound, fmt::format_string<Parts...> place, const Parts&... parts) {
        if (!sound) found_.push_back(fmt::vformat(place, fmt::make_format_args(parts...)));
    }
    const std::vector<std::string>& found() const { return found_; }

  private:
    std::vector<std::string> found_;
};

bool holds(const auto& list, const auto& item) { return std::ranges::find(list, item) != list.end(); }

struct Rule {
    const char* file;
    const char* demand;
    void (*test)(const Data& data, Places& places);
};

extern const std::span<const Rule> CITY_RULES, HERO_RULES, WORLD_RULES, GAME_RULES, REWARD_RULES;

/// All that is wrong, in the order of the rules.
std::vector<Problem> check(const Data& data);

}  // namespace content
