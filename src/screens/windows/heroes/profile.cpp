#include "base/format.h"
#include "content/heroes.h"
#include "content/races.h"
#include "game/city/buildings.h"
#include "kit/ui.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/heroes/own_profile.h"

namespace {

constexpr double LEFT = 340, FACE = 200;

std::string town_hall_name(const GameState& game, Race race) {
    return race == Race::none ? game.bw("Ратуша") : data().building_name(rules::TOWN_HALL, race);
}

std::string kills_text(const PublicProfile& ruler) {
    const auto of = [&ruler](Id tier) { return text::fmt(ruler.kills.get(tier)); };
    return text::filled("I %s · II %s · III %s", of("1"), of("2"), of("3"));
}

/// What there is to know of him, each with its caption.
std::vector<std::pair<std::string, std::string>> facts(const GameState& game, const PublicProfile& ruler) {
    const bool has_race = ruler.race != Race::none;
    std::vector<std::pair<std::string, std::string>> facts{
        {"Народ", has_race ? data().races[ruler.race].name : "—"},
        {"Альянс", ruler.tag.empty() ? "без альянса" : text::filled("[%s]", ruler.tag)},
        {"Сила", text::fmt(ruler.power)},
        {town_hall_name(game, ruler.race), ruler.town_hall > 0 ? std::to_string(ruler.town_hall) : "—"},
        {"Королевство", ruler.map == MapName::war ? "Земли раздора" : "Тарвелия"}};
    if (ruler.partial) return facts;
    const Hero* const best = data().hero(ruler.best);
    facts.insert(
        facts.end(),
        {{"VIP", std::to_string(ruler.vip)},
         {"Очки убийств", text::fmt(ruler.kill_points)},
         {"Убито по ярусам", kills_text(ruler)},
         {"Побеждено / потеряно", text::filled("%s / %s", text::fmt(ruler.killed), text::fmt(ruler.dead))},
         {"Победы над игроками", std::to_string(ruler.pvp_wins)},
         {"Лучший герой", best ? text::filled("%s, ур. %d", best->name, ruler.best_level) : "—"}});
    return facts;
}

void add_own_buttons(Body& body, Column& column) {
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
}

std::unique_ptr<Column> who(Body& body, const PublicProfile& ruler, bool is_own) {
    std::string face(ruler.avatar.text());
    if (face.empty() && ruler.race != Race::none)
        face = "h:" + std::string(data().races[ruler.race].start_hero.text());
    auto name = UI::title(ruler.name.empty() ? "Правитель" : ruler.name, 34);
    name->set_fit(Label::Fit::WRAPPED);
    name->set_text_align(Align::CENTER, Align::BEGIN);
    auto column = UI::vbox({UI::avatar(face, ruler.frame.text(), FACE), std::move(name)}, 10);
    column->set_min_size({LEFT, 0});
    column->expand_width(0);
    if (is_own) add_own_buttons(body, *column);
    return column;
}

}  // namespace

void profile_window(Body& body, const std::optional<PublicProfile>& shown) {
    const GameState& game = body.game;
    body.set_title("Профиль правителя");
    const PublicProfile ruler = shown ? *shown : rules::public_profile(game);

    auto table = std::make_unique<Grid>(2, Vec2{30, 9});
    for (const auto& [caption, value] : facts(game, ruler)) {
        table->add(UI::label(caption, 25, UI::DIM));
        table->add(UI::expand(UI::label(value, 25, UI::CREAM, true)));
    }
    auto inner = std::make_unique<Margins>(Sides(10, 8));
    inner->add(std::move(table));
    auto right = UI::expand(UI::vbox({UI::card(std::move(inner))}, 10));
    const auto note = [&right](const char* text) { right->add(UI::label(text, 20, UI::DIM, true)); };
    if (ruler.partial)
        note("Остальное — очки убийств, VIP, лучший герой — появится, когда сервер начнёт отдавать профиль.");
    if (!shown && game.is_offline()) note("Очки убийств копятся в боях с игроками — в королевстве.");
    body.add(UI::hbox({who(body, ruler, !shown), std::move(right)}, 30));
}

void show_own_profile(Shell& shell) {
    shell.windows.close();
    if (!shell.windows.shows(window::profile)) shell.windows.open(window::profile, std::nullopt);
}
