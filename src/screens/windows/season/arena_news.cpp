/*
 * Keeps the remembered ArenaNews up to date: ask_arena holds back questions that come too soon,
 * and the task it starts stores the answer or the refusal and fires `changed` in either case.
 */
#include "screens/windows/season/arena_news.h"

#include "engine/frames.h"
#include "game/state.h"
#include "net/net.h"
#include "screens/shell/window_layer.h"

namespace {

Task<> ask(Shell& shell, std::shared_ptr<ArenaNews> news) {
    auto asked = shell.net.ask(request::arena);
    ArenaView answer = co_await std::move(asked);
    if (answer.ok) {
        // A new object each time: a replay button may still hold the old view and a place in its
        // history.
        news->view = std::make_shared<ArenaView>(std::move(answer));
        news->told_at = shell.game.now();
        news->refusal.clear();
    } else {
        // The view and told_at stay as they were, so the last good answer can still be shown.
        news->refusal = !answer.text.empty()  ? answer.text
                        : !answer.err.empty() ? answer.err
                                              : "Сервер не ответил";
        news->is_cut = shell.net.state() != Net::State::open;
    }
    news->changed();
}

}  // namespace

std::shared_ptr<ArenaNews> arena_news(Body& body) {
    return body.remember("arena", std::make_shared<ArenaNews>());
}

void ask_arena(Shell& shell, const std::shared_ptr<ArenaNews>& news, bool has_changed) {
    constexpr double NEW_ENOUGH = 5;
    if (!has_changed && frames::now() - news->asked_at < NEW_ENOUGH) return;
    // Set when asking, not when answered, so that a question under way holds back others too.
    news->asked_at = frames::now();
    shell.windows.screen().tasks().add(ask(shell, news));
}
