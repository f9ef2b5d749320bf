#pragma once

#include <string>
#include <vector>

#include "screens/shell/body.h"

/// What the window of the day is made of.
namespace daily {

/// A day of the week of rewards, as its circle shows it.
struct StreakDay {
    bool got = false, today = false;

    friend bool operator==(const StreakDay&, const StreakDay&) = default;
};
/// `next` is the place of the next reward, which may `wait` for the player today; `streak` counts the days on
/// which he came in a row.
std::vector<StreakDay> streak_days(int count, int next, bool waits, int streak);

/// "05:07" of hours and minutes.
std::string hours_text(int seconds);

/// Takes today's reward for coming.
void claim(Shell& shell);

void add_streak(Body& body);
void add_activity(Body& body);

}  // namespace daily
