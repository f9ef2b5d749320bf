#include "witness/story.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <ranges>
#include <set>

namespace {

/// By their time: reports can be known before they are to be told.
std::vector<Told> take_equal(std::vector<Told>& all, const std::string& text) {
    const auto others =
        std::stable_partition(all.begin(), all.end(), [&](const Told& told) { return told.text != text; });
    std::vector<Told> equal(std::make_move_iterator(others), std::make_move_iterator(all.end()));
    all.erase(others, all.end());
    std::ranges::stable_sort(equal, {}, &Told::at);
    return equal;
}

/// Pairs equal words in their order, so that as few as possible are left of those that both have to tell.
/// Answers all that is left.
Story without_pairs(const Story& equal, double late) {
    const auto &mine = equal.client, &theirs = equal.kingdom;
    std::vector left(mine.size() + 1, std::vector<int>(theirs.size() + 1));  ///< from the i-th and j-th on
    const auto skips_mine = [&](std::size_t i, std::size_t j) {
        return i < mine.size() ? left[i + 1][j] + !mine[i].may_miss : std::numeric_limits<int>::max();
    };
    const auto skips_theirs = [&](std::size_t i, std::size_t j) {
        return j < theirs.size() ? left[i][j + 1] + !theirs[j].may_miss : std::numeric_limits<int>::max();
    };
    const auto pairs = [&](std::size_t i, std::size_t j) {
        const bool can = i < mine.size() && j < theirs.size() && std::abs(mine[i].at - theirs[j].at) <= late;
        return can ? left[i + 1][j + 1] : std::numeric_limits<int>::max();
    };
    for (std::size_t i = mine.size() + 1; i-- > 0;)
        for (std::size_t j = theirs.size() + 1; j-- > 0;)
            if (i < mine.size() || j < theirs.size())
                left[i][j] = std::min({pairs(i, j), skips_mine(i, j), skips_theirs(i, j)});

    Story rest;
    for (std::size_t i = 0, j = 0; i < mine.size() || j < theirs.size();)
        if (pairs(i, j) == left[i][j])
            ++i, ++j;
        else if (skips_mine(i, j) == left[i][j])
            rest.client.push_back(mine[i++]);
        else
            rest.kingdom.push_back(theirs[j++]);
    return rest;
}

}  // namespace

Story Story::take_lone(double now, double late) {
    // Equal words can belong together in several ways. They are judged when no more of them come.
    std::set<std::string> old, recent;
    for (const auto* const side : {&client, &kingdom})
        for (const Told& told : *side) (now - told.at < 2 * late ? recent : old).insert(told.text);
    Story lone;
    for (const std::string& text : old) {
        if (recent.contains(text)) continue;
        const Story rest = without_pairs({take_equal(client, text), take_equal(kingdom, text)}, late);
        const auto needed = std::views::filter([](const Told& told) { return !told.may_miss; });
        std::ranges::copy(rest.client | needed, std::back_inserter(lone.client));
        std::ranges::copy(rest.kingdom | needed, std::back_inserter(lone.kingdom));
    }
    return lone;
}
