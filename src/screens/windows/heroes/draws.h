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
    const Rows& shown() const { return rows; }
    double shown_at() const { return came_at; }
    void clear() { rows.clear(); }
    /// What was hidden until now appears once more.
    void reveal() { came_at = frames::now(); }

    /// An opening has been sent. Answers its number.
    int begin() {
        rows.clear();
        return ++opened;
    }

    /// What an opening has brought. Answers whether that is news: the state can have told it already.
    bool answer(int opening, const Rows& drawn) {
        // In their order: one before it was refused, or its answer got lost.
        answered = std::max(answered, opening);
        std::erase_if(told, [opening](const Told& early) { return early.opened < opening; });
        if (const auto known = std::ranges::find(told, drawn, &Told::rows); known != told.end()) {
            told.erase(known);
            return false;
        }
        last_answer = drawn;
        show(drawn);
        return true;
    }

    /// What the player's state says of the last draw. It is never older than the last answer.
    void look(const std::optional<LastDraw<Row>>& last) {
        if (!last || last->count <= seen) return;
        seen = last->count;
        const bool is_known = last_answer == last->got;
        last_answer.reset();
        if (is_known || answered == opened) return;
        told.push_back({last->got, opened});
        show(last->got);
    }

  private:
    /// What the state has told while answers were still out, and how many openings there were by then.
    struct Told {
        Rows rows;
        int opened;
    };

    void show(const Rows& drawn) {
        rows.insert(rows.end(), drawn.begin(), drawn.end());
        came_at = frames::now();
    }

    Rows rows;
    double came_at = 0;
    int opened = 0, answered = 0;  ///< numbers of openings
    int seen = 0;                  ///< how much had been drawn by the last record that was looked at
    std::vector<Told> told;
    std::optional<Rows> last_answer;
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
