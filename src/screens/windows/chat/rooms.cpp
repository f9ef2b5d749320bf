/*
 * Fills a column with three tiles, two rooms and the letters, once in the constructor; after that
 * `refresh` rewrites their looks and texts in place from the game and the net. A press changes
 * nothing here: it hands the tile's room to `on_choose`, and the highlight moves when the chosen
 * room comes back through the public `refresh`. `make` adds its buttons to `column_`, so that
 * member has to be initialised before `tiles_`, and the order of the initialisers is the order on
 * the screen.
 */
#include "screens/windows/chat/rooms.h"

#include "engine/device.h"
#include "game/state.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/windows/chat/chat_sizes.h"
#include "screens/windows/chat/chat_text.h"

namespace {

constexpr double HEIGHT = 88;

Style look(bool chosen) {
    return chosen ? UI::box(Colour::hex("2c3f66", 0.95F), UI::GOLD, 12, 3, 12)
                  : UI::box(UI::NAVY_CARD, UI::EDGE.with_alpha(0.5F), 12, 2, 12);
}

// 99 stays "99" and 100 turns into "99+", so the text fits the small badge.
std::string badge_text(int unread) { return unread > 99 ? "99+" : std::to_string(unread); }

}  // namespace

ChatRoomList::ChatRoomList(Control& place, Shell& shell)
    : shell_(shell),
      column_(place.add<Column>(10)),
      tiles_{make(ChatRoom::world, "chat_world", "Королевство"),
             make(ChatRoom::alliance, "chat_alliance", "Альянс"), make({}, "chat_letters", "Личные")} {
    column_.set_min_size({chat_sizes::ROOMS, 0});
}

ChatRoomList::Tile ChatRoomList::make(std::optional<ChatRoom> room, const char* name, const char* caption) {
    Tile tile{.room = room, .button = &column_.add<Button>()};
    Button& button = *tile.button;
    button.set_name(name);
    button.set_min_size({chat_sizes::ROOMS, HEIGHT});
    button.set_style(look(false));
    // `on_choose` is read at the press, so the owner may set it after construction. The handler
    // keeps `this`: the list has to stay at its address while the button can be pressed.
    button.on_press = [this, room] { on_choose(room); };

    Column& words = button.add<Column>(4);
    words.set_input(Control::Input::IGNORE);
    words.place(Control::FULL, {14, 10, -14, -10});
    Row& head = words.add<Row>(8);
    tile.caption = &head.add(UI::expand(UI::label(caption, 24, UI::GOLD)));
    tile.time = &head.add(UI::label("", 16, UI::DIM));
    tile.beside_badge = &head.add(UI::spacer(16, 0));
    tile.last = &words.add(UI::label("", 18, UI::CREAM));
    tile.last->set_fit(Label::Fit::CUT);

    tile.badge = &button.add<Panel>(UI::box(Colour::hex("d5362c"), WHITE, 14, 2, 0));
    tile.badge->set_input(Control::Input::IGNORE);
    tile.badge->set_min_size({38, 28});
    // From -34 to 4 and from -6 to 22 makes 38 by 28, the minimum size above; the badge sticks out
    // of the corner a little.
    tile.badge->place(Control::TOP_RIGHT, {-34, -6, 4, 22});
    tile.count = &tile.badge->add(UI::label("", 15, WHITE));
    tile.count->set_text_align(Align::CENTER, Align::CENTER);
    return tile;
}

void ChatRoomList::refresh(std::optional<ChatRoom> chosen) {
    for (Tile& tile : tiles_) {
        // `exchange` stores the new state and gives back the old one, so a style is set on a
        // change alone. This relies on `make` giving the unchosen look to match `chosen = false`.
        if (std::exchange(tile.chosen, tile.room == chosen) != tile.chosen)
            tile.button->set_style(look(tile.chosen));
        refresh(tile);
    }
}

void ChatRoomList::refresh(Tile& tile) {
    const bool closed = tile.room == ChatRoom::alliance && shell_.game.alliance.empty();
    tile.button->set_enabled(!closed);
    tile.caption->set_colour(closed ? UI::DIM : UI::GOLD);
    // The letters have no room to dereference, and a closed alliance isn't asked about: both count
    // 0, which hides the badge and its spacer.
    const int unread = tile.room && !closed ? shell_.net.chat_notes.unread(*tile.room) : 0;
    tile.badge->set_visible(unread > 0);
    tile.beside_badge->set_visible(unread > 0);
    tile.count->set_text(badge_text(unread));

    std::string last = "Скоро — из профиля правителя", time;
    if (closed) {
        last = "Нет альянса";
    } else if (tile.room) {
        const auto history = shell_.net.history(*tile.room);
        last = history.empty() ? "Сообщений нет" : chat_text::summary(history.back());
        if (!history.empty())
            time = chat_text::time(history.back().sent_at(), shell_.game.now(), device().utc_offset);
    }
    tile.last->set_text(last);
    tile.time->set_text(time);
}
