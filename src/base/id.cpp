#include "base/id.h"

#include <deque>
#include <string>
#include <unordered_map>

namespace {

struct Known {
    std::deque<std::string> texts{""};
    std::unordered_map<std::string_view, std::uint32_t> numbers{{texts.front(), 0}};
};

Known& known_texts() {
    static Known known;
    return known;
}

}  // namespace

Id::Id(std::string_view text) {
    if (text.empty()) return;
    Known& known = known_texts();
    const auto found = known.numbers.find(text);
    if (found != known.numbers.end()) {
        number_ = found->second;
        return;
    }
    number_ = static_cast<std::uint32_t>(known.texts.size());
    known.numbers.emplace(known.texts.emplace_back(text), number_);
}

std::optional<Id> Id::known(std::string_view text) {
    const Known& known = known_texts();
    const auto found = known.numbers.find(text);
    if (found == known.numbers.end()) return std::nullopt;
    Id id;
    id.number_ = found->second;
    return id;
}

std::string_view Id::text() const { return known_texts().texts[number_]; }
