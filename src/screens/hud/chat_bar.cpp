#include "screens/hud/chat_bar.h"

#include "game/state.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/hud/chat_lines.h"
#include "screens/hud/plaque.h"
#include "screens/windows/chat/chat_panel.h"

namespace {

constexpr Sides PLACE{156, -98, 776, -10};  ///< from the lower left corner
constexpr double BESIDE_SECTIONS = 8;

}  // namespace

ChatBar::ChatBar(Control& root, Shell& shell) : shell(shell), bar(&root.add<Panel>(hud_box(UI::EDGE))) {
    bar->set_name("chat_bar");
    bar->place(Control::BOTTOM_LEFT, PLACE);

    bar->on_tap = [&shell](Vec2) { shell.chat.open(); };

    Row& row = bar->add<Row>(14);
    Control& icon = row.add(UI::spacer(48, 48));
    icon.set_align(Align::BEGIN, Align::CENTER);
    icon.add(UI::image(UI::tex("assets/sprites/ui/m_chat.png"), {42, 42})).set_position({0, 4});
    badge = &icon.add<Panel>(UI::box(Colour::hex("d5362c"), WHITE, 13, 2, 0));
    badge->set_min_size({30, 26});
    badge->set_position({26, -8});
    badge->set_input(Control::Input::IGNORE);
    count = &badge->add(UI::label("", 15, WHITE));
    count->set_text_align(Align::CENTER, Align::CENTER);

    Column& column = row.add<Column>(1);
    column.expand_width();
    column.set_align(Align::FILL, Align::CENTER);
    for (Label*& line : lines) {
        line = &column.add(UI::label("", 17));
        line->set_fit(Label::Fit::CUT_AT_WORD);
        line->expand_width();
    }
    changed = shell.net.chat_changed.connect([this] { refresh(); });
}

void ChatBar::refresh() {
    bar->set_visible(!shell.game.is_offline());
    if (!bar->visible()) return;
    const bool has_alliance = !shell.game.alliance.empty();
    const auto shown =
        chat_lines(shell.net.history(ChatRoom::world),
                   has_alliance ? shell.net.history(ChatRoom::alliance) : std::span<const ChatMessage>());
    for (std::size_t i = 0; i < lines.size(); ++i) {
        lines[i]->set_text(shown[i].text);
        lines[i]->set_colour(shown[i].colour);
    }
    const std::string unread = unread_text(shell.net.chat_notes.unread());
    badge->set_visible(!unread.empty());
    count->set_text(unread);
}

void ChatBar::keep_left_of(double edge) {
    Sides place = PLACE;
    place.right = std::min(place.right, edge - BESIDE_SECTIONS);
    bar->place(Control::BOTTOM_LEFT, place);
}
