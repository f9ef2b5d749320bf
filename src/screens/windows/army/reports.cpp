#include "game/march/reports.h"

#include "base/format.h"
#include "engine/device.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/army/report_text.h"

namespace {

using report_text::Filter;

/// What a report is about, at a glance.
struct Badge {
    std::string_view key;
    Colour fill, edge;
    Texture picture;
};

Texture ui_picture(const char* name) { return UI::tex("assets/sprites/ui/" + std::string(name) + ".png"); }

Badge badge_of(const ReportHeader& head) {
    const Colour blue = Colour::hex("8cc8ff"), red = Colour::hex("ff6a5a");
    switch (head.kind) {
        case ReportKind::scout:
        case ReportKind::scouted:
        case ReportKind::scout_fail:
            return {name_of(head.kind), Colour::hex("1f4f8a"), head.kind == ReportKind::scout ? blue : red,
                    ui_picture("m_scout")};
        case ReportKind::market:
            return {"market", Colour::hex("6a4a1c"), Colour::hex("ffd65a"), UI::icon_tex("food")};
        case ReportKind::reinforce:
            return {"reinforce", Colour::hex("1f4f8a"), blue, ui_picture("m_march")};
        case ReportKind::boss:
            return {"boss", Colour::hex("4a2a5a"), Colour::hex("c79aff"),
                    UI::tex("assets/sprites/map/m_troll_0.png")};
        default:
            break;
    }
    if (report_text::is_defence(head)) return {"defense", Colour::hex("1c3a5a"), blue, ui_picture("m_city")};
    if (head.kind == ReportKind::field)
        return {"field", Colour::hex("2f4a24"), Colour::hex("b8e07a"), ui_picture("m_army")};
    return {"attack", Colour::hex("5a3a1c"), Colour::hex("e0b85a"), ui_picture("m_army")};
}

/// A tick for a victory, a cross for a defeat.
void draw_outcome(Item& item, Vec2 centre, bool win) {
    constexpr double RADIUS = 13;
    item.draw_circle(centre, RADIUS, Colour::hex(win ? "ffd65a" : "ff6a5a"));
    item.draw_circle(centre, RADIUS - 2, Colour::hex(win ? "2c6e3a" : "7a2320"));
    if (win) {
        const Vec2 tick[] = {centre + Vec2{-6, 0}, centre + Vec2{-1.5, 5}, centre + Vec2{6, -5}};
        item.draw_polyline(tick, WHITE, 3, true);
    } else {
        for (const double side : {-1.0, 1.0})
            item.draw_line(centre + Vec2{-5 * side, -5}, centre + Vec2{5 * side, 5}, WHITE, 3, true);
    }
}

std::unique_ptr<Control> badge(const ReportHeader& head) {
    constexpr double SIZE = 56, PICTURE = 40;
    const bool is_battle = report_text::is_battle(head.kind);
    const Badge look = badge_of(head);
    auto made = UI::spacer(SIZE + 6, SIZE + 6);
    made->set_align(Align::BEGIN, Align::CENTER);
    made->set_name("report_badge");
    made->add_tag(std::string(look.key) + (!is_battle ? "" : head.win ? ":win" : ":loss"));
    made->set_drawing([look, is_battle, win = head.win](Item& item, Vec2) {
        const Vec2 centre{SIZE / 2, SIZE / 2};
        item.draw_circle(centre, SIZE / 2, look.edge);
        item.draw_circle(centre, SIZE / 2 - 3, look.fill);
        item.draw_texture_rect(look.picture,
                               Rect::sized(centre.x - PICTURE / 2, centre.y - PICTURE / 2, PICTURE, PICTURE));
        if (is_battle) draw_outcome(item, {49, 49}, win);
    });
    return made;
}

void open_report(Shell& shell, Id id) {
    const auto report = std::ranges::find(shell.game.reports, id, &Report::id);
    const bool is_here = report != shell.game.reports.end() && !report->head;
    if (!is_here && shell.net.state() != Net::State::open)
        return shell.toasts.show("Нет связи — отчёт недоступен");
    shell.windows.open_above(window::report, id);
}

/// "новый" stands in every row, so that the columns line up.
std::unique_ptr<Control> row_of(Body& body, const ReportHeader& head) {
    const ReportLine title = report_text::title(head);
    auto words = UI::vbox({UI::label(title.text, 22, title.colour, true)}, 2);
    if (const std::string line = report_text::second_line(head, body.game.race); !line.empty())
        words->add(UI::label(line, 18, UI::DIM, true));
    words->set_align(Align::FILL, Align::CENTER);
    const auto open = [&shell = body.shell, id = head.id] { open_report(shell, id); };
    auto date = UI::label(report_text::short_date(head.time, device().utc_offset), 18, UI::DIM);
    date->set_min_size({104, 0});
    auto mark = UI::label(head.read ? "" : "новый", 20, UI::GOLD);
    mark->set_min_size({66, 0});
    auto button = UI::button("Открыть", open, 20, 120);
    button->set_name("open_" + std::string(head.id.text()));
    auto card = UI::card(UI::hbox(
        {badge(head), std::move(date), UI::expand(std::move(words)), std::move(mark), std::move(button)},
        14));
    card->set_name("rep_row");
    card->add_tag(std::string(head.id.text()));
    card->on_tap = open;
    return card;
}

}  // namespace

void reports_window(Body& body) {
    const GameState& game = body.game;
    body.set_title("Отчёты о боях");
    auto& chosen = body.remember("reports", Filter::all);
    std::vector<ReportHeader> heads;
    for (const Report& report : game.reports) {
        heads.push_back(rules::report_head(report));
        if (rules::report_held(report, game.sys_time()))
            body.renew_at(static_cast<double>(report.hold_until));
    }
    const auto passes = [&](const ReportHeader& head, Filter filter) {
        return report_text::passes(head, filter, game.sys_time());
    };

    auto tabs = UI::hbox({}, 8);
    for (std::size_t i = 0; i < report_text::FILTERS.size(); ++i) {
        const auto filter = static_cast<Filter>(i);
        const auto count =
            std::ranges::count_if(heads, [&](const auto& head) { return passes(head, filter); });
        auto tab = UI::button(
            text::filled("%s · %d", report_text::FILTERS[i], count),
            [&body, &chosen, filter] {
                chosen = filter;
                body.renew();
            },
            20);
        if (filter == chosen) UI::style_button(*tab, "gold");
        tabs->add(UI::expand(std::move(tab)));
    }
    body.add(std::move(tabs));

    if (heads.empty()) {
        body.add(UI::text_line("Боёв ещё не было. Отправьте отряд на гоблинскую стоянку с карты.", UI::DIM));
        return;
    }
    bool has_any = false;
    for (const ReportHeader& head : heads)
        if (passes(head, chosen)) {
            has_any = true;
            body.add(row_of(body, head));
        }
    if (!has_any) body.add(UI::text_line("Под этот фильтр отчётов нет.", UI::DIM));
}
