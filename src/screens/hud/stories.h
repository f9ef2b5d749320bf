#pragma once

#include <array>
#include <string>
#include <string_view>

#include "base/id.h"
#include "content/kinds.h"

// What the mentor of a people tells its new ruler.

/// The story before the first look at the city, line by line; null for a people without one.
const std::array<std::string_view, 3>* intro_lines(Race race);

/// A tip for one of the first tasks, in the words of the people; "" for all others.
std::string advice(Id task, Race race);

/// What he says when the story is over.
std::string first_hint(Race race);
