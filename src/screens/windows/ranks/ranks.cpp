/*
 * Builds the window of the kingdom's lists and the small window on one ranked alliance.
 * ranks_window takes the chosen tab from the body and its list from Boards, where the fetching
 * goes on apart from the drawing. It then shows that list, or a notice while there is none, or,
 * where the kingdom has no such list, one made from the arena or the event. A tap on a row leads
 * to the alliance, to the player's own profile or to that of another ruler. The callbacks hold
 * references to the body, the boards and the remembered tab, so these must outlive the controls.
 */
#include "base/format.h"
#include "base/tagged.h"
#include "content/races.h"
#include "game/city/buildings.h"
#include "game/progress/ruler.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/toasts.h"
#include "screens/shell/waiting.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/ranks/boards.h"

namespace {

constexpr const char* NONE_ALONE = "Рейтинги — в королевстве";

std::string caption(const GameState& game, Ranking ranking) {
    switch (ranking) {
        case Ranking::power:
            return "Сила";
        case Ranking::kp:
            return "Убийства";
        case Ranking::th:
            return data().building_name(rules::TOWN_HALL, game.race);
        case Ranking::apower:
            return "Сила альянса";
        case Ranking::akp:
            return "Убийства альянса";
        case Ranking::arena:
            return "Арена";
        case Ranking::event:
            return "Событие";
    }
    return "";
}

void add_tabs(Body& body, Boards& all, Ranking& chosen) {
    Row& tabs = body.add(UI::hbox({}, 8));
    // The index is cast straight to Ranking, so the names must stand in the order of the enum: 0
    // is power, 6 is event.
    for (std::size_t i = 0; i < names_of<Ranking>.size(); ++i) {
        const auto ranking = static_cast<Ranking>(i);
        Button& tab = tabs.add(UI::expand(UI::button(
            caption(body.game, ranking),
            [&body, &all, &chosen, ranking] {
                // `chosen` refers to what the body remembers, not to a copy. It is set before
                // renew(), so that the body filled again reads the board of the new tab.
                chosen = ranking;
                all.refresh(ranking);
                body.renew();
            },
            22)));
        tab.set_name("rank_" + std::string(name_of(ranking)));
        if (ranking == chosen) UI::style_button(tab, "gold");
    }
}

/// Whoever is tapped is shown, as far as the list knows him.
void look_at(Shell& shell, Ranking ranking, const RankBoard::Entry& entry) {
    if (boards::is_of_alliances(ranking))
        return shell.windows.open_above(window::ranked_alliance, ranking, entry);
    // An empty id is nobody's: without the first test, an entry without one would pass for a
    // player whose uid is empty too.
    if (!entry.id.empty() && entry.id == shell.game.uid)
        return shell.windows.open_above(window::profile, std::nullopt);
    PublicProfile ruler{.uid = entry.id,
                        .name = entry.name,
                        .tag = entry.tag,
                        .avatar = entry.avatar,
                        .frame = entry.frame,
                        .source = PublicProfile::Source::list};
    // The value means something else in each list. Only in these two does it fit a field of the
    // profile; for the others both fields stay unset.
    if (ranking == Ranking::power) ruler.power = math::to_int(entry.value);
    if (ranking == Ranking::th) ruler.town_hall = math::to_int(entry.value);
    shell.windows.open_above(window::profile, ruler);
}

std::unique_ptr<Control> row(Body& body, Ranking ranking, const RankBoard::Entry& entry, Id own) {
    constexpr double PLACE = 64, FACE = 58;
    constexpr int MEDALS = 3;
    constexpr Colour MEDAL = Colour::hex("ffd34d"), OWN_CARD{0.08F, 0.24F, 0.14F, 0.9F};
    // `own` is empty for a player without an alliance, and then no row may light up, not even one
    // whose id is empty as well.
    const bool is_own = !own.empty() && entry.id == own;
    // True for all medal places, not just the first: place 3 is written in size 36, place 4 in 26.
    const bool is_first = entry.place <= MEDALS;
    auto place = UI::label(std::to_string(entry.place), is_first ? 36 : 26, is_first ? MEDAL : UI::GOLD);
    place->set_min_size({PLACE, 0});
    place->set_text_align(Align::CENTER, Align::CENTER);
    auto picture = boards::is_of_alliances(ranking)
                       ? UI::image(UI::tex("assets/sprites/ui/m_alliance.png"), {FACE, FACE})
                       : UI::avatar(entry.avatar.text(), entry.frame.text(), FACE);
    auto name =
        UI::expand(UI::label(text::tagged(entry.tag, entry.name), 25, is_own ? UI::GREEN : UI::CREAM));
    name->set_fit(Label::Fit::CUT);
    auto card = UI::card(UI::hbox({std::move(place), std::move(picture), std::move(name),
                                   UI::label(boards::value_text(ranking, entry.value), 25, UI::GOLD)},
                                  14),
                         is_own ? OWN_CARD : UI::NAVY_CARD);
    card->set_name("place_" + std::to_string(entry.place));
    // The entry is copied into the tap, since the list it comes from may be gone or replaced while
    // the row still stands.
    card->on_tap = [&shell = body.shell, ranking, entry](Vec2) { look_at(shell, ranking, entry); };
    return card;
}

void add_list(Body& body, Ranking ranking, const RankBoard& list, const Boards::Board& board) {
    const GameState& game = body.game;
    // The text is a function, so that the age can grow without the body being filled again. It
    // copies what it needs of `list` and `board`: add_told passes a list that is gone as soon as
    // this call ends.
    body.add(UI::label(
        [&game, updated = static_cast<double>(list.updated_at), is_served = board.is_served] {
            std::string line = "Топ-100";
            // Without a time of update no age is told. A list updated at 1000 and seen at 1240
            // hands 240 seconds to age_text.
            if (updated > 0)
                line += text::filled(" · обновлено %s назад", boards::age_text(game.sys_time() - updated));
            return is_served ? line : line + " · место и аватары — после обновления сервера";
        },
        20, UI::DIM));
    if (board.is_stale) body.add(UI::label("Нет связи — показан последний полученный список", 22, UI::RED));
    if (list.top.empty()) body.add(UI::label("В этом рейтинге пока никого нет.", 24));
    // The entries of a list are either alliances or players, so the id to compare with has to be
    // of the same kind.
    const Id own = boards::is_of_alliances(ranking) ? game.alliance : game.uid;
    Column& rows = body.add(UI::vbox({}, 8));
    for (const RankBoard::Entry& entry : list.top) rows.add(row(body, ranking, entry, own));
    auto footer = UI::label(boards::own_place(ranking, list.me, game.alliance.empty()), 25,
                            list.me ? UI::GREEN : UI::DIM);
    footer->set_name("own_place");
    footer->set_text_align(Align::CENTER, Align::CENTER);
    body.pin(std::move(footer));
}

/// What a kingdom without such lists tells in other ways.
void add_told(Body& body, Ranking ranking, const Boards::Board& board) {
    Net& net = body.shell.net;
    // Without a running event this falls through to the notice at the end.
    if (ranking == Ranking::event && net.live().event) {
        body.renew_on(net.live_changed);
        return add_list(body, ranking, boards::of_event(*net.live().event), board);
    }
    if (ranking == Ranking::arena) {
        const std::shared_ptr<ArenaNews> arena = arena_news(body);
        body.renew_on(arena->changed);
        if (arena->view) return add_list(body, ranking, boards::of_arena(*arena->view), board);
        // The retry passes true, since a refusal may be less than five seconds old and ask_arena
        // would drop the question.
        body.add(waiting_for("Загрузка рейтинга…", arena->refusal,
                             [&shell = body.shell, arena] { ask_arena(shell, arena, true); }));
        return;
    }
    body.add(UI::label("Эта доска появится после обновления сервера королевства.", 24, UI::CREAM, true));
}

}  // namespace

std::unique_ptr<Button> ranks_button(Body& body, double size, double min_width) {
    auto button = UI::button(
        "Рейтинги", [&windows = body.shell.windows] { windows.open_above(window::ranks, std::nullopt); },
        size, min_width);
    UI::why(*button, body.shell.net.online() ? "" : NONE_ALONE);
    return button;
}

void ranks_window(Body& body, std::optional<Ranking> asked) {
    body.set_title("Рейтинги");
    if (!body.shell.net.online()) {
        body.shell.toasts.show(NONE_ALONE);
        return body.close();
    }
    Ranking& chosen = body.remember("ranking", Ranking::power);
    Boards& all = Boards::of(body);
    // True only for the first filling after the window opens. Opened for the arena and then
    // switched to kp, the window is filled again with `asked` still naming the arena; without this
    // flag that would undo the tap.
    if (bool& is_open = body.keep("open", false); !std::exchange(is_open, true)) {
        chosen = asked.value_or(chosen);
        all.refresh(chosen);
    }
    add_tabs(body, all, chosen);
    const Boards::Board& board = all.board(chosen);
    // Returns before the signature is set: that one follows only the boards, the race and the
    // alliance, while add_told shows the arena or the event and listens to their own signals.
    if (!board.is_served) return add_told(body, chosen, board);
    // The race is in it for the name of the town hall on the tab, the alliance for the marked row
    // and the footer. The tab itself is missing, since a tap on it calls renew().
    body.set_signature([&all, &game = body.game] {
        return text::filled("%d %s %s", all.version(), name_of(game.race), game.alliance.text());
    });
    // A list that came earlier goes before a failure: add_list marks it as stale, and the failure
    // is told only when there is nothing to show.
    if (board.list)
        add_list(body, chosen, *board.list, board);
    else
        body.add(waiting_for("Загрузка рейтинга…", board.failure, [&all, chosen] { all.refresh(chosen); }));
}

// Asks nothing of the kingdom: all it shows is in the entry, which comes by value and so doesn't
// depend on the list. Members and head are left out when the entry doesn't tell them.
void ranked_alliance_window(Body& body, Ranking ranking, RankBoard::Entry alliance) {
    body.set_title(text::tagged(alliance.tag, alliance.name));
    body.set_compact({900, 0});
    UI::Facts facts{{"Место", std::to_string(alliance.place)},
                    {caption(body.game, ranking), boards::value_text(ranking, alliance.value)}};
    if (alliance.members > 0) facts.emplace_back("Участников", std::to_string(alliance.members));
    if (!alliance.head.empty()) facts.emplace_back("Глава", alliance.head);
    body.add(UI::facts(facts));
}
