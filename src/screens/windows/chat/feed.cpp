#include "screens/windows/chat/feed.h"

#include <algorithm>

#include "game/state.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/windows/chat/bubbles.h"
#include "screens/windows/chat/chat_sizes.h"
#include "screens/windows/chat/chat_text.h"

namespace {

constexpr std::size_t A_FRAME = 8;  ///< so many bubbles are made in one
constexpr double GAP = 12, NEAR_BOTTOM = 24;

Column& content(ScrollArea& area) {
    return area.add<Margins>(Sides{0, 0, chat_sizes::BAR, 0}).add<Column>(GAP).add<Column>(GAP);
}

}  // namespace

ChatFeed::ChatFeed(Column& place, Shell& shell)
    : shell(shell),
      area(place.add<ScrollArea>()),
      lines(content(area)),
      sent(lines.parent()->add<Column>(GAP)),
      remark(lines.parent()->add(UI::label("", 22, UI::DIM, true))),
      jump(place.add(UI::button(
          "", [this] { to_bottom(); }, 20))) {
    area.set_name("chat_feed");
    area.expand_width();
    area.expand_height();
    remark.set_text_align(Align::CENTER, Align::BEGIN);
    jump.set_name("chat_jump");
    jump.set_align(Align::CENTER, Align::FILL);
    jump.set_visible(false);
}

std::span<const ChatMessage> ChatFeed::history() const {
    if (!room || (room == ChatRoom::alliance && shell.game.alliance.empty())) return {};
    return shell.net.history(*room);
}

std::string ChatFeed::note() const {
    if (!room) return "Личные сообщения скоро: написать правителю можно будет из его профиля.";
    if (room == ChatRoom::alliance && shell.game.alliance.empty())
        return "Вступите в альянс — здесь появится его чат.";
    return history().empty() ? "Сообщений пока нет — напишите первым." : "";
}

void ChatFeed::show(std::optional<ChatRoom> new_room, double widest_bubble) {
    room = new_room;
    widest = widest_bubble;
    begin_anew();
    refresh();
    show_sent();
    to_bottom();
}

void ChatFeed::begin_anew() {
    lines.clear();
    keys.clear();
    add_new(std::min(A_FRAME, history().size()));
    to_bottom();
}

void ChatFeed::refresh() {
    const std::string words = note();
    remark.set_text(words);
    remark.set_visible(!words.empty());

    const auto all = history();
    const auto fresh = chat_text::added(keys, all);
    if (!fresh) return begin_anew();
    if (keys.size() + *fresh > all.size()) drop_oldest(keys.size() + *fresh - all.size());
    if (*fresh == 0) return;
    const bool follows = at_bottom() || std::ranges::any_of(all.last(*fresh), [](const ChatMessage& line) {
                             return line.mine;
                         });
    add_new(*fresh);
    if (follows) return to_bottom();
    below += static_cast<int>(*fresh);
    jump.set_text(chat_text::below(below));
    jump.set_visible(true);
}

void ChatFeed::add_new(std::size_t count) {
    for (const ChatMessage& line : history().last(count)) {
        lines.add(bubbles::line(line, widest, shell.game.now()));
        keys.push_back(chat_text::key(line));
    }
}

void ChatFeed::add_older() {
    const auto all = history();
    if (keys.size() >= all.size()) return;
    const auto older = all.first(all.size() - keys.size());
    const auto next = older.last(std::min(A_FRAME, older.size()));
    hold_place([&] {
        for (std::size_t i = next.size(); i-- > 0;) {
            lines.add(bubbles::line(next[i], widest, shell.game.now())).move_to(0);
            keys.insert(keys.begin(), chat_text::key(next[i]));
        }
    });
}

void ChatFeed::drop_oldest(std::size_t count) {
    hold_place([&] {
        for (std::size_t i = 0; i < count; ++i) lines.children().front()->remove();
        keys.erase(keys.begin(), keys.begin() + static_cast<std::ptrdiff_t>(count));
    });
}

/// What the reader sees stays where it is, while something changes above it.
template <class Change>
void ChatFeed::hold_place(const Change& change) {
    const double from_bottom = area.max_offset() - area.offset();
    change();
    area.set_offset(area.max_offset() - from_bottom);
}

void ChatFeed::show_sent() {
    std::vector<ChatNotes::Sent> here;
    for (const ChatNotes::Sent& line : shell.net.chat_notes.sent())
        if (line.room == room) here.push_back(line);
    const auto same = [](const ChatNotes::Sent& a, const ChatNotes::Sent& b) {
        return a.number == b.number && a.failed == b.failed;
    };
    if (std::ranges::equal(here, shown_sent, same)) return;
    const bool follows = at_bottom();
    sent.clear();
    for (const ChatNotes::Sent& line : here) sent.add(bubbles::sent(line, widest, shell));
    sent.set_visible(!here.empty());
    shown_sent = std::move(here);
    if (follows) to_bottom();
}

void ChatFeed::pass() {
    show_sent();
    add_older();
    if (below > 0 && at_bottom()) to_bottom();
}

bool ChatFeed::at_bottom() const { return area.offset() >= area.max_offset() - NEAR_BOTTOM; }

void ChatFeed::to_bottom() {
    below = 0;
    jump.set_visible(false);
    area.stop_gliding();
    area.set_offset(area.max_offset());
}
