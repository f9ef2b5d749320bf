#include "server/player_index.h"

#include <algorithm>

void PlayerIndex::add(GameState& player) {
    const std::size_t place = players_.size();
    players_.push_back(&player);
    places_.emplace(player.uid, place);
    due_.push_back(0);
    known_.emplace_back();
    changed_.grow();
    stale_.grow();
    touch(place);
}

GameState* PlayerIndex::find(Id uid) const {
    const auto found = places_.find(uid);
    return found == places_.end() ? nullptr : players_[found->second];
}

void PlayerIndex::wake_all() {
    for (GameState* const player : players_) player->due = 0;
    std::ranges::fill(due_, 0);
}

std::size_t PlayerIndex::next_due(std::size_t place, std::int64_t t) const {
    while (place < due_.size() && due_[place] > t) ++place;
    return place;
}

std::vector<GameState*> PlayerIndex::members(Id alliance) const {
    if (alliance.empty()) return {};
    follow();
    const auto found = members_.find(alliance);
    if (found == members_.end()) return {};
    std::vector<GameState*> members;
    for (const std::size_t place : found->second) members.push_back(players_[place]);
    return members;
}

std::vector<GameState*> PlayerIndex::those_aiming_at(Id object) const {
    follow();
    const auto found = aims_.find(object);
    if (found == aims_.end()) return {};
    std::vector<GameState*> players;
    for (const std::size_t place : found->second)
        if (players.empty() || players.back() != players_[place]) players.push_back(players_[place]);
    return players;
}

bool PlayerIndex::is_aimed_at(Id object) const {
    follow();
    return aims_.contains(object);
}

bool PlayerIndex::has_marches() const {
    follow();
    return marching_ > 0;
}

void PlayerIndex::follow() const {
    for (const std::size_t place : stale_.take()) {
        const GameState& player = *players_[place];
        Known now{.alliance = player.alliance, .has_marches = !player.marches.empty()};
        for (const March& march : player.marches)
            if (march.phase != MarchPhase::back && !march.target.object.empty())
                now.aims.push_back(march.target.object);

        const Known before = std::exchange(known_[place], now);
        marching_ += now.has_marches - before.has_marches;
        if (now.aims != before.aims) {
            for (const Id object : before.aims) {
                std::vector<std::size_t>& aiming = aims_[object];
                aiming.erase(std::ranges::lower_bound(aiming, place));
                if (aiming.empty()) aims_.erase(object);
            }
            for (const Id object : now.aims) {
                std::vector<std::size_t>& aiming = aims_[object];
                aiming.insert(std::ranges::lower_bound(aiming, place), place);
            }
        }
        if (now.alliance == before.alliance) continue;
        std::erase(members_[before.alliance], place);
        std::vector<std::size_t>& members = members_[now.alliance];
        members.insert(std::ranges::lower_bound(members, place), place);
    }
}
