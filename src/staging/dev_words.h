#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/ordered_map.h"

/// Words after the program's name with which a developer steers it: "key=value", or a bare key. The last of
/// several with the same key counts.
class DevWords {
  public:
    DevWords() = default;
    explicit DevWords(std::span<char* const> words);
    explicit DevWords(const std::vector<std::string>& words);

    void add(std::string_view word);

    bool empty() const { return words_.empty(); }
    bool has(const std::string& key) const { return words_.contains(key); }
    /// "" for a bare or absent key.
    std::string text(const std::string& key) const { return words_.get(key); }
    double real(const std::string& key) const { return number(text(key)); }
    /// The pieces between commas; none for an absent key.
    std::vector<std::string> list(const std::string& key) const;

    /// What such a text says; 0 when it is no number.
    static double number(const std::string& text);

    auto begin() const { return words_.begin(); }
    auto end() const { return words_.end(); }

  private:
    OrderedMap<std::string, std::string> words_;
};
