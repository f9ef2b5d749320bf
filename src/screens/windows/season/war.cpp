#include "base/format.h"
#include "base/tagged.h"
#include "base/text.h"
#include "game/march/marches.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "mapview/colours.h"
#include "mapview/kingdom_map.h"
#include "net/net.h"
#include "screens/shell/errand.h"
#include "screens/shell/guide.h"
#include "screens/shell/reward_display.h"
#include "screens/shell/waiting.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/army/list.h"
#include "screens/windows/season/parts.h"

namespace {

constexpr std::array PLACES{"1-е", "2-е", "3-е"};
constexpr Colour MEDAL_PLACE = Colour::hex("ffd34d");
constexpr double COLUMN_GAP = 14;

std::string in_brackets(std::string_view tag) { return text::filled("[%s]", tag); }

std::string tags_text(const std::vector<std::string>& tags) {
    std::vector<std::string> written;
    for (const std::string& tag : tags) written.push_back(in_brackets(tag));
    return text::join(written, ", ");
}

bool is_there(const GameState& game) { return game.map_id == MapName::war; }

// The season, and the three camps.

std::unique_ptr<Control> head(Body& body, const WarView& war) {
    constexpr std::array PHASES{"Сбор перед войной", "Идёт война за земли раздора", "Война окончена — итоги"};
    auto words = UI::expand(UI::vbox(
        {UI::title(text::filled("Сезон %d · %s", war.season, PHASES[static_cast<std::size_t>(war.phase)]),
                   28),
         UI::label("Своя карта сезона: шесть святилищ и Алтарь Тарвелии в центре. Альянсы присягают трём "
                   "лагерям и бьются друг с другом и с королевствами-соперниками. Святилище даёт бонус "
                   "лагерю, очки лагерю и альянсу каждую минуту.",
                   20, UI::DIM, true)},
        4));
    words->set_align(Align::FILL, Align::CENTER);
    auto row =
        UI::hbox({UI::image(UI::tex("assets/sprites/map/m_altar.png"), {96, 96}), std::move(words)}, 18);
    if (war.phase == WarPhase::prep)
        row->add(body.countdown("начнётся через ", static_cast<double>(war.war_start), 24, UI::GOLD));
    if (war.phase == WarPhase::war)
        row->add(body.countdown("до конца ", static_cast<double>(war.war_end), 24, UI::GOLD));
    return UI::card(std::move(row));
}

std::unique_ptr<Control> camp_card(const WarView& war, std::size_t place) {
    const WarView::Camp& camp = war.kingdoms[place];
    double best = 1;
    for (const WarView::Camp& each : war.kingdoms) best = std::max(best, static_cast<double>(each.score));
    const auto score = static_cast<double>(camp.score);
    const Colour colour = camp_colour(camp.id);
    auto name =
        UI::label(text::tagged(camp.tag, camp.name) + (camp.me ? "  · ваш лагерь" : ""), 24, colour, true);
    auto bar = UI::expand(UI::bar(score, best, 120, 18, colour));
    bar->set_align(Align::FILL, Align::CENTER);
    auto words = UI::expand(UI::vbox(
        {std::move(name),
         UI::label(
             text::filled("святилищ %d · %s", camp.shrines,
                          camp.alliances.empty() ? "только ИИ" : "альянсы " + tags_text(camp.alliances)),
             20, UI::DIM, true),
         UI::hbox({std::move(bar), UI::label(text::fmt(score) + " очк.", 22)}, 10)},
        4));
    auto content = UI::hbox({UI::vbox({UI::title(PLACES[std::min(place, PLACES.size() - 1)], 26,
                                                 place == 0 ? MEDAL_PLACE : UI::CREAM),
                                       UI::image(UI::building_tex(camp.race, "town_hall"), {84, 76})},
                                      2),
                             std::move(words)},
                            12);
    return UI::expand(camp.me ? UI::card(std::move(content), UI::NAVY_CARD, colour)
                              : UI::card(std::move(content)));
}

std::unique_ptr<Control> camps(const WarView& war) {
    auto row = UI::hbox({}, COLUMN_GAP);
    for (std::size_t i = 0; i < war.kingdoms.size(); ++i) row->add(camp_card(war, i));
    return row;
}

std::string bonus_word(Bonus bonus) {
    switch (bonus) {
        case Bonus::all_atk:
            return "атака";
        case Bonus::all_def:
            return "защита";
        case Bonus::march_speed:
            return "марш";
        case Bonus::food_prod:
            return "еда";
        case Bonus::wood_prod:
            return "дерево";
        case Bonus::stone_prod:
            return "камень";
        case Bonus::gold_prod:
            return "золото";
        case Bonus::build_speed:
            return "стройка";
        default:
            return std::string(name_of(bonus));
    }
}

std::unique_ptr<Control> own_camp(const WarView& war) {
    std::vector<std::string> bonuses;
    for (const auto& [bonus, share] : war.buffs)
        bonuses.push_back(
            text::filled("%s +%d%%", bonus_word(bonus), math::to_int(math::round(share * 100))));
    return UI::vbox(
        {UI::label(text::filled("Ваш лагерь: «%s»%s", war.camp_name,
                                war.sworn ? ""
                                          : " — альянс присягнёт лагерю при первом переносе города (лагеря "
                                            "делятся поровну)"),
                   24, camp_colour(war.camp), true),
         UI::label("Бонусы вашего лагеря: " +
                       (bonuses.empty() ? "пока нет — возьмите первое святилище" : text::join(bonuses, ", ")),
                   22, bonuses.empty() ? UI::DIM : UI::GREEN, true)},
        4);
}

// The way there and back.

/// Moves the player's city. What the kingdom tells of the war is old then.
template <class Answer>
void moves_city(Body& body, Button& button, const Request<Answer()>& request) {
    Net& net = body.shell.net;
    button.set_name("war_move");
    make_errand(
        body, button, [&net, &request] { return net.ask(request); },
        [&body, &net](const Reply&) { body.tasks().add(net.refresh_live()); },
        body.game.marches.empty() ? "" : "Сначала верните все отряды в город");
}

std::unique_ptr<Control> ways_there(Body& body) {
    auto look = UI::gold_button(
        "К святилищам на карте",
        [&body] {
            Shell& shell = body.shell;
            body.close();
            shell.guide.show_screen(View::map);
            shell.map.set_zoom_level(2);
        },
        24, 320);
    look->set_name("war_map");
    auto home = UI::button("Вернуть город домой", {}, 24, 290);
    moves_city(body, *home, request::war_home);
    home->set_align(Align::FILL, Align::CENTER);
    return UI::hbox({std::move(look), std::move(home)}, 12);
}

/// To the war and back home, while it lasts.
std::unique_ptr<Control> ways(Body& body, const WarView& war) {
    constexpr double WIDTH = 500;
    const GameState& game = body.game;
    if (war.phase != WarPhase::war) return nullptr;
    if (is_there(game)) return ways_there(body);
    const bool is_grown = war.town_hall >= war.min_town_hall;
    auto note = UI::label(
        is_grown
            ? "Все отряды должны быть дома. Вернуться можно в любой момент, в конце сезона город "
              "вернётся сам."
            : game.bw(text::filled("Перенос города на земли раздора — с ратуши %d (у вас %d). Пока город "
                                   "дома, бонусы святилищ всё равно действуют.",
                                   war.min_town_hall, war.town_hall)),
        20, UI::DIM, true);
    note->set_min_size({WIDTH, 0});
    if (!is_grown) return note;
    auto go = UI::gold_button("Перенести город на земли раздора", {}, 24, WIDTH);
    moves_city(body, *go, request::war_move);
    return UI::vbox({std::move(go), std::move(note)}, 4);
}

// Holy places.

std::unique_ptr<Control> shrine_orders(Body& body, const WarView& war, const WarView::Shrine& shrine) {
    Shell& shell = body.shell;
    const bool is_own = shrine.owner == war.camp;
    auto act =
        is_own ? UI::gold_button(
                     "Укрепить", [&shell, id = shrine.id] { shell.windows.open_above(window::garrison, id); },
                     22, 150)
               : UI::red_button(
                     "Штурм",
                     [&shell, id = shrine.id] {
                         shell.windows.open_above(window::march, id, MarchKind::attack, Vec2());
                     },
                     22, 150);
    act->set_name((is_own ? "reinforce_" : "storm_") + std::string(shrine.id.text()));
    auto show = UI::button(
        "На карте",
        [&body, place = Vec2{shrine.x, shrine.y}] {
            Shell& shell = body.shell;
            body.close();
            shell.guide.focus_map(place);
            shell.map.set_zoom_level(1);
        },
        22, 150);
    show->set_name("show_" + std::string(shrine.id.text()));
    auto column = UI::vbox({std::move(act), std::move(show)}, 6);
    column->set_align(Align::END, Align::CENTER);
    return column;
}

std::unique_ptr<Control> shrine_card(Body& body, const WarView& war, const WarView::Shrine& shrine) {
    constexpr int ALTAR = 3;
    auto words = UI::vbox(
        {UI::label(text::filled("%s · ур. %d", shrine.name, shrine.level), 24, UI::CREAM, true),
         UI::label(text::filled("%s · %s", shrine.owner_name, shrine.bonus_text), 20,
                   camp_colour(shrine.owner), true),
         UI::label(
             text::filled("гарнизон %s%s%s", text::fmt(static_cast<double>(shrine.garrison)),
                          shrine.donors.empty() ? "" : text::filled(" · игроков %d", shrine.donors.size()),
                          shrine.mine == 0 ? "" : " · ваших " + text::fmt(static_cast<double>(shrine.mine))),
             20, UI::DIM, true)},
        2);
    if (shrine.threat > 0)
        words->add(body.countdown("поход врага через ", static_cast<double>(shrine.threat), 20, UI::RED));
    auto row = UI::hbox({UI::image(UI::tex(shrine.level == ALTAR ? "assets/sprites/map/m_altar.png"
                                                                 : "assets/sprites/map/m_shrine.png"),
                                   {84, 84}),
                         UI::expand(std::move(words))},
                        12);
    if (war.phase == WarPhase::war && is_there(body.game)) row->add(shrine_orders(body, war, shrine));
    return UI::expand(UI::card(std::move(row)));
}

std::unique_ptr<Control> shrines(Body& body, const WarView& war) {
    if (war.shrines.empty()) return nullptr;
    auto grid = std::make_unique<Grid>(2, Vec2{COLUMN_GAP, 10});
    for (const WarView::Shrine& shrine : war.shrines) grid->add(shrine_card(body, war, shrine));
    return UI::vbox({UI::title("Святилища", 26), std::move(grid)}, 8);
}

// Who fights best.

std::unique_ptr<TextTable> ranking() {
    return std::make_unique<TextTable>(
        std::vector<TextTable::Column>{{"", 40}, {"", 0, Align::BEGIN, true}, {"", 0, Align::END}}, 21);
}

void add_rank(TextTable& table, int place, std::string name, std::int64_t points, const Colour& colour) {
    table.add_line({{text::filled("%d.", place), place <= 3 ? MEDAL_PLACE : UI::DIM},
                    {std::move(name), colour},
                    {text::fmt(static_cast<double>(points)), colour}});
}

std::unique_ptr<Control> alliances(const GameState& game, const WarView& war) {
    auto all = UI::vbox(
        {UI::title(
            "Альянсы" + (game.alliance.empty() ? "" : text::filled(" · ваш: %d очк.", war.alliance_points)),
            24)},
        6);
    if (war.alliances.empty()) {
        all->add(
            UI::label("Пока ни один альянс не набрал очков: они идут за взятые и удержанные святилища и "
                      "отбитые штурмы.",
                      20, UI::DIM, true));
        return all;
    }
    auto table = ranking();
    for (int place = 1; const WarView::Alliance& row : war.alliances)
        add_rank(*table, place++, text::filled("%s · %s", in_brackets(row.tag), row.camp_name), row.pts,
                 row.me ? UI::GOLD : camp_colour(row.camp));
    all->add(std::move(table));
    return all;
}

std::unique_ptr<Control> players(const WarView& war) {
    auto all = UI::vbox({UI::title(text::filled("Ваши очки войны: %d", war.pts), 24),
                         UI::label("за штурм, гарнизон и удержание", 20, UI::DIM)},
                        6);
    auto table = ranking();
    for (int place = 1; const TopRow& row : war.top)
        add_rank(*table, place++, text::tagged(row.tag, row.name), row.pts, row.me ? UI::GOLD : UI::CREAM);
    all->add(std::move(table));
    return all;
}

std::unique_ptr<Control> course(const GameState& game, const WarView& war) {
    if (war.log.empty()) return nullptr;
    auto all = UI::vbox({UI::title("Ход войны", 24)}, 4);
    for (const NewsLine& line : war.log)
        all->add(UI::label(
            [&game, line] {
                return text::filled("%s назад · %s",
                                    text::fmt_time(game.sys_time() - static_cast<double>(line.t)), line.text);
            },
            20, UI::CREAM, true));
    return all;
}

// What comes of it.

std::unique_ptr<Control> last_season(const WarResult& last) {
    if (last.season == 0) return nullptr;
    auto all = UI::vbox({UI::title(text::filled("Итоги сезона %d", last.season), 24)}, 4);
    for (int place = 1; const WarResult::Camp& camp : last.kingdoms)
        all->add(UI::label(text::filled("%d. «%s» — %s очк.%s", place++, camp.name,
                                        text::fmt(static_cast<double>(camp.score)),
                                        camp.alliances.empty() ? "" : " · " + tags_text(camp.alliances)),
                           21, camp_colour(camp.id), true));
    std::vector<std::string> best, heroes;
    for (const WarResult::Alliance& row : last.alliances)
        best.push_back(in_brackets(row.tag) + ' ' + text::fmt(static_cast<double>(row.pts)));
    for (const TopRow& row : last.players)
        heroes.push_back(row.name + ' ' + text::fmt(static_cast<double>(row.pts)));
    if (!best.empty()) all->add(UI::label("Альянсы: " + text::join(best, ", "), 20, UI::DIM, true));
    if (!heroes.empty()) all->add(UI::label("Игроки: " + text::join(heroes, ", "), 20, UI::DIM, true));
    return UI::card(std::move(all));
}

std::unique_ptr<Control> rewards(const GameState& game, const WarView& war) {
    auto row = UI::hbox({}, 20);
    for (std::size_t i = 0; i < war.rewards.size() && i < PLACES.size(); ++i)
        row->add(UI::expand(
            UI::vbox({UI::label(text::filled("%s место", PLACES[i]), 22, i == 0 ? MEDAL_PLACE : UI::CREAM),
                      UI::reward_icons(game, war.rewards[i])},
                     4)));
    return UI::card(UI::vbox(
        {UI::label(
             "Награды в конце сезона всем участникам — по месту лагеря; трём лучшим альянсам — медали и "
             "золото:",
             22, UI::CREAM, true),
         std::move(row),
         UI::label("Трое лучших по личным очкам — ещё медали. Войска из гарнизонов вернутся в город.", 20,
                   UI::DIM, true)},
        8));
}

}  // namespace

std::unique_ptr<Control> war_tab(Body& body) {
    const Net& net = body.shell.net;
    const GameState& game = body.game;
    body.set_signature([&net, &game] {
        return text::filled("%d %d %s", is_there(game), game.marches.empty(),
                            json::text(net.live().war, Form::wire));
    });
    if (!net.live().war || net.live().war->kingdoms.empty())
        return waiting_for("Связь с королевством… сводка войны придёт через пару секунд.", "", {});
    const WarView& war = *net.live().war;
    return UI::vbox({head(body, war), camps(war), UI::hbox({UI::expand(own_camp(war)), ways(body, war)}, 20),
                     shrines(body, war),
                     UI::hbox({UI::expand(UI::vbox({alliances(game, war), course(game, war)}, 12)),
                               UI::expand(players(war))},
                              30),
                     last_season(war.last), rewards(game, war)},
                    12);
}
