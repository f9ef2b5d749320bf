#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/record.h"

/// What the player reads later, one after the other: words from while he was away, which come before his game
/// does, and those that were too many at once.
class WaitingWords {
  public:
    struct Word {
        std::string text;
        std::int64_t until = 0;  ///< afterwards it needs no telling any more; 0: it always does

        static constexpr Fields fields{field("text", &Word::text), field("until", &Word::until, omit_empty)};
    };
    static constexpr double READ = 2;  ///< seconds that the player needs for one

    explicit WaitingWords(std::string file);
    ~WaitingWords();
    WaitingWords(const WaitingWords&) = delete;
    WaitingWords& operator=(const WaitingWords&) = delete;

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
};
