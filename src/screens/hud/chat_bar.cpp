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

ChatBar::ChatBar(Control& root, Shell& shell) : shell_(shell), bar_(&root.add<Panel>(hud_box(UI::EDGE))) {
    bar_->set_name("chat_bar");
    bar_->place(Control::BOTTOM_LEFT, PLACE);

    bar_->on_tap = [&shell](Vec2) { shell.chat.open(); };

    Row& row = bar_->add<Row>(14);
    Control& icon = row.add(UI::spacer(48, 48));
    icon.set_align(Align::BEGIN, Align::CENTER);
    icon.add(UI::image(UI::tex("assets/sprites/ui/m_chat.png"), {42, 42})).set_position({0, 4});
    badge_ = &icon.add<Panel>(UI::box(Colour::hex("d5362c"), WHITE, 13, 2, 0));
    badge_->set_min_size({30, 26});
    badge_->set_position({26, -8});
    badge_->set_input(Control::Input::IGNORE);
    count_ = &badge_->add(UI::label("", 15, WHITE));
    count_->set_text_align(Align::CENTER, Align::CENTER);

    Column& column = row.add<Column>(1);
    column.expand_width();
    column.set_align(Align::FILL, Align::CENTER);
    for (Label*& line : lines_) {
        line = &column.add(UI::label("", 17));
        line->set_fit(Label::Fit::CUT_AT_WORD);
        line->expand_width();
    }
    changed_ = shell.net.chat_changed.connect([this] { refresh(); });
}

void ChatBar::refresh() {
    bar_->set_visible(!shell_.game.is_offline());
    if (!bar_->visible()) return;
    const bool has_alliance = !shell_.game.alliance.empty();
    const auto shown =
        chat_lines(shell_.net.history(ChatRoom::world),
                   has_alliance ? shell_.net.history(ChatRoom::alliance) : std::span<const ChatMessage>());
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        lines_[i]->set_text(shown[i].text);
        lines_[i]->set_colour(shown[i].colour);
    }
    const std::string unread = unread_text(shell_.net.chat_notes.unread());
    badge_->set_visible(!unread.empty());
    count_->set_text(unread);
}

void ChatBar::keep_left_of(double edge) {
    Sides place = PLACE;
    place.right = std::min(place.right, edge - BESIDE_SECTIONS);
    bar_->place(Control::BOTTOM_LEFT, place);
}
