/*
 * Fills the members page from top to bottom: help for allies, common rallies, the alliance's land,
 * a card for each member, and the way out. The numbers come from the alliance view in Net and from
 * the objects in the game state. Actions go through make_errand(), while other buttons open the
 * chat, the window for sending goods or the map. Leaving takes two steps, and the second one first
 * tells how many soldiers would stay behind.
 */
#include <algorithm>

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/races.h"
#include "game/city/troops.h"
#include "kingdom/kingdom.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/shell/errand.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/parts.h"
#include "screens/windows/chat/chat_panel.h"

namespace {

void add_help(Body& body, int waiting) {
    auto help = UI::gold_button(text::filled("Помочь всем (%d)", waiting), {}, 26, 320);
    help->set_name("help_all");
    // The button stays in its place when nobody waits for help, and the last argument then gives
    // the reason why it cannot be used.
    make_errand(
        body, *help, [&net = body.shell.net] { return net.help_all(); },
        [&sound = body.shell.sound](const HelpAnswer& answer) {
            if (answer.ok) sound.play("help");
        },
        waiting == 0 ? "Сейчас помощь никому не нужна" : "");
    auto chat = UI::button(
        "Чат альянса", [&chat = body.shell.chat] { chat.open(ChatRoom::alliance); }, 24, 240);
    chat->set_name("alliance_chat");
    body.add(UI::hbox({std::move(help), std::move(chat)}, 14));
    body.add(UI::label(
        "Помощь: союзники одним нажатием сокращают вашу стройку на 1% (не меньше минуты), до 10 раз — "
        "нажмите «Попросить помощь» в окне стройки.",
        20, UI::DIM, true));
}

void add_land(Body& body) {
    const GameState& game = body.game;
    const KingdomRules& rules = data().game.kingdom;
    // Two empty ids are equal, so without the first test a player with no alliance would be
    // credited with flags that have no owner.
    const auto flags = std::ranges::count_if(
        game.kingdom->objects.of(ObjectKind::flag),
        [&](const MapObject* flag) { return !game.alliance.empty() && flag->alliance == game.alliance; });
    // On another map the count would be misleading, so a dash is shown in its place.
    const bool is_known = game.map_id == MapName::home;  // they all stand there
    body.add(UI::title("Земля альянса", 26));
    body.add(UI::label(
        text::filled("Флагов %s из %d. Флаг ставят на карте: коснитесь клетки не дальше %d от замка "
                     "участника или готового флага → «Поставить флаг» (%s, строится %s). Внутри земли +25%% "
                     "к сбору.",
                     is_known ? std::to_string(flags) : "—", rules.flags_max, math::to_int(rules.flag_link),
                     data().res_line(rules.flag_cost), text::fmt_time(rules.flag_build_s)),
        22, UI::CREAM, true));
}

// Members.

std::unique_ptr<Control> member_card(Body& body, const AllianceView::Member& member) {
    constexpr double FACE = 72;
    // A member whose race is not known gets the human face, as the portrait needs a race to look
    // up its hero.
    const Race race = member.race == Race::none ? Race::humans : member.race;
    auto row = UI::hbox({UI::label("●", 24, member.online ? UI::GREEN : UI::DIM),
                         UI::portrait(UI::face_tex(data().races[race].start_hero.text()), FACE, member.level),
                         UI::expand(UI::label(member.name, 24)),
                         UI::label("сила " + text::fmt(static_cast<double>(member.power)), 22, UI::DIM)},
                        14);
    // The player's own card has no button for sending goods to himself.
    if (member.uid != body.game.uid) {
        auto send = UI::button(
            "Ресурсы",
            [&windows = body.shell.windows, uid = member.uid, name = member.name] {
                // Opened above, so closing it leads back to this list as it was. The id and the
                // name are copied, because member belongs to a list that is gone once the page is
                // filled.
                windows.open_above(window::send_goods, uid, name);
            },
            22, 150);
        send->set_name("goods_" + std::string(member.uid.text()));
        send->set_align(Align::END, Align::CENTER);
        row->add(std::move(send));
    }
    // Null if the member's town is on another map than the one shown; the card then simply lacks
    // the button.
    if (auto show = map_button(body, {member.x, member.y}, member.map)) {
        show->set_name("show_" + std::string(member.uid.text()));
        row->add(std::move(show));
    }
    return UI::card(std::move(row));
}

/// The backend knows how many they are before the kingdom tells who.
void add_all(Body& body, std::vector<AllianceView::Member> members) {
    // Strongest first, and equals keep the order in which they came. The list was passed by value,
    // so sorting leaves the one in Net untouched.
    std::ranges::stable_sort(members, std::greater(), &AllianceView::Member::power);
    const auto count = members.empty() ? body.shell.net.group().count : static_cast<int>(members.size());
    body.add(UI::title(text::filled("Участники: %d", count), 26));
    for (const AllianceView::Member& member : members) body.add(member_card(body, member));
}

/// The player's soldiers who stay behind when he leaves his alliance.
std::int64_t left_behind(const Body& body) {
    const GameState& game = body.game;
    const Net& net = body.shell.net;
    // Without a fort the count starts at zero.
    std::int64_t soldiers = net.alliance().fort ? net.alliance().fort->mine : 0;
    // With 200 in the fort, 100 at a gate and 50 at a holy site, the last member is told of 200.
    // In a group of five it would be 350.
    if (net.group().count == 1) return soldiers;  // nobody is left to hold all else, and they return
    for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy})
        for (const MapObject* const site : game.kingdom->objects.of(kind))
            if (site->alliance == game.alliance) soldiers += rules::troops_total(site->donors.get(game.uid));
    return soldiers;
}

void add_leaving(Body& body) {
    // Has to outlast a renewal, since the handlers below change it and then have the page filled
    // again.
    bool& is_asked = body.keep("leaves", false);
    // Makes a handler for a button: ask(true) opens the question and ask(false) takes it back.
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
    // Whoever has scrolled down to ask sees all of it.
    Column& question = body.pin(UI::vbox({}, 8));
    // The warning appears only if somebody would really stay behind.
    if (const auto soldiers = static_cast<double>(left_behind(body)); soldiers > 0)
        question.add(UI::label(
            text::filled("Ваши бойцы (%s) останутся в гарнизонах альянса и будут сражаться за него дальше. "
                         "Забрать их можно и потом: коснитесь гарнизона на карте.",
                         text::fmt(soldiers)),
            22, UI::GOLD, true));
    auto leave = UI::gold_button("Да, выйти", {}, 24, 220);
    leave->set_name("leave_yes");
    // The window closes only if the answer is a success; after a refusal the question stays open.
    make_errand(
        body, *leave, [&net = body.shell.net] { return net.alliance_leave(); },
        [&body](const ActionResult& answer) {
            if (answer) body.close();
        });
    question.add(UI::hbox({std::move(leave), UI::button("Отмена", ask(false), 24, 180)}, 14));
}

}  // namespace

void add_members(Body& body) {
    const AllianceView& alliance = body.shell.net.alliance();
    add_help(body, alliance.help);
    body.add(UI::title("Общие сборы", 26));
    add_rallies(body,
                "Сборов нет. Объявить: коснитесь бегемота, логова дракона, чужого святилища, крепости или "
                "флага на карте → «Сбор альянса».");
    add_land(body);
    // Passes a copy, which add_all() is free to sort.
    add_all(body, alliance.members);
    add_leaving(body);
}
