#include "base/format.h"
#include "content/game.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/site_buttons.h"
#include "screens/windows/army/list.h"

namespace {

/// Its holders read in their log that somebody gathers against them.
bool is_warned(ObjectKind kind) {
    return kind == ObjectKind::afort || kind == ObjectKind::flag || kind == ObjectKind::shrine;
}

}  // namespace

void rally_window(Body& body, Id target) {
    body.set_title("Сбор альянса");
    body.set_compact({1180, 0});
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
