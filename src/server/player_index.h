#pragma once

#include <algorithm>
#include <span>
#include <unordered_map>
#include <vector>

#include "game/state.h"

/// All players of a kingdom, and what it has to find among them without asking each: who has something due,
/// who belongs to an alliance, and what their marches head for.
class PlayerIndex {
  public:
    /// Players stay where they are, in the order in which they came.
    void add(GameState& player);
    std::span<GameState* const> all() const { return players_; }
    GameState* find(Id uid) const;

    /// To be called whenever something of a player may have changed.
    void touch(std::size_t place) {
        due_[place] = 0;
        changed_.add(place);
        stale_.add(place);
    }
    /// Lets everybody look again for what is due.
    void wake_all();

    /// The next player, from that place on, to whom something happens up to the second `t`; the number of
    /// players when there is none.
    std::size_t next_due(std::size_t place, std::int64_t t) const;
    void ticked(std::size_t place) { due_[place] = players_[place]->due; }

    /// Those who have changed since this was asked last, in the order in which they came.
    std::vector<std::size_t> take_changed() {
        std::vector<std::size_t> places = changed_.take();
        std::ranges::sort(places);
        return places;
    }

    std::vector<GameState*> members(Id alliance) const;
    /// Those of whom a march that is not on its way home heads for an object, or is busy there.
    std::vector<GameState*> those_aiming_at(Id object) const;
    bool is_aimed_at(Id object) const;
    /// Whether anybody has a march.
    bool has_marches() const;

  private:
    class Places {
      public:
        void grow() { has_.push_back(0); }
        void add(std::size_t place) {
            if (std::exchange(has_[place], 1) == 0) list_.push_back(place);
        }
        std::vector<std::size_t> take() {
            for (const std::size_t place : list_) has_[place] = 0;
            return std::exchange(list_, {});
        }

      private:
        std::vector<std::uint8_t> has_;
        std::vector<std::size_t> list_;
    };
    /// What was found out about a player.
    struct Known {
        Id alliance;
        std::vector<Id> aims;
        bool has_marches = false;
    };
    void follow() const;

    std::vector<GameState*> players_;
    std::unordered_map<Id, std::size_t> places_;
    std::vector<std::int64_t> due_;  ///< theirs, side by side
    Places changed_;

    // Brought up to date when somebody asks.
    mutable Places stale_;
    mutable std::vector<Known> known_;
    mutable std::unordered_map<Id, std::vector<std::size_t>> members_;
    mutable std::unordered_map<Id, std::vector<std::size_t>> aims_;  ///< a place for each march
    mutable int marching_ = 0;
};
