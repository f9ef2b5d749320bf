#include "screens/hud/rookie_button.h"

#include "base/format.h"
#include "content/game.h"
#include "game/heroes/heroes.h"
#include "game/progress/day.h"
#include "game/progress/rookie.h"
#include "kit/ui.h"
#include "screens/shell/outlook.h"
#include "screens/windows/season/list.h"

namespace {

constexpr double SIZE = 96, WIDTH = 112, TOP = 76;

}  // namespace

RookieButton::RookieButton(Control& root, Shell& shell) : shell(shell), box(root.add<Column>(-6)) {
    box.set_name("rookie_btn");
    box.set_content_align(Align::BEGIN);
    box.set_halo(true);
    box.set_visible(false);
    box.on_tap = [&shell] { shell.windows.open(window::rookie, 0); };

    face = &box.add(UI::spacer(SIZE, SIZE));
    face->set_align(Align::CENTER, Align::BEGIN);
    dot = &face->add(UI::image(UI::tex("assets/sprites/ui/dot.png"), {34, 34}));
    dot->set_position({70, -2});
    count = &dot->add(UI::outlined("", 18, WHITE));
    count->set_min_size({34, 32});
    count->set_text_align(Align::CENTER, Align::CENTER);
    const auto add_line = [this](const char* text, double size) {
        Label& line = box.add(UI::outlined(text, size, Colour::hex("fff1cf")));
        line.set_text_align(Align::CENTER, Align::CENTER);
        return &line;
    };
    add_line("Новичок", 18);
    time = add_line("", 17);
}

void RookieButton::refresh(bool has_room, double from_right) {
    if (std::exchange(placed, from_right) != from_right)
        box.place(Control::TOP_RIGHT, {-from_right - WIDTH, TOP, -from_right, TOP});
    const GameState& game = shell.game;
    const auto days = static_cast<int>(data().game.rookie_path.days.size());
    box.set_visible(has_room && rules::account_day(game) <= days && shell.outlook.is_calm());
    if (!box.visible()) return;
    time->set_text(text::fmt_time(static_cast<double>(game.created_at + days * DAY_S) - game.sys_time()));
    const int ready = rules::rookie_ready(game);
    dot->set_visible(ready > 0);
    count->set_text(std::to_string(ready));
    show_face();
}

void RookieButton::show_face() {
    const HeroId hero = rules::rookie_hero(shell.game);
    if (std::exchange(shown, hero) == hero) return;
    while (face->children().size() > 1) face->children().front()->remove();
    std::unique_ptr<Control> picture;
    if (hero.empty())
        picture = UI::image(UI::icon_tex("chest_gold"), {SIZE, SIZE});
    else
        picture = UI::portrait(UI::face_tex(hero.text(), Texture::When::LATER), SIZE);
    face->add(std::move(picture)).move_to(0);
}
