#include <algorithm>

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/races.h"
#include "kingdom/kingdom.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/windows/alliance/errand.h"
#include "screens/windows/alliance/parts.h"
#include "screens/windows/army/list.h"

namespace {

void add_help(Body& body, int waiting) {
    auto help = UI::gold_button(text::filled("Помочь всем (%d)", waiting), {}, 26, 320);
    help->set_name("help_all");
    help->set_align(Align::BEGIN, Align::CENTER);
    make_errand(
        body, *help, [&net = body.shell.net] { return net.ask(request::help_all); },
        [&sound = body.shell.sound](const HelpAnswer& answer) {
            if (answer.ok) sound.play("help");
        },
        waiting == 0 ? "Сейчас помощь никому не нужна" : "");
    body.add(std::move(help));
    body.add(UI::label(
        "Помощь: союзники одним нажатием сокращают вашу стройку на 1% (не меньше минуты), до 10 раз — "
        "нажмите «Попросить помощь» в окне стройки.",
        20, UI::DIM, true));
}

// Rallies.

std::unique_ptr<Control> rally_card(Body& body, const AllianceView::Rally& rally) {
    auto words = UI::expand(UI::vbox(
        {UI::label(
             text::filled("%s — ведёт %s · отрядов %d", rally.boss_name, rally.leader_name, rally.members),
             24, UI::CREAM, true),
         body.countdown("выход через ", static_cast<double>(rally.launch_at), 22, UI::DIM)},
        4));
    if (rally.joined)
        return UI::card(UI::hbox({std::move(words), UI::label("вы в сборе", 24, UI::GREEN)}, 14));
    auto join = UI::gold_button(
        "Присоединиться",
        [&windows = body.shell.windows, target = rally.boss, id = rally.id] {
            windows.open_above(window::rally_march, target, RallyCall{.joins = id});
        },
        24, 240);
    join->set_name("rally_" + std::string(rally.id.text()));
    join->set_align(Align::END, Align::CENTER);
    return UI::card(UI::hbox({std::move(words), std::move(join)}, 14));
}

void add_rallies(Body& body, const std::vector<AllianceView::Rally>& rallies) {
    body.add(UI::title("Общие сборы", 26));
    for (const AllianceView::Rally& rally : rallies) body.add(rally_card(body, rally));
    if (rallies.empty())
        body.add(UI::label(
            "Сборов нет. Объявить: коснитесь бегемота, логова дракона, чужого святилища, крепости или флага "
            "на карте → «Сбор альянса».",
            22, UI::DIM, true));
}

void add_land(Body& body) {
    const GameState& game = body.game;
    const KingdomRules& rules = data().game.kingdom;
    const auto flags = std::ranges::count_if(
        game.kingdom->objects.of(ObjectKind::flag),
        [&](const MapObject* flag) { return !game.alliance.empty() && flag->alliance == game.alliance; });
    body.add(UI::title("Земля альянса", 26));
    body.add(UI::label(
        text::filled("Флагов %d из %d. Флаг ставят на карте: коснитесь клетки не дальше %d от замка "
                     "участника или готового флага → «Поставить флаг» (%s, строится %s). Внутри земли +25%% "
                     "к сбору.",
                     flags, rules.flags_max, math::to_int(rules.flag_link), data().res_line(rules.flag_cost),
                     text::fmt_time(rules.flag_build_s)),
        22, UI::CREAM, true));
}

// Members.

std::unique_ptr<Control> member_card(Body& body, const AllianceView::Member& member) {
    constexpr double FACE = 72;
    const Race race = member.race == Race::none ? Race::humans : member.race;
    auto row = UI::hbox({UI::label("●", 24, member.online ? UI::GREEN : UI::DIM),
                         UI::portrait(UI::face_tex(data().races[race].start_hero.text()), FACE, member.level),
                         UI::expand(UI::label(member.name, 24)),
                         UI::label("сила " + text::fmt(static_cast<double>(member.power)), 22, UI::DIM)},
                        14);
    if (member.map == body.game.map_id) {
        auto show = UI::button(
            "На карте",
            [&body, place = Vec2{member.x, member.y}] {
                Guide& guide = body.shell.guide;
                body.close();
                guide.focus_map(place);
            },
            22, 160);
        show->set_name("show_" + std::string(member.uid.text()));
        show->set_align(Align::END, Align::CENTER);
        row->add(std::move(show));
    }
    return UI::card(std::move(row));
}

void add_all(Body& body, std::vector<AllianceView::Member> members) {
    std::ranges::stable_sort(members, std::greater(), &AllianceView::Member::power);
    body.add(UI::title(text::filled("Участники: %d", members.size()), 26));
    for (const AllianceView::Member& member : members) body.add(member_card(body, member));
}

void add_leaving(Body& body) {
    bool& is_asked = body.keep("leaves", false);
    const auto ask = [&body, &is_asked](bool asks) {
        return [&body, &is_asked, asks] {
            is_asked = asks;
            body.renew();
        };
    };
    if (!is_asked) {
        Button& leave = body.add(UI::button("Выйти из альянса…", ask(true), 22, 280));
        leave.set_name("leave");
        leave.set_align(Align::BEGIN, Align::BEGIN);
        return;
    }
    auto leave = UI::gold_button("Да, выйти", {}, 24, 220);
    leave->set_name("leave_yes");
    make_errand(
        body, *leave, [&net = body.shell.net] { return net.alliance_leave(); },
        [&body](const ActionResult& answer) {
            if (answer) body.close();
        });
    body.add(UI::hbox({std::move(leave), UI::button("Отмена", ask(false), 24, 180)}, 14));
}

}  // namespace

void add_members(Body& body) {
    const AllianceView& alliance = body.shell.net.alliance();
    add_help(body, alliance.help);
    add_rallies(body, alliance.rallies);
    add_land(body);
    add_all(body, alliance.members);
    add_leaving(body);
}
