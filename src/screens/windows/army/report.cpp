#include <numbers>

#include "base/format.h"
#include "engine/frames.h"
#include "game/march/actions.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/army/report_page.h"

namespace {

const Report* find_report(const GameState& game, Id id) {
    const auto report = std::ranges::find(game.reports, id, &Report::id);
    return report == game.reports.end() ? nullptr : &*report;
}

// One that the kingdom still has to send.

struct Loading {
    bool is_running = false;
    std::string error;
};

std::string in_words(std::string error) {
    return error.empty() || error == Net::NO_CONNECTION ? "Нет связи — отчёт недоступен" : error;
}

/// It goes on when the player leaves the window, so that the report is there when he comes back.
Task<> load(Shell& shell, Id id, Handle<Body> body) {
    auto request = shell.net.fetch_report(id);
    const ActionResult answer = co_await std::move(request);
    const std::string error = answer ? "" : in_words(answer.text);
    if (body) {
        body->keep<Loading>("loading") = {.is_running = false, .error = error};
        body->renew();
    } else if (!error.empty()) {
        shell.toasts.show(error);
    }
}

std::unique_ptr<Control> spinner() {
    constexpr double HEIGHT = 120, RADIUS = 34, TURNS = 0.8, ARC = 0.3;
    auto made = UI::spacer(0, HEIGHT);
    Control& wheel = *made;
    wheel.set_name("spinner");
    wheel.set_drawing([](Item& item, Vec2 size) {
        const Vec2 centre{size.x / 2, 60};
        const double from = frames::now() * 2 * std::numbers::pi * TURNS;
        item.draw_ring(centre, RADIUS, WHITE.with_alpha(0.12F), 7);
        item.draw_arc(centre, RADIUS, from, from + ARC * 2 * std::numbers::pi, 24, UI::GOLD, 7, true);
    });
    wheel.every(0.033, [&wheel] { wheel.redraw(); });
    return made;
}

void loading_page(Body& body, const ReportHeader& head) {
    auto& loading = body.keep<Loading>("loading");
    auto card = UI::vbox({report_line(report_text::title(head), 24)});
    if (head.seconds)
        card->add(UI::text_line((head.enemy && !head.enemy->name.empty() ? head.enemy->name + " · " : "") +
                                    report_text::second_line(head, body.game.race),
                                UI::DIM, 20));
    if (!loading.error.empty()) {
        card->add(UI::text_line(loading.error, Colour::hex("ff9a8a")));
        if (loading.error != ReportAnswer::GONE)
            card->add(UI::gold_button("Повторить",
                                      [&body, &loading] {
                                          loading.error.clear();
                                          body.renew();
                                      }))
                .set_name("retry");
        body.set_compact({1100, 0});
        body.add(UI::card(std::move(card)));
        return;
    }
    body.add(UI::card(std::move(card)));
    body.add(spinner());
    auto text = UI::label("Загрузка подробностей…", 22, UI::DIM);
    text->set_text_align(Align::CENTER, Align::CENTER);
    body.add(std::move(text));
    if (std::exchange(loading.is_running, true)) return;
    body.shell.hud.tasks().add(load(body.shell, head.id, body));
}

void fill(Body& body, const Report& report) {
    switch (report.kind) {
        case ReportKind::scout:
            if (report.scout) return scout_page(body, report);
            break;
        case ReportKind::scouted:
        case ReportKind::scout_fail:
        case ReportKind::reinforce:
        case ReportKind::market:
        case ReportKind::arena:
        case ReportKind::relocate:
            return note_page(body, report);
        case ReportKind::garrison:
            return garrison_page(body, report);
        default:
            break;
    }
    return report.battle ? battle_page(body, report) : plain_page(body, report);
}

}  // namespace

void report_window(Body& body, Id id) {
    const Report* const report = find_report(body.game, id);
    if (!report) {
        body.set_compact({1100, 0});
        body.add(UI::text_line(ReportAnswer::GONE));
        return;
    }
    body.set_title(report->title);
    if (report->head) return loading_page(body, rules::report_head(*report));
    // Nothing in it ever changes but whether its target is still there. One that was foreseen here can shrink
    // to its head, when the kingdom tells anew which there are.
    body.set_signature([&game = body.game, id, target = report->target_id] {
        const MapObject* const object = rules::obj(game, target);
        const Report* const read = find_report(game, id);
        return text::filled("%d %d %d", object != nullptr, object && rules::obj_alive(*object),
                            read && read->head);
    });
    body.shell.net.keep_open(id);
    if (!report->read) action::mark_read(body.game, id);
    if (const Report* const read = find_report(body.game, id)) fill(body, *read);
}
