#include <ctime>

#include "base/format.h"
#include "base/text.h"
#include "game/city/buildings.h"
#include "game/progress/rookie.h"
#include "game/season/events.h"
#include "kit/ui.h"
#include "screens/windows/season/list.h"
#include "screens/windows/season/parts.h"

namespace {

constexpr int DAYS = 7;
constexpr double HEIGHT = 270;

/// Days in a row with the same event.
struct Band {
    EventRun run;
    int first, last;
};

std::vector<Band> bands_from(std::int64_t today) {
    std::vector<Band> bands;
    for (int i = 0; i < DAYS; ++i) {
        EventRun run = live::event_at((today + i) * DAY_S + DAY_S / 2);
        if (bands.empty() || bands.back().run.id != run.id)
            bands.push_back({std::move(run), i, i});
        else
            bands.back().last = i;
    }
    return bands;
}

std::string day_text(std::int64_t day, bool is_today) {
    constexpr std::array WEEKDAYS{"пн", "вт", "ср", "чт", "пт", "сб", "вс"};
    const auto seconds = static_cast<std::time_t>(day * DAY_S);
    std::tm date{};
    gmtime_r(&seconds, &date);
    return text::filled("%s %02d.%02d",
                        is_today ? "сегодня" : WEEKDAYS[static_cast<std::size_t>((day + 3) % DAYS)],
                        date.tm_mday, date.tm_mon + 1);
}

/// Letters grow smaller before any of them is cut off.
void write(Item& item, Vec2 at, const std::string& words, double size, double width) {
    const double letters = std::floor(size * std::min(1.0, width / UI::font_body.width(words, size)));
    item.draw_string_outline(UI::font_body, at, words, Item::Align::LEFT, width, letters, 5,
                             BLACK.with_alpha(0.8F));
    item.draw_string(UI::font_body, at, words, Item::Align::LEFT, width, letters, WHITE);
}

void draw_days(Item& item, double column, std::int64_t today) {
    for (int i = 0; i < DAYS; ++i) {
        const double x = i * column;
        const Colour fill = i == 0 ? Colour{0.25F, 0.2F, 0.08F, 0.7F} : Colour{0.05F, 0.08F, 0.16F, 0.6F};
        UI::box(fill, fill, 10, 0, 0).draw(item, Rect::sized(x + 2, 0, column - 4, HEIGHT));
        item.draw_string(UI::font_body, {x + 12, 30}, day_text(today + i, i == 0), Item::Align::LEFT, -1, 21,
                         i == 0 ? UI::GOLD : UI::CREAM);
    }
}

void draw_band(Item& item, double column, const Band& band) {
    constexpr double TOP = 46, TALL = 84, WIDE = 260;
    const bool runs = band.first == 0;
    const Rect area =
        Rect::sized(band.first * column + 6, TOP, (band.last - band.first + 1) * column - 12, TALL);
    const bool is_wide = area.width() > WIDE;
    const LiveEvent& event = live::row_of(band.run.kind);
    const Colour colour = Colour::hex(event.colour).darkened(0.25F);
    UI::box(colour.with_alpha(runs ? 1 : 0.65F), runs ? WHITE.with_alpha(0.9F) : colour.lightened(0.2F), 10,
            runs ? 3 : 1.5, 0)
        .draw(item, area);
    const double side = is_wide ? 68 : 36;
    item.draw_texture_rect(UI::tex(event.picture), Rect::sized(area.left + 8, area.top + 8, side, side));

    const std::string name = event.name;
    const Vec2 corner{area.left, area.top};
    if (is_wide)
        return write(item, corner + Vec2{86, 50}, name + (runs ? "  · идёт" : ""), 24, area.width() - 96);
    const std::size_t end = std::min(name.find(' '), name.size());
    write(item, corner + Vec2{50, 34}, name.substr(0, end), 20, area.width() - 56);
    write(item, corner + Vec2{10, 70},
          std::string(text::trim(std::string_view(name).substr(end))) + (runs ? " · идёт" : ""), 18,
          area.width() - 16);
}

void draw_daily(Item& item, double width, double y, const char* text, const Colour& colour,
                const char* picture) {
    const Rect area = Rect::sized(6, y, width - 12, 54);
    UI::box(colour.with_alpha(0.55F), colour, 10, 1.5, 0).draw(item, area);
    item.draw_texture_rect(UI::tex(picture), Rect::sized(area.left + 10, area.top + 5, 44, 44));
    write(item, {area.left + 66, area.top + 35}, text, 22, width);
}

std::unique_ptr<Control> newcomer_card(Body& body) {
    const GameState& game = body.game;
    const int ready = rules::rookie_ready(game);
    auto words = UI::expand(
        UI::label(text::filled("Путь новичка · день %d из %d%s", rules::account_day(game), rules::ROOKIE_DAYS,
                               ready > 0 ? text::filled(" · можно забрать: %d", ready) : ""),
                  24));
    words->set_align(Align::FILL, Align::CENTER);
    return UI::card(UI::hbox(
        {std::move(words),
         UI::gold_button(
             "Открыть", [&windows = body.shell.windows] { windows.open_above(window::rookie, 0); }, 24, 200)},
        16));
}

}  // namespace

std::unique_ptr<Control> calendar_tab(Body& body) {
    constexpr int BLOOD_TOWN_HALL = 6;
    const GameState& game = body.game;
    const std::int64_t today = Day::at(game.sys_time()).number;
    auto week = UI::spacer(0, HEIGHT);
    week->set_name("calendar");
    week->set_drawing([today](Item& item, Vec2 size) {
        const double column = size.x / DAYS;
        draw_days(item, column, today);
        for (const Band& band : bands_from(today)) draw_band(item, column, band);
        draw_daily(item, size.x, 140, "Арена · 5 боёв в день", Colour::hex("c85a3a"),
                   "assets/sprites/ui/m_events.png");
        draw_daily(item, size.x, 204, "Экспедиция · 5 попыток в день", Colour::hex("3a7ac8"),
                   "assets/sprites/ui/m_heroes.png");
    });
    week->on_tap = [&body](Vec2) {
        body.remember("events_tab", EventsTab::calendar) = EventsTab::event;
        body.renew();
    };
    auto tab = UI::vbox({UI::title("Календарь событий · 7 дней", 28),
                         UI::label("Время UTC: новый день в " + reset_text(), 20, UI::DIM), std::move(week)},
                        12);
    if (rules::building_level(game, rules::TOWN_HALL) < BLOOD_TOWN_HALL)
        tab->add(UI::label(
            game.bw(text::filled(
                "«Кровавая неделя» (вторые сутки «Турнира силы») — бои с живыми игроками; она откроется "
                "вам с ратуши %d, пока это будущее событие. Касание полосы — окно события.",
                BLOOD_TOWN_HALL)),
            20, UI::DIM, true));
    if (rules::account_day(game) <= rules::ROOKIE_DAYS) tab->add(newcomer_card(body));
    return tab;
}
