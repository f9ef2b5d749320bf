#include "server/services/vanished_marches.h"

#include <algorithm>

namespace {

constexpr std::int64_t REMEMBERED = 60;  // seconds

}  // namespace

void VanishedMarches::add(const MarchTarget& march, std::int64_t now) {
    constexpr std::size_t MANY = 200;
    gone_.push_back({march, now});
    if (gone_.size() > MANY)
        std::erase_if(gone_, [now](const Gone& gone) { return now - gone.at > REMEMBERED; });
}

bool VanishedMarches::has(const MarchTarget& march, std::int64_t now) const {
    return std::ranges::any_of(
        gone_, [&](const Gone& gone) { return gone.march == march && now - gone.at <= REMEMBERED; });
}
