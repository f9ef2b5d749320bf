/*
 * Builds the arena tab: the player's standing, his team, the opponents he can challenge and the
 * last fights. It is drawn from the shared ArenaNews, and whatever changes the arena, such as a
 * saved defence or a duel, asks for that news again, whose signal has the tab filled anew. The
 * team is one vector that the save button and the opponents' buttons refer to, so both send what
 * is chosen at the moment of the tap. Fights are shown by arena::open_replay, either from the
 * answer to a duel or from the history.
 */
#include "base/format.h"
#include "base/tagged.h"
#include "base/text.h"
#include "content/heroes.h"
#include "effects/arena_fx.h"
#include "kit/ui.h"
#include "screens/shell/errand.h"
#include "screens/shell/waiting.h"
#include "screens/windows/ranks/list.h"
#include "screens/windows/season/arena_news.h"
#include "screens/windows/season/arena_replay.h"
#include "screens/windows/season/parts.h"
#include "screens/windows/season/team.h"

namespace {

using News = std::shared_ptr<ArenaNews>;

std::unique_ptr<Control> no_arena(Body& body, const News& news) {
    const char* const what = news->is_cut ? "Нет связи — арена недоступна" : "Арена недоступна";
    // Stays empty as long as nothing was refused, so that the notice is one of loading and not of
    // failure.
    const std::string failure = news->refusal.empty() ? "" : text::filled("%s\n%s", what, news->refusal);
    return waiting_for("Загрузка арены…", failure, [&body, news] {
        // Cleared first, so that the tab filled again shows the loading. That filling finds
        // neither view nor refusal and would ask as well, but ask_arena has just set asked_at and
        // drops the second question.
        news->refusal.clear();
        ask_arena(body.shell, news, true);
        body.renew();
    });
}

std::unique_ptr<Control> head(Body& body, const ArenaNews& news) {
    // There must be a view: arena_tab comes here only with one.
    const ArenaView& arena = *news.view;
    // The two times are of different kinds. reset_in counts from the answer, so told_at is added:
    // 600 seconds told at 1000 end at 1600. week_end is a moment already.
    auto words = UI::expand(UI::vbox(
        {UI::title(text::filled("Сумеречный круг · рейтинг %d · побед %d, поражений %d", arena.rating,
                                arena.wins, arena.losses),
                   28),
         UI::label("Бои героев против обороны другого игрока: свои войска не тратятся, у каждого героя — "
                   "отряд его рода. Победа поднимает рейтинг, поражение опускает. Награды — в конце недели.",
                   20, UI::DIM, true),
         UI::hbox(
             {body.countdown(
                  text::filled("Боёв сегодня: %d из %d · новые через ", arena.tries, arena.tries_max),
                  news.told_at + static_cast<double>(arena.reset_in), 22, UI::GOLD),
              body.countdown("Недельные награды через ", static_cast<double>(arena.week_end), 22, UI::DIM)},
             30)},
        6));
    return UI::card(
        UI::hbox({UI::image(UI::tex("assets/sprites/ui/m_events.png"), {92, 92}), std::move(words)}, 18));
}

std::unique_ptr<Control> rankings(Body& body) {
    auto button = UI::button(
        "Рейтинг арены",
        [&windows = body.shell.windows] { windows.open_above(window::ranks, Ranking::arena); }, 24, 290);
    button->set_name("arena_ranks");
    return button;
}

std::unique_ptr<Control> own_team(Body& body, const News& news, std::vector<HeroId>& chosen) {
    auto save = UI::button("Сохранить оборону", {}, 24, 290);
    save->set_name("save_defence");
    // The team is read through the reference when the errand starts, not when the button is made.
    // Afterwards the arena is asked with true, since a defence just saved makes even fresh news
    // old.
    make_errand(
        body, *save, [&net = body.shell.net, &chosen] { return net.ask(request::arena_def, chosen); },
        [&shell = body.shell, news](const Reply&) { ask_arena(shell, news, true); });
    auto buttons = UI::vbox({std::move(save), rankings(body)}, 8);
    buttons->set_align(Align::END, Align::CENTER);
    return UI::vbox({UI::title("Ваши герои (до трёх) — в бою и в обороне", 24),
                     UI::hbox({hero_choice(body, chosen), std::move(buttons)}, 16)},
                    8);
}

// Fights with others.

/// Only the card at its end tells how it went. It goes on without its window, since the day's try is spent.
Task<Reply> duel(Shell& shell, News news, Id opponent, std::vector<HeroId> heroes) {
    // Opponent, heroes and news are parameters by value and live in the coroutine, so the wait can
    // outlast the window they came from.
    auto asked = shell.net.ask(request::arena_fight, opponent, std::move(heroes));
    DuelAnswer answer = co_await std::move(asked);
    // Asked whatever the answer was, and past the five-second limit, since a fight changes the
    // rating and the tries.
    ask_arena(shell, news, true);
    Controls& controls = *shell.windows.screen().controls();
    // A replay that is already open is left alone: open_replay would close it. The result then
    // goes back as a plain reply.
    const bool is_shown = answer.ok && answer.replay && !arena::layer(controls);
    if (!is_shown) co_return Reply{answer.ok, answer.text, answer.err};
    arena::open_replay(
        shell, controls, std::move(*answer.replay),
        {.win = answer.win, .fought = ArenaOutcome::Duel{.rating = answer.rating, .delta = answer.delta}});
    // A blank reply instead of the answer's text, which could give the result away before the
    // replay has ended.
    co_return Reply{};
}

std::unique_ptr<Control> opponent_card(Body& body, const News& news, const ArenaView::Opponent& opponent,
                                       const std::vector<HeroId>& chosen) {
    std::vector<std::string> names;
    auto faces = UI::hbox({}, 4);
    for (const HeroCard& hero : opponent.defence) {
        // The name up to its first space: "Red Wolf" of level 12 becomes "Red 12". Without a space
        // find() gives npos, and substr() takes the whole name.
        names.push_back(text::filled("%s %d", hero.name.substr(0, hero.name.find(' ')), hero.level));
        faces->add(UI::portrait(UI::face_tex(hero.id.text(), Texture::When::LATER), 76, hero.level));
    }
    auto words = UI::expand(UI::vbox(
        {UI::label(
             text::filled("%s · рейтинг %d", text::tagged(opponent.tag, opponent.name), opponent.rating), 24,
             UI::CREAM, true),
         UI::label(text::filled("Сила %s · оборона: %s", text::fmt(static_cast<double>(opponent.power)),
                                text::join(names, ", ")),
                   20, UI::DIM, true)},
        4));
    words->set_align(Align::FILL, Align::CENTER);
    auto call = UI::gold_button("Вызвать", {}, 26, 200);
    call->set_name("duel");  // one for all of them: he can only watch one fight
    call->set_align(Align::END, Align::CENTER);
    // The uid is copied, since `opponent` lies in a view that a newer answer may replace. `chosen`
    // stays a reference, so the fight is fought with the team as it is at the tap.
    make_errand(
        body, *call,
        [&shell = body.shell, news, uid = opponent.uid, &chosen] { return duel(shell, news, uid, chosen); },
        [](const Reply&) {}, news->view->tries > 0 ? "" : "Боёв на сегодня больше нет");
    return UI::card(UI::hbox({std::move(faces), std::move(words), std::move(call)}, 16));
}

std::unique_ptr<Control> opponents(Body& body, const News& news, const std::vector<HeroId>& chosen) {
    auto all = UI::vbox({UI::title("Соперники", 24)}, 8);
    for (const ArenaView::Opponent& opponent : news->view->opponents)
        all->add(opponent_card(body, news, opponent, chosen));
    if (news->view->opponents.empty())
        all->add(UI::label("Соперников пока нет — в королевстве нужен ещё хотя бы один игрок.", 22, UI::DIM,
                           true));
    return all;
}

std::unique_ptr<Control> fought_card(Body& body, const News& news, std::size_t place) {
    const ArenaView::Fought& fought = news->view->history[place];
    // The button holds the view itself, not the news. `place` counts in this view's history; in a
    // newer one the same number could be another fight.
    auto again = UI::button(
        "▶ Повтор",
        [&body, view = news->view, place] {
            const ArenaView::Fought& fought = view->history[place];
            ArenaReplay replay;
            if (fought.replay.read(replay)) return;
            // The last value of Duel is `attack` turned round: for a defence the card at the end
            // has to count side b as the player's.
            arena::open_replay(body.shell, *body.controls(), std::move(replay),
                               {.win = fought.win,
                                .fought = ArenaOutcome::Duel{fought.rating, fought.delta, !fought.attack}});
        },
        21);
    again->set_name(text::filled("replay_%d", place));
    again->set_align(Align::END, Align::CENTER);
    return UI::expand(UI::card(UI::hbox(
        {UI::expand(UI::label(
             text::filled("%s %s: %s (%+d) · рейтинг %d", fought.attack ? "Нападение на" : "Оборона от",
                          fought.versus, fought.win ? "победа" : "поражение", fought.delta, fought.rating),
             21, fought.win ? UI::GREEN : UI::RED, true)),
         std::move(again)},
        16)));
}

std::unique_ptr<Control> history(Body& body, const News& news) {
    // Null without fights; whole_arena hands it to the column as it is.
    if (news->view->history.empty()) return nullptr;
    auto fights = std::make_unique<Grid>(2, Vec2{12, 8});
    for (std::size_t i = 0; i < news->view->history.size(); ++i) fights->add(fought_card(body, news, i));
    return UI::vbox({UI::title("Последние бои", 24), std::move(fights)}, 8);
}

std::unique_ptr<Control> whole_arena(Body& body, const News& news) {
    // The callbacks below keep this reference, so the vector has to live as long as the tab.
    std::vector<HeroId>& chosen = chosen_heroes(body, news->view->defence);
    return UI::vbox(
        {head(body, *news), own_team(body, news, chosen), opponents(body, news, chosen), history(body, news)},
        12);
}

}  // namespace

std::unique_ptr<Control> arena_tab(Body& body) {
    ArenaFx::read_ahead();
    const News news = arena_news(body);
    body.renew_on(news->changed);
    // The day for which the tries were counted has ended. News told at 1000 with 600 seconds to go
    // is over from 1600 on.
    const bool is_over =
        news->view && news->told_at + static_cast<double>(news->view->reset_in) <= body.game.sys_time();
    // After a refusal nothing is asked here: its signal fills the tab again, which would otherwise
    // lead to the next question. The call goes without true, so repeated fillings within five
    // seconds ask once.
    if (is_over || (!news->view && news->refusal.empty())) ask_arena(body.shell, news);
    // A refusal doesn't clear the view, so the older one is still shown after a failed question.
    auto tab = news->view ? whole_arena(body, news) : no_arena(body, news);
    // Once the player is in the kingdom again, it is asked without a word of his.
    tab->hear(body.shell.net.entered, [&shell = body.shell, news] {
        // Only a failed question is repeated, and with true, as the failure may be a moment old.
        if (!news->refusal.empty()) ask_arena(shell, news, true);
    });
    return tab;
}
