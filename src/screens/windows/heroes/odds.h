#pragma once

#include <string>

#include "content/summon.h"
#include "game/heroes/summon_record.h"

// A chest's chances, in words. They are read from the table by which it is opened.

namespace odds {

/// "Еда 1 000 и дерево 1 000".
std::string give_text(const Give& give);
/// Every sure gift, one in each line.
std::vector<std::string> guarantees(Chest chest);
const std::vector<Chance>& rates(Chest chest);

}  // namespace odds
