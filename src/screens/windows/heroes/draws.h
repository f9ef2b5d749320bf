#pragma once

#include <algorithm>

#include "base/action.h"
#include "base/json_reader.h"
#include "engine/frames.h"
#include "screens/shell/body.h"
#include "screens/shell/toasts.h"

/// Shows what was drawn, each opening once. A kingdom takes its time to answer: meanwhile the player can open
/// more, and his new state, which tells of the last draw, can come before the answer or in its place.
template <class Row>
class Draws {
  public:
    using Rows = std::vector<Row>;

    /// What has come since the player opened something last, and when that was, by `frames::now`.
    const Rows& shown() const { return rows_; }
    double shown_at() const { return came_at_; }
    void clear() { rows_.clear(); }
    /// What was hidden until now appears once more.
    void reveal() { came_at_ = frames::now(); }

    /// An opening has been sent. Answers its number.
    int begin() {
        rows_.clear();
        return ++opened_;
    }

    /// What an opening has brought. Answers whether that is news: the state can have told it already.
    bool answer(int opening, const Rows& drawn) {
        // In their order: one before it was refused, or its answer got lost.
        answered_ = std::max(answered_, opening);
        std::erase_if(told_, [opening](const Told& early) { return early.opened < opening; });
        if (const auto known = std::ranges::find(told_, drawn, &Told::rows); known != told_.end()) {
            told_.erase(known);
            return false;
        }
        last_answer_ = drawn;
        show(drawn);
        return true;
    }

    /// What the player's state says of the last draw. It is never older than the last answer.
    void look(const std::optional<LastDraw<Row>>& last) {
        if (!last || last->count <= seen_) return;
        seen_ = last->count;
        const bool is_known = last_answer_ == last->got;
        last_answer_.reset();
        if (is_known || answered_ == opened_) return;
        told_.push_back({last->got, opened_});
        show(last->got);
    }

  private:
    /// What the state has told while answers were still out, and how many openings there were by then.
    struct Told {
        Rows rows;
        int opened;
    };

    void show(const Rows& drawn) {
        rows_.insert(rows_.end(), drawn.begin(), drawn.end());
        came_at_ = frames::now();
    }

    Rows rows_;
    double came_at_ = 0;
    int opened_ = 0, answered_ = 0;  ///< numbers of openings
    int seen_ = 0;                   ///< how much had been drawn by the last record that was looked at
    std::vector<Told> told_;
    std::optional<Rows> last_answer_;
};

/// Opens something by an action, and shows in its window what comes of it. `then` hears of it unless the
/// state was faster. Whoever has left the window meanwhile is told in words.
template <class Row, class Act, class Then>
void open_and_show(Body& body, Draws<Row>& draws, Act act, std::string fail_text, Then then) {
    const Call call = act(body.game);
    if (!call) return body.shell.toasts.show(call.text);
    const int opening = draws.begin();
    body.renew();
    call.after_ok(
        [&shell = body.shell, window = Handle<Body>(body), &draws, opening,
         then](const ActionResult& result) {
            std::vector<Row> rows;
            if (json::parse(result.got.text, rows, {.form = Form::wire})) return;
            if (!window) return shell.toasts.show("Выпало: " + drawn_text(shell.game, rows));
            if (draws.answer(opening, rows)) then(rows);
            window->renew();
        },
        std::move(fail_text));
}
