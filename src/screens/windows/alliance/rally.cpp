#include "base/format.h"
#include "content/game.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/parts.h"
#include "screens/windows/alliance/site_buttons.h"
#include "screens/windows/army/list.h"

namespace {

/// Its holders read in their log that somebody gathers against them.
bool is_warned(ObjectKind kind) {
    return kind == ObjectKind::afort || kind == ObjectKind::flag || kind == ObjectKind::shrine;
}

/// Why armies of the player can't get there; "" when they can. The target stands on its leader's map.
const char* map_block(const Body& body, const AllianceView::Rally& rally) {
    const auto& allies = body.shell.net.alliance().members;
    const auto leader = std::ranges::find(allies, rally.leader, &AllianceView::Member::uid);
    if (leader == allies.end() || leader->map == body.game.map_id) return "";
    return leader->map == MapName::war ? "Этот сбор идёт на землях раздора — сначала перенесите туда город"
                                       : "Этот сбор идёт в родном королевстве — сначала верните город домой";
}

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
        [&windows = body.shell.windows, target = rally.boss,
         call = RallyCall{.joins = rally.id, .leader = rally.leader}] {
            windows.open_above(window::rally_march, target, call);
        },
        24, 240);
    join->set_name("rally_" + std::string(rally.id.text()));
    join->set_align(Align::END, Align::CENTER);
    UI::why(*join, map_block(body, rally));
    return UI::card(UI::hbox({std::move(words), std::move(join)}, 14));
}

}  // namespace

void rally_window(Body& body, Id target) {
    body.set_title("Сбор альянса");
    body.set_compact({1180, 0});
    body.renew_with(target);
    const MapObject* const object = rules::obj(body.game, target);
    if (!object) {
        body.add(UI::label("Здесь больше ничего нет.", 22, UI::CREAM, true));
        return;
    }
    body.add(UI::label(
        text::filled("Вы ведёте сбор на «%s». Союзники видят его в окне альянса и приходят своими отрядами к "
                     "вашему городу; в срок все, кто успел, идут вместе. Бой считает сервер: у каждого свой "
                     "герой, свои потери и своя доля награды.%s",
                     rules::obj_name(*object),
                     is_warned(object->kind)
                         ? " Альянс-хозяин узнает о сборе из журнала войны и успеет укрепить гарнизон."
                         : ""),
        22, UI::CREAM, true));
    body.add(UI::title("Сколько ждать союзников:", 26));
    Row& waits = body.add(UI::hbox({}, 12));
    for (const int wait_s : data().game.kingdom.rally_wait_s)
        waits
            .add(UI::gold_button(
                text::fmt_time(wait_s),
                [&windows = body.shell.windows, target, wait_s] {
                    windows.open(window::rally_march, target, RallyCall{.wait_s = wait_s});
                },
                26, 220))
            .set_name("wait_" + std::to_string(wait_s));
}

std::unique_ptr<Button> rally_button(Body& body, Id target, const char* caption) {
    auto button = UI::yellow_button(
        caption, [&windows = body.shell.windows, target] { windows.open(window::rally, target); }, 26, 260);
    button->set_name("rally");
    return button;
}

void add_rallies(Body& body, const char* none) {
    const std::vector<AllianceView::Rally>& rallies = body.shell.net.alliance().rallies;
    for (const AllianceView::Rally& rally : rallies) body.add(rally_card(body, rally));
    if (rallies.empty()) body.add(UI::label(none, 22, UI::DIM, true));
}
