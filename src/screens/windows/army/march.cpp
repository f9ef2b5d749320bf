#include "base/format.h"
#include "base/json_writer.h"
#include "game/march/actions.h"
#include "kit/settings.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "net/net.h"
#include "screens/shell/errand.h"
#include "screens/shell/guide.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/draft.h"
#include "screens/windows/army/list.h"
#include "screens/windows/city/list.h"

namespace {

// Off it goes.

Call send(Draft& draft) {
    GameState& game = *draft.game;
    const std::vector<Squad> squads = rules::chosen_squads(draft.army);
    if (squads.empty()) return {ActionResult::refused("Выберите войска")};
    if (draft.has_squads()) {
        std::vector<SquadOrder> orders;
        for (const Squad& squad : squads) orders.push_back({squad.hero, squad.troops});
        return action::send_rally(game, draft.target, orders);
    }
    const Squad& squad = squads.front();
    const OrderPoint to = draft.target.empty() ? OrderPoint(draft.to) : OrderPoint();
    return action::send_march(game, draft.target, squad.troops, OrNone<HeroId>(squad.hero), draft.kind, to,
                              OrNone<HeroId>(squad.hero2), draft.stays && draft.can_stay());
}

/// The kingdom keeps the rallies of alliances.
Task<> join_others(Body& body, Draft& draft) {
    const std::vector<Squad> squads = rules::chosen_squads(draft.army);
    if (squads.empty()) co_return;
    const Squad& squad = squads.front();
    const RallyCall call = *draft.rally;
    const OrNone<HeroId> hero = squad.hero;
    Net& net = body.shell.net;
    Reply answer;
    draft.is_sent = true;
    if (call.joins.empty()) {
        auto asked = net.ask(request::rally_start, draft.target.object, hero, squad.troops, call.wait_s);
        answer = co_await std::move(asked);
    } else {
        auto asked = net.ask(request::rally_join, call.joins, hero, squad.troops);
        answer = co_await std::move(asked);
    }
    draft.is_sent = false;
    tell_answer(body.shell.toasts, answer);
    if (answer) body.close();
}

void go(Body& body, Draft& draft) {
    if (draft.rally) return body.tasks().add(join_others(body, draft));
    Shell& shell = body.shell;
    const bool has_squads = draft.has_squads();
    const Call sent = send(draft);
    if (!sent) return shell.toasts.show(sent.text);
    const Id march = shell.game.marches.empty() ? Id() : shell.game.marches.back().id;
    shell.windows.close_all();
    shell.guide.show_screen(View::map);
    shell.map.select({march});
    shell.guide.mute_ring(march);
    shell.toasts.show(has_squads ? "Сбор выступил" : "Отряд выступил");
}

std::unique_ptr<Control> go_button(Body& body, Draft& draft) {
    auto made = UI::gold_button(
        draft.go(), [&body, &draft] { go(body, draft); }, 28, 420);
    made->set_name("go");
    made->set_min_size({420, 84});
    made->set_align(Align::END, Align::CENTER);
    const auto show = [&button = *made, &draft, was_strong = false]() mutable {
        button.set_text(draft.go());
        UI::why(button, draft.prospect().refusal);
        if (draft.is_sent) button.set_enabled(false);
        const bool is_strong = draft.prospect().fight.level == FightWarning::Level::low;
        if (std::exchange(was_strong, is_strong) != is_strong)
            UI::style_button(button, is_strong ? "red" : "green");
    };
    made->every(0, show);
    return made;
}

// What awaits it.

std::unique_ptr<Control> stay_box(Draft& draft) {
    constexpr double BOX = 28;
    auto box = UI::spacer(BOX, BOX);
    box->set_align(Align::BEGIN, Align::CENTER);
    Control& sign = *box;
    sign.set_drawing([&draft](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, {0, 0, 0, 0.4F});
        item.draw_rect_outline({1, 1, size.x - 1, size.y - 1}, UI::GOLD, 2);
        if (!draft.stays) return;
        const Vec2 tick[] = {{6, 14}, {12, 21}, {23, 7}};
        item.draw_polyline(tick, UI::GOLD, 4, true);
    });
    auto row = UI::hbox({std::move(box), UI::label("Оставаться на месте после победы", 22),
                         UI::label("(отряд займёт слот)", 20, UI::DIM)});
    row->set_min_size({0, 48});
    row->set_name("stay");
    row->on_tap = [&draft, &sign] {
        draft.stays = !draft.stays;
        settings::set(settings::STAY, draft.stays);
        sign.redraw();
    };
    return row;
}

std::unique_ptr<Control> warning_row(Body& body, Draft& draft) {
    auto row = UI::hbox({}, 14);
    Label& words = row->add(UI::label("", 22, UI::GOLD, true));
    words.set_name("warning");
    const auto train = [&shell = body.shell] { shell.windows.open_above(window::building, "barracks"); };
    row->add(UI::button("Обучить", train, 22, 150)).set_name("train");
    const auto show = [&row = *row, &words, &draft] {
        words.set_text(draft.chances());
        words.set_colour(draft.prospect().fight.level == FightWarning::Level::low ? UI::RED : UI::GOLD);
        row.set_visible(!words.text().empty());
    };
    row->every(0, show);
    show();
    return row;
}

/// Lines that have nothing to say take no room.
std::unique_ptr<Column> lines(Draft& draft) {
    auto made = UI::vbox({}, 4);
    const auto add = [&](std::string (Draft::*tell)(), double size, const Colour& colour, const char* name) {
        Label& line = made->add(UI::label("", size, colour, true));
        line.set_name(name);
        const auto show = [&line, &draft, tell] {
            line.set_text((draft.*tell)());
            line.set_visible(!line.text().empty());
        };
        show();
        made->every(0, show);
    };
    add(&Draft::strength, 24, UI::CREAM, "strength");
    add(&Draft::enemy, 22, UI::CREAM, "enemy");
    add(&Draft::way, 20, UI::DIM, "way");
    add(&Draft::lateness, 20, UI::RED, "late");
    add(&Draft::beds, 20, UI::RED, "beds");
    return made;
}

std::unique_ptr<Control> summary(Body& body, Draft& draft) {
    auto words = UI::expand(lines(draft));
    words->set_align(Align::FILL, Align::CENTER);
    auto content =
        UI::vbox({UI::hbox({std::move(words), go_button(body, draft)}, 20), warning_row(body, draft)}, 8);
    if (draft.can_stay()) content->add(stay_box(draft)).move_to(0);
    return UI::card(std::move(content));
}

void fill(Body& body, Draft& draft) {
    draft.renew();
    body.set_title(draft.title());
    if (draft.has_squads()) body.add(squad_tabs(body, draft));
    const std::vector<Id> in_field = add_field_marches(body, draft);
    body.add(commanders(body, draft));
    if (!draft.has_squads()) {
        const bool has_troops = !draft.army.squad().troops.empty();
        if (auto block = busy_block(body, has_troops ? std::vector<Id>() : in_field))
            body.add(std::move(block));
    }
    if (!draft.has_squads() && !draft.rally) {
        if (auto second = second_commanders(body, draft)) body.add(std::move(second));
        body.add(presets(body, draft));
    }
    body.add(summary(body, draft));
    add_troops(body, draft, !in_field.empty());
}

}  // namespace

void march_window(Body& body, MarchTarget target, MarchKind kind, Vec2 to) {
    auto& draft = body.keep<std::optional<Draft>>("draft");
    if (!draft) draft.emplace(body.game, target, kind, to);
    body.renew_with(target.object);
    fill(body, *draft);
}

void rally_march_window(Body& body, Id target, RallyCall call) {
    auto& draft = body.keep<std::optional<Draft>>("draft");
    if (!draft) {
        draft.emplace(body.game, target, call.joins.empty() ? MarchKind::rally : MarchKind::rally_join,
                      Vec2());
        draft->rally = call;
        const auto& allies = body.shell.net.alliance().members;
        const auto leader = std::ranges::find(allies, call.leader, &AllianceView::Member::uid);
        if (leader != allies.end()) draft->gather_at(*leader);
    }
    body.renew_with(target);
    fill(body, *draft);
}
