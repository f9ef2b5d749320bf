#include "nav/bearings.h"

#include "nav/steps.h"

Bearings::Bearings(const Decks& decks, const WayEnd& goal, std::span<const Id> shut)
    : shut_(shut),
      goal_(goal.cell),
      goal_land_(decks.land_of(goal.cell)),
      starts_(static_cast<std::size_t>(decks.lands()) + 2) {
    std::vector<int> lengths;
    for (const Deck& deck : decks.all()) {
        if (!is_open(deck)) continue;
        lengths.push_back(steps::along(deck.ends[0], deck.ends[1]));
        for (const int end : {0, 1}) {
            const Cell cell = deck.cell(end);
            const int land = decks.land_of(cell);
            if (land == goal_land_)
                exits_.push_back({cell, land, steps::between(cell, goal_)});
            else if (goal.is_along(deck, end))
                exits_.push_back({cell, land, steps::along(deck.at(end), goal.at), true});
            else
                exits_.push_back({cell, land});
        }
    }
    settle(exits_, lengths);
    std::erase_if(exits_, [](const End& end) { return !end.crosses; });
    std::ranges::stable_sort(exits_, {}, &End::land);
    for (const End& end : exits_) ++starts_[static_cast<std::size_t>(end.land) + 1];
    for (std::size_t land = 1; land < starts_.size(); ++land) starts_[land] += starts_[land - 1];
}

void Bearings::settle(std::vector<End>& ends, const std::vector<int>& lengths) const {
    const auto rest_of = [](const End& end) { return end.settled ? NO_WAY : end.rest; };
    for (;;) {
        const auto next = std::ranges::min_element(ends, {}, rest_of);
        if (next == ends.end() || rest_of(*next) == NO_WAY) return;
        next->settled = true;
        const auto place = static_cast<std::size_t>(next - ends.begin());
        End& other = ends[place ^ 1];
        if (const int rest = next->rest + lengths[place / 2]; rest < other.rest)
            other.rest = rest, other.crosses = true;
        // Nobody walks to an end only to walk on from there.
        if (!next->crosses) continue;
        for (End& end : ends) {
            if (end.land != next->land) continue;
            if (const int rest = next->rest + steps::between(end.cell, next->cell); rest < end.rest)
                end.rest = rest, end.crosses = false;
        }
    }
}

int Bearings::rest(Cell from, int land) const {
    if (land == goal_land_) return steps::between(from, goal_);
    int least = NO_WAY;
    const auto place = static_cast<std::size_t>(land);
    for (std::size_t exit = starts_[place]; exit < starts_[place + 1]; ++exit)
        least = std::min(least, steps::between(from, exits_[exit].cell) + exits_[exit].rest);
    return least;
}
