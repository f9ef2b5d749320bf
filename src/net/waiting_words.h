#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "base/record.h"

/// What the kingdom says to the player, each word once. He reads some of them later, one after the other:
/// those from while he was away, which come before his game does, and those that were too many at once.
class WaitingWords {
  public:
    struct Word {
        std::string text;
        std::int64_t until = 0;  ///< afterwards it needs no telling any more; 0: it always does
        std::int64_t now = 0;    ///< the kingdom's second in which it was said; 0: older ones don't say

        bool is_over(std::int64_t at) const { return until > 0 && until < at; }

        static constexpr Fields fields{field("text", &Word::text), field("until", &Word::until, omit_empty),
                                       field("now", &Word::now, omit_empty)};
    };
    static constexpr double READ = 2;  ///< seconds that the player needs for one

    explicit WaitingWords(std::string file);
    ~WaitingWords();
    WaitingWords(const WaitingWords&) = delete;
    WaitingWords& operator=(const WaitingWords&) = delete;

    /// False when the player knows a word: it comes again, perhaps on another way, when nobody there knows
    /// that it has arrived.
    bool hear(const Word& word);
    /// Takes the place of a word that is told at once. False when two have just been: no more are seen.
    bool take_place();

    /// Adds words that nobody else keeps any more: a file does, should the player leave before he has read
    /// them.
    void keep(std::vector<Word> words);
    /// The player reads something else for so many seconds.
    void pause(double seconds);
    /// The next one, once he has read the last. `now` is the kingdom's time.
    std::optional<std::string> next(std::int64_t now);
    /// Somebody else plays here.
    void clear();

  private:
    void save();

    std::string file_;
    std::vector<Word> words_;
    bool is_kept_ = false;  ///< in the file
    double next_at_ = 0;
    std::array<double, 2> told_at_{};  ///< when the last ones were told at once
    std::deque<Word> heard_;           ///< the last ones
};
