#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

/// The last different words of a row in which many come again: instead of such a word, its place here can be
/// written, which is a single byte. Writer and reader keep one each and do the same with it.
template <class Word>
class Echo {
  public:
    static constexpr std::size_t COUNT = 255;  ///< also the place of a word that is not here

    std::size_t find(const Word& word) const {
        return static_cast<std::size_t>(std::find(words_.begin(), words_.end(), word) - words_.begin());
    }
    const Word& operator[](std::size_t place) const { return words_[place]; }

    /// Takes the place of the oldest one, and answers which that was.
    std::size_t add(const Word& word) {
        const std::size_t place = next_;
        words_[place] = word;
        next_ = (next_ + 1) % COUNT;
        return place;
    }

  private:
    std::array<Word, COUNT> words_{};
    std::size_t next_ = 0;
};
