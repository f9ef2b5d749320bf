#include "witness/findings.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

/// What client and kingdom may tell differently.
struct Allowed {
    std::string_view what, detail, reason;  ///< a part of the detail
};
constexpr Allowed ALLOWED[] = {
    {"", "Собрано ресурсов: ", "production goes on while the order travels"},
    {"stays different", "marches[#].chase_t", "only the kingdom leads hunters"},
    {"stays different", "marches[#].tgt_ph", "only the kingdom leads hunters"},
    {"refused what the client had foreseen", "ask_help", "in the last minutes a second decides"},
    {"refused what the client had foreseen", "free_finish", "in the last minutes a second decides"},
    {"refused what the client had foreseen", "use_speedup", "the work has just ended by itself"},
    {"refused what the client had foreseen", "halt ", "the army has just come home by itself"},
    {"refused what the client had foreseen", "set_avatar Слишком часто", "only the kingdom counts seconds"},
};

std::string without_numbers(std::string_view text) {
    std::string kind;
    for (const char c : text) {
        const bool is_digit = c >= '0' && c <= '9';
        if (!is_digit)
            kind += c;
        else if (!kind.ends_with('#'))
            kind += '#';
    }
    return kind;
}

std::string_view reason_for(std::string_view what, std::string_view detail) {
    const auto* const allowed = std::ranges::find_if(ALLOWED, [&](const Allowed& each) {
        return (each.what.empty() || each.what == what) && detail.find(each.detail) != detail.npos;
    });
    return allowed == std::end(ALLOWED) ? "" : allowed->reason;
}

}  // namespace

void Findings::note(int player, std::string_view what, std::string_view detail, const std::string& example) {
    constexpr std::size_t EXAMPLES = 3;
    const std::string form = without_numbers(detail);
    auto [place, is_new] = kinds_.try_emplace(fmt::format("{}: {}", what, form));
    Kind& kind = place->second;
    if (is_new) kind.allowed = reason_for(what, form);
    ++kind.count;
    kind.players.insert(player);
    if (kind.examples.size() < EXAMPLES) kind.examples.push_back(example);
}

int Findings::faults() const {
    return static_cast<int>(
        std::ranges::count_if(kinds_, [](const auto& each) { return each.second.allowed.empty(); }));
}

std::string Findings::text() const {
    std::vector<const std::pair<const std::string, Kind>*> all;
    for (const auto& each : kinds_) all.push_back(&each);
    std::ranges::stable_sort(all, std::greater(), [](const auto* each) { return each->second.count; });
    std::string text;
    for (const auto* const each : all) {
        const Kind& kind = each->second;
        text += fmt::format("{:5} × {:2}  {}{}\n", kind.count, kind.players.size(), each->first,
                            kind.allowed.empty() ? "" : fmt::format(" (allowed: {})", kind.allowed));
    }
    for (const auto* const each : all) {
        if (!each->second.allowed.empty()) continue;
        text += fmt::format("\n== {}\n", each->first);
        for (const std::string& example : each->second.examples) text += example + '\n';
    }
    return text;
}
