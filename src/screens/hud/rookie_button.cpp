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

constexpr double SIZE = 96;

}  // namespace

RookieButton::RookieButton(Control& root, Shell& shell) : shell_(shell), box_(root.add<Column>(-6)) {
    box_.set_name("rookie_btn");
    box_.set_content_align(Align::BEGIN);
    box_.set_halo(true);
    box_.set_visible(false);
    box_.on_tap = [&shell] { shell.windows.open(window::rookie, 0); };

    face_ = &box_.add(UI::spacer(SIZE, SIZE));
    face_->set_align(Align::CENTER, Align::BEGIN);
    dot_ = &face_->add(UI::image(UI::tex("assets/sprites/ui/dot.png"), {34, 34}));
    dot_->set_position({70, -2});
    count_ = &dot_->add(UI::outlined("", 18, WHITE));
    count_->set_min_size({34, 32});
    count_->set_text_align(Align::CENTER, Align::CENTER);
    const auto add_line = [this](const char* text, double size) {
        Label& line = box_.add(UI::outlined(text, size, Colour::hex("fff1cf")));
        line.set_text_align(Align::CENTER, Align::CENTER);
        return &line;
    };
    add_line("Новичок", 18);
    time_ = add_line("", 17);
}

void RookieButton::refresh(bool has_room, Vec2 corner) {
    if (std::exchange(placed_, corner) != corner)
        box_.place(Control::TOP_RIGHT, {-corner.x - WIDTH, corner.y, -corner.x, corner.y});
    const GameState& game = shell_.game;
    const auto days = static_cast<int>(data().game.rookie_path.days.size());
    box_.set_visible(has_room && rules::account_day(game) <= days && shell_.outlook.is_calm());
    if (!box_.visible()) return;
    time_->set_text(text::fmt_time(static_cast<double>(game.created_at + days * DAY_S) - game.sys_time()));
    const int ready = rules::rookie_ready(game);
    dot_->set_visible(ready > 0);
    count_->set_text(std::to_string(ready));
    show_face();
}

void RookieButton::show_face() {
    const HeroId hero = rules::rookie_hero(shell_.game);
    if (std::exchange(shown_, hero) == hero) return;
    while (face_->children().size() > 1) face_->children().front()->remove();
    std::unique_ptr<Control> picture;
    if (hero.empty())
        picture = UI::image(UI::icon_tex("chest_gold"), {SIZE, SIZE});
    else
        picture = UI::portrait(UI::face_tex(hero.text(), Texture::When::LATER), SIZE);
    face_->add(std::move(picture)).move_to(0);
}
