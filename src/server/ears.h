#pragma once

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "base/id.h"

/// What each player has heard of others' deeds in the last minute. Once that is a lot, he hears of each of
/// them only one thing more: so thirty loud ones can't shout down a single friend.
class Ears {
  public:
    /// Whether the player hears this, too.
    bool hear(Id player, Id speaker, std::int64_t now) {
        constexpr std::int64_t MINUTE = 60;
        constexpr std::size_t ENOUGH = 20;
        std::vector<Word>& words = heard_[player];
        std::erase_if(words, [now](const Word& word) { return word.at <= now - MINUTE; });
        if (words.size() >= ENOUGH && std::ranges::count(words, speaker, &Word::speaker) > 0) return false;
        words.push_back({speaker, now});
        return true;
    }

  private:
    struct Word {
        Id speaker;
        std::int64_t at = 0;
    };
    std::unordered_map<Id, std::vector<Word>> heard_;
};
