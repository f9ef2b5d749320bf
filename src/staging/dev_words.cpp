/*
 * Splits words into keys and values, and reads values as lists or numbers.
 */
#include "staging/dev_words.h"

#include <cmath>
#include <cstdlib>

#include "base/text.h"

DevWords::DevWords(std::span<char* const> given) {
    for (const char* const word : given) add(word);
}

DevWords::DevWords(const std::vector<std::string>& given) {
    for (const std::string& word : given) add(word);
}

void DevWords::add(std::string_view word) {
    const std::size_t sign = word.find('=');
    // Only the first sign divides: "a=b=c" gives "a" and "b=c". Without one, `substr` up to `npos`
    // takes the whole word as the key.
    words_[std::string(word.substr(0, sign))] = sign == std::string_view::npos ? "" : word.substr(sign + 1);
}

double DevWords::number(const std::string& text) {
    // `strtod` reads as far as it can, so "12abc" is 12. "inf", "nan" and overflowing numbers
    // become 0, which keeps them out of later casts to int.
    const double number = std::strtod(text.c_str(), nullptr);
    return std::isfinite(number) ? number : 0;
}

std::vector<std::string> DevWords::list(const std::string& key) const {
    return has(key) ? text::split(words_.get(key), ",") : std::vector<std::string>();
}
