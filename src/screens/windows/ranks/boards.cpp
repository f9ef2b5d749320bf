/*
 * Keeps the ranking boards for the windows that show them, and words their values, places and
 * ages. refresh asks the server for a board unless a request is running or the last answer is
 * fresh; ask waits for the reply, take sorts it into list, refusal, failure or stale list, and
 * tell wakes the windows. The functions in boards turn the arena's and an event's own data into
 * the same RankBoard, so they can be shown alike.
 */
#include "screens/windows/ranks/boards.h"

#include "base/format.h"
#include "game/state.h"
#include "net/net.h"

// The boards are remembered beyond one build, so their answers are there again later; each body
// that asks for them is also renewed on their changes.
Boards& Boards::of(Body& body) {
    auto& boards = body.remember<std::shared_ptr<Boards>>("boards");
    if (!boards) boards = std::make_shared<Boards>(body);
    body.renew_on(boards->changed_);
    return *boards;
}

void Boards::refresh(Ranking ranking) {
    constexpr double FRESH = 60;
    Board& board = boards_[static_cast<std::size_t>(ranking)];
    // asked_at moves only with an answer or a refusal, so after a failure the next refresh may ask
    // again without waiting out the 60.
    if (!board.asking.done() || shell_.game.sys_time() - board.asked_at < FRESH) return;
    board.asking = ask(ranking, board);
}

Task<> Boards::ask(Ranking ranking, Board& board) {
    // An old failure is wiped before the new request, and the windows are told only if there was
    // one to wipe.
    if (!std::exchange(board.failure, "").empty()) tell();
    auto asked = shell_.net.ask(request::rank, Id(name_of(ranking)), 0);
    // board is held by reference across the wait, so the boards must stay at their place in memory
    // until the reply comes.
    RankBoard answer = co_await std::move(asked);
    take(board, std::move(answer));
    if (!board.is_served && ranking == Ranking::arena) ask_arena(shell_, arena_, true);
    tell();
}

void Boards::tell() {
    ++version_;
    changed_();
}

void Boards::take(Board& board, RankBoard answer) {
    // A refusal is a valid answer: it starts the fresh time like a list does, but leaves the board
    // without one.
    const bool is_refused = answer.err == Reply::NOT_ALLOWED;
    if (answer.ok || is_refused) {
        board.is_served = answer.ok;
        board.is_stale = false;
        board.asked_at = shell_.game.sys_time();
        board.list = is_refused ? std::nullopt : std::optional(std::move(answer));
    } else if (!board.list) {
        // Words for a failure are kept only while there is no list to show; an older list stays
        // and is marked stale instead, except when the server merely says that we ask too often.
        board.failure = answer.text.empty() ? Net::NO_CONNECTION : answer.text;
    } else if (answer.err != Reply::TOO_OFTEN) {
        board.is_stale = true;
    }
}

RankBoard boards::of_arena(const ArenaView& arena) {
    RankBoard board;
    for (const ArenaView::Top& row : arena.top) {
        // The place is the count of rows so far plus one, read before the row goes in, so the
        // first gets 1.
        board.top.push_back({.place = static_cast<int>(board.top.size()) + 1,
                             .name = row.name,
                             .value = static_cast<double>(row.rating)});
        if (row.me) board.me = {board.top.back().place, board.top.back().value};
    }
    // Place 0 stands for outside the list, and own_place words it so. A player without a fight
    // gets no own entry at all.
    if (!board.me && arena.wins + arena.losses > 0) board.me = {0, static_cast<double>(arena.rating)};
    return board;
}

RankBoard boards::of_event(const EventView& event) {
    RankBoard board;
    for (const TopRow& row : event.top)
        board.top.push_back({.place = static_cast<int>(board.top.size()) + 1,
                             .name = row.name,
                             .tag = row.tag,
                             .value = static_cast<double>(row.pts)});
    if (event.rank > 0) board.me = {event.rank, static_cast<double>(event.pts)};
    return board;
}

bool boards::is_of_alliances(Ranking ranking) {
    return ranking == Ranking::apower || ranking == Ranking::akp;
}

std::string boards::value_text(Ranking ranking, double value) {
    switch (ranking) {
        case Ranking::th:
            return text::filled("ур. %d", math::to_int(value));
        case Ranking::arena:
            return text::filled("рейтинг %d", math::to_int(value));
        case Ranking::event:
            return text::fmt(value) + " очк.";
        default:
            return text::fmt(value);
    }
}

std::string boards::own_place(Ranking ranking, const std::optional<RankBoard::Own>& own, bool is_alone) {
    // Three cases in this order: a real place, a value with place 0, and no entry, where the
    // reason depends on the ranking.
    if (own && own->place > 0)
        return text::filled("Ваше место: %d · %s", own->place, value_text(ranking, own->value));
    if (own) return text::filled("Ваш %s — место за пределами списка", value_text(ranking, own->value));
    if (is_of_alliances(ranking) && is_alone) return "Вас нет в этом рейтинге — вы не в альянсе";
    if (ranking == Ranking::arena) return "Вас нет в этом рейтинге — ещё не было боёв арены";
    return "Вас нет в этом рейтинге";
}

std::string boards::age_text(double seconds) {
    constexpr double MINUTE = 60, STEP = 10;
    // Rounds down to tens of seconds below a minute and to whole minutes above: 47 becomes 40, 135
    // becomes 120. A negative age, as from clocks that disagree, becomes 0.
    const double step = seconds < MINUTE ? STEP : MINUTE;
    return text::fmt_time(std::floor(std::max(0.0, seconds) / step) * step);
}
