#include "base/format.h"
#include "content/heroes.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "game/march/status.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/shell/guide.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/card_places.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/parts.h"

namespace {

std::string name_and_size(const GameState& game, const March& march) {
    return text::filled("%s · %s", hero_word(march.hero, "Отряд"),
                        text::fmt(static_cast<double>(rules::soldiers_now(game, march))));
}

std::string place_and_size(const GameState& game, const March& march) {
    const Vec2 at = rules::shown_pos(game, march);
    return text::filled("Клетка %d, %d · бойцов %s", static_cast<int>(at.x), static_cast<int>(at.y),
                        text::fmt(static_cast<double>(rules::soldiers_now(game, march))));
}

/// The card goes by itself when one of its buttons is pressed.
std::unique_ptr<Button> order(Body& body, std::unique_ptr<Button> made, Callback<Call()> give) {
    made->on_press = [&shell = body.shell, give = std::move(give)] {
        const Call given = give();
        if (given)
            shell.map.deselect();
        else
            shell.toasts.show(given.text);
    };
    return made;
}

/// One that gathers is only called home when the player says so once more.
std::unique_ptr<Button> home_button(Body& body, Id march) {
    auto made = UI::yellow_button("Домой", {}, 24, 200);
    made->on_press = [&shell = body.shell, &button = *made, march] {
        const Vec2 at = button.on_canvas().center();
        shell.windows.close();
        shell.guide.recall({march}, at, false, [&map = shell.map] { map.deselect(); });
    };
    return made;
}

std::unique_ptr<Row> buttons(Body& body, const March& march) {
    GameState& game = body.game;
    const Id id = march.id;
    auto row = UI::hbox({}, 14);
    const auto retreat = [&] {
        return order(body, UI::red_button("Отступить", {}, 24, 200),
                     [&game, id] { return action::retreat(game, id); });
    };
    if (march.phase == MarchPhase::fight || march.phase == MarchPhase::fight_join) {
        row->add(retreat()).set_name("retreat");
        return row;
    }
    if (rules::can_halt(march))
        row->add(order(body, UI::red_button("Стоп", {}, 24, 160),
                       [&game, id] { return action::halt(game, id); }))
            .set_name("halt");
    if (march.kind == MarchKind::rally_go && march.phase == MarchPhase::out)
        row->add(order(body, UI::red_button("Отступить", {}, 24, 200),
                       [&game, id] { return action::recall(game, id); }))
            .set_name("retreat");
    else if (march.phase == MarchPhase::rally)
        row->add(UI::text_line(std::string(rules::RALLY_LOCKED), UI::DIM, 20));
    else if (march.phase != MarchPhase::back)
        row->add(home_button(body, id)).set_name("home");
    return row;
}

}  // namespace

void march_card_window(Body& body, Id id) {
    constexpr double LEAST_WIDTH = 720, PORTRAIT = 110;
    GameState& game = body.game;
    body.set_card({LEAST_WIDTH, [&map = body.shell.map, id](Vec2 card, Vec2 screen) {
                       return card_places::clear_of(map.march_vis(id), card, screen);
                   }});
    const March* const march = rules::march_by_id(game, id);
    if (!march) {
        body.add(UI::text_line("Отряд вернулся в город"));
        return;
    }
    auto words = UI::vbox({}, 4);
    if (const Hero* const hero = data().hero(march->hero)) words->add(UI::title(hero->name, 26));
    words->add(UI::march_line(game, id, &name_and_size, 22, UI::CREAM));
    words->add(UI::march_line(game, id, &rules::march_status_full, 22, UI::GOLD)).set_name("status");
    words->add(UI::march_line(game, id, &place_and_size, 20, UI::DIM));
    auto head = UI::hbox({}, 16);
    if (!march->hero.empty()) {
        const HeroRecord* const own = game.heroes.find(march->hero);
        head->add(UI::portrait(UI::face_tex(march->hero.text()), PORTRAIT, own ? own->level : 0));
    }
    head->add(UI::expand(std::move(words)));
    body.add(std::move(head));
    // Who is left, and that they can be led elsewhere, is told when it is over.
    if (rules::watched_second(game, *march)) return body.renew_at(game.sys_time() + 1);
    body.add(UI::army_lines(march->troops, game.race, 20));
    body.add(buttons(body, *march));
}
