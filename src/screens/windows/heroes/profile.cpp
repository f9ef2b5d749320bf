/*
 * Fills the profile window, either with the player's own profile, made from the game state, or
 * with another ruler's. Of the latter it shows at once whatever part is known and asks the kingdom
 * for the rest. The question's state lives in Asked, kept by the body from one filling to the
 * next: fetch writes the answer there and renews the window, and that filling shows the full
 * profile in place of the part. The own profile also gets the buttons that lead to avatar, name
 * and ranks.
 */
#include "base/format.h"
#include "content/heroes.h"
#include "content/races.h"
#include "game/city/buildings.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/waiting.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/heroes/own_profile.h"
#include "screens/windows/ranks/list.h"

namespace {

using ToldBy = PublicProfile::Source;

constexpr double LEFT = 340, FACE = 200;
constexpr double FRAME = 12;  ///< by which one stands out around the face
const std::string UNKNOWN = "—";

std::string town_hall_name(const GameState& game, Race race) {
    return race == Race::none ? game.bw("Ратуша") : data().building_name(rules::TOWN_HALL, race);
}

std::string kills_text(const PublicProfile& ruler) {
    const auto of = [&ruler](Id tier) { return text::fmt(ruler.kills.get(tier)); };
    return text::filled("I %s · II %s · III %s", of("1"), of("2"), of("3"));
}

UI::Facts facts_of(const GameState& game, const PublicProfile& ruler) {
    const bool has_race = ruler.race != Race::none, is_listed = ruler.source == ToldBy::list;
    // A power or town hall of 0 counts as not known and shows a dash. An empty tag means that
    // there is no alliance, except in a profile from a list, which cannot tell and so shows a
    // dash, as it does for the kingdom.
    UI::Facts facts{
        {"Народ", has_race ? data().races[ruler.race].name : UNKNOWN},
        {"Альянс", !ruler.tag.empty() ? text::filled("[%s]", ruler.tag)
                   : is_listed        ? UNKNOWN
                                      : "без альянса"},
        {"Сила", ruler.power > 0 ? text::fmt(ruler.power) : UNKNOWN},
        {town_hall_name(game, ruler.race), ruler.town_hall > 0 ? std::to_string(ruler.town_hall) : UNKNOWN},
        {"Королевство", is_listed                   ? UNKNOWN
                        : ruler.map == MapName::war ? "Земли раздора"
                                                    : "Тарвелия"}};
    // The rows below are filled only by the kingdom; from another source their zeros would look
    // like real results.
    if (ruler.source != ToldBy::kingdom) return facts;
    // Null when there is no such hero, and then the row shows a dash.
    const Hero* const best = data().hero(ruler.best);
    facts.insert(
        facts.end(),
        {{"VIP", std::to_string(ruler.vip)},
         {"Очки убийств", text::fmt(ruler.kill_points)},
         {"Убито по ярусам", kills_text(ruler)},
         {"Побеждено / потеряно", text::filled("%s / %s", text::fmt(ruler.killed), text::fmt(ruler.dead))},
         {"Победы над игроками", std::to_string(ruler.pvp_wins)},
         {"Лучший герой", best ? text::filled("%s, ур. %d", best->name, ruler.best_level) : UNKNOWN}});
    return facts;
}

void add_own_buttons(Body& body, Column& column) {
    // The kind is copied into the handler, which runs long after this function has returned. The
    // window opens above the profile, so the profile is there again once it closes.
    const auto lead = [&body, &column](const char* name, const char* caption, const WindowKind<>& kind) {
        column
            .add(UI::button(
                caption, [&body, kind] { body.shell.windows.open_above(kind); }, 23, LEFT))
            .set_name(name);
    };
    lead("ProfileAvatar", "Сменить аватар", window::avatar);
    lead("ProfileRename", "Сменить имя", window::rename);
    const bool is_first = body.game.profile.renames == 0;
    auto line = UI::label(is_first ? "Первая смена имени — бесплатно" : "Имя уже меняли", 19,
                          is_first ? UI::GREEN : UI::DIM, true);
    line->set_text_align(Align::CENTER, Align::BEGIN);
    column.add(std::move(line));
    column.add(ranks_button(body, 23, LEFT)).set_name("ProfileRanks");
}

std::unique_ptr<Column> who(Body& body, const PublicProfile& ruler, bool is_own) {
    // The chosen avatar goes first, then the start hero of the race, marked with "h:". With
    // neither, the face stays empty and UI::avatar gets an empty text.
    std::string face(ruler.avatar.text());
    if (face.empty() && ruler.race != Race::none)
        face = "h:" + std::string(data().races[ruler.race].start_hero.text());
    auto name = UI::title(ruler.name.empty() ? "Правитель" : ruler.name, 34);
    name->set_fit(Label::Fit::WRAPPED);
    name->set_text_align(Align::CENTER, Align::BEGIN);
    auto picture = std::make_unique<Margins>(Sides{0, FRAME, 0, FRAME});
    picture->add(UI::avatar(face, ruler.frame.text(), FACE));
    auto column = UI::vbox({std::move(picture), std::move(name)}, 10);
    column->set_min_size({LEFT, 0});
    column->expand_width(0);
    if (is_own) add_own_buttons(body, *column);
    return column;
}

// Another ruler.

/// The rest of a profile of which the map or a list has shown a part.
struct Asked {
    bool is_sent = false;
    std::optional<PublicProfile> full;
    std::string failure;
};

// Both references are used again after the wait. An answer that is ok but brings no profile counts
// as a failure, and a failure always leaves a text, the server's own or the general one.
Task<> fetch(Body& body, Asked& asked, Id ruler) {
    auto question = body.shell.net.ask(request::profile, ruler);
    ProfileAnswer answer = co_await std::move(question);
    if (answer.ok && answer.profile)
        asked.full = std::move(answer.profile);
    else
        asked.failure = answer.text.empty() ? "Профиль не загрузился" : answer.text;
    body.renew();
}

const Asked& ask_for_all(Body& body, const PublicProfile& seen) {
    Asked& asked = body.keep<Asked>("asked");
    // The exchange stands last, so the flag is set only when a question is really due. The first
    // filling finds false and asks; later ones find true and do not, though each renewal comes
    // through here. Without a uid there is nobody to ask about.
    if (seen.source != ToldBy::kingdom && !seen.uid.empty() && !std::exchange(asked.is_sent, true))
        body.tasks().add(fetch(body, asked, seen.uid));
    return asked;
}

}  // namespace

void profile_window(Body& body, const std::optional<PublicProfile>& shown) {
    const GameState& game = body.game;
    body.set_title("Профиль правителя");
    const Asked* const asked = shown ? &ask_for_all(body, *shown) : nullptr;
    // A copy, chosen anew at each filling: the own profile from the game state, else the full
    // answer once it is there, else the part that was passed in.
    const PublicProfile ruler = !shown ? rules::public_profile(game) : asked->full ? *asked->full : *shown;
    auto right = UI::expand(UI::vbox({UI::facts(facts_of(game, ruler))}, 10));
    const auto note = [&right](const char* text) { right->add(UI::label(text, 20, UI::DIM, true)); };
    const bool is_part = ruler.source != ToldBy::kingdom;
    // Without a uid no question was sent, so a sign of waiting would stay for good; a note stands
    // in its place.
    if (is_part && ruler.uid.empty())
        note("Остальное — очки убийств, VIP, лучший герой — появится, когда сервер начнёт отдавать профиль.");
    else if (is_part)
        right->add(waiting_for("Загрузка профиля…", asked->failure, [&body, whose = *shown] {
            // Emptying it clears the failure and also is_sent, so the filling that renew brings
            // about sends the question again.
            body.keep<Asked>("asked") = {};
            body.renew();
        }));
    if (!shown && game.is_offline()) note("Очки убийств копятся в боях с игроками — в королевстве.");
    body.add(UI::hbox({who(body, ruler, !shown), std::move(right)}, 30));
}

void show_own_profile(Shell& shell) {
    // The window in front goes first. If it was opened from the profile, the profile is now shown
    // and must not be opened twice; otherwise it is opened with no ruler, which means the player's
    // own.
    shell.windows.close();
    if (!shell.windows.shows(window::profile)) shell.windows.open(window::profile, std::nullopt);
}
