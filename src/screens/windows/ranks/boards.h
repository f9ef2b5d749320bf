#pragma once

#include "base/signal.h"
#include "base/task.h"
#include "protocol/season.h"
#include "screens/windows/ranks/list.h"
#include "screens/windows/season/arena_news.h"

/// The kingdom's lists as they came last. They outlive the window that shows them.
class Boards {
  public:
    struct Board {
        std::optional<RankBoard> list;
        bool is_served = true;   ///< the kingdom has such lists
        bool is_stale = false;   ///< the last question had no answer: the list is an older one
        std::string failure;     ///< why there is none, or ""
        double asked_at = -1e9;  ///< when the kingdom answered, in seconds of the game
        Task<> asking;
    };

    /// Those of the player. The body is filled again when there is news.
    static Boards& of(Body& body);

    explicit Boards(Body& body) : shell_(body.shell), arena_(arena_news(body)) {}

    const Board& board(Ranking ranking) const { return boards_[static_cast<std::size_t>(ranking)]; }
    /// Asks for it, unless that was a moment ago.
    void refresh(Ranking ranking);
    /// Grows with all that changes here.
    int version() const { return version_; }

  private:
    void tell();
    Task<> ask(Ranking ranking, Board& board);
    void take(Board& board, RankBoard answer);

    Shell& shell_;
    std::shared_ptr<ArenaNews> arena_;  ///< for a kingdom that keeps no such list
    std::array<Board, names_of<Ranking>.size()> boards_;
    int version_ = 0;
    Signal<> changed_;
};

namespace boards {

/// As the player's arena and the event of the week tell it.
RankBoard of_arena(const ArenaView& arena);
RankBoard of_event(const EventView& event);

bool is_of_alliances(Ranking ranking);
/// "ур. 12"
std::string value_text(Ranking ranking, double value);
/// Where the player stands. `is_alone`: he belongs to no alliance.
std::string own_place(Ranking ranking, const std::optional<RankBoard::Own>& own, bool is_alone);
/// How old a list is, in steps that nobody has to follow: "20 с", "4:00".
std::string age_text(double seconds);

}  // namespace boards
