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
    : shell_(shell),
      area_(place.add<ScrollArea>()),
      lines_(content(area_)),
      sent_(lines_.parent()->add<Column>(GAP)),
      remark_(lines_.parent()->add(UI::label("", 22, UI::DIM, true))),
      jump_(place.add(UI::button(
          "", [this] { to_bottom(); }, 20))) {
    area_.set_name("chat_feed");
    area_.expand_width();
    area_.expand_height();
    remark_.set_text_align(Align::CENTER, Align::BEGIN);
    jump_.set_name("chat_jump");
    jump_.set_align(Align::CENTER, Align::FILL);
    jump_.set_visible(false);
}

std::span<const ChatMessage> ChatFeed::history() const {
    if (!room_ || (room_ == ChatRoom::alliance && shell_.game.alliance.empty())) return {};
    return shell_.net.history(*room_);
}

std::string ChatFeed::note() const {
    if (!room_) return "Личные сообщения скоро: написать правителю можно будет из его профиля.";
    if (room_ == ChatRoom::alliance && shell_.game.alliance.empty())
        return "Вступите в альянс — здесь появится его чат.";
    return history().empty() ? "Сообщений пока нет — напишите первым." : "";
}

void ChatFeed::show(std::optional<ChatRoom> new_room, double widest_bubble) {
    room_ = new_room;
    widest_ = widest_bubble;
    begin_anew();
    refresh();
    show_sent();
    to_bottom();
}

void ChatFeed::begin_anew() {
    lines_.clear();
    keys_.clear();
    add_new(std::min(A_FRAME, history().size()));
    to_bottom();
}

void ChatFeed::refresh() {
    const std::string words = note();
    remark_.set_text(words);
    remark_.set_visible(!words.empty());

    const auto all = history();
    const auto fresh = chat_text::added(keys_, all);
    if (!fresh) return begin_anew();
    if (keys_.size() + *fresh > all.size()) drop_oldest(keys_.size() + *fresh - all.size());
    if (*fresh == 0) return;
    const bool follows = at_bottom() || std::ranges::any_of(all.last(*fresh), [](const ChatMessage& line) {
                             return line.mine;
                         });
    add_new(*fresh);
    if (follows) return to_bottom();
    below_ += static_cast<int>(*fresh);
    jump_.set_text(chat_text::below(below_));
    jump_.set_visible(true);
}

void ChatFeed::add_new(std::size_t count) {
    for (const ChatMessage& line : history().last(count)) {
        lines_.add(bubbles::line(line, widest_, shell_.game.now()));
        keys_.push_back(chat_text::key(line));
    }
}

void ChatFeed::add_older() {
    const auto all = history();
    if (keys_.size() >= all.size()) return;
    const auto older = all.first(all.size() - keys_.size());
    const auto next = older.last(std::min(A_FRAME, older.size()));
    hold_place([&] {
        for (std::size_t i = next.size(); i-- > 0;) {
            lines_.add(bubbles::line(next[i], widest_, shell_.game.now())).move_to(0);
            keys_.insert(keys_.begin(), chat_text::key(next[i]));
        }
    });
}

void ChatFeed::drop_oldest(std::size_t count) {
    hold_place([&] {
        for (std::size_t i = 0; i < count; ++i) lines_.children().front()->remove();
        keys_.erase(keys_.begin(), keys_.begin() + static_cast<std::ptrdiff_t>(count));
    });
}

/// What the reader sees stays where it is, while something changes above it.
template <class Change>
void ChatFeed::hold_place(const Change& change) {
    const double from_bottom = area_.max_offset() - area_.offset();
    change();
    area_.set_offset(area_.max_offset() - from_bottom);
}

void ChatFeed::show_sent() {
    std::vector<ChatNotes::Sent> here;
    for (const ChatNotes::Sent& line : shell_.net.chat_notes.sent())
        if (line.room == room_) here.push_back(line);
    const auto same = [](const ChatNotes::Sent& a, const ChatNotes::Sent& b) {
        return a.number == b.number && a.failed == b.failed;
    };
    if (std::ranges::equal(here, shown_sent_, same)) return;
    const bool follows = at_bottom();
    sent_.clear();
    for (const ChatNotes::Sent& line : here) sent_.add(bubbles::sent(line, widest_, shell_));
    sent_.set_visible(!here.empty());
    shown_sent_ = std::move(here);
    if (follows) to_bottom();
}

void ChatFeed::pass() {
    show_sent();
    add_older();
    if (below_ > 0 && at_bottom()) to_bottom();
}

bool ChatFeed::at_bottom() const { return area_.offset() >= area_.max_offset() - NEAR_BOTTOM; }

void ChatFeed::to_bottom() {
    below_ = 0;
    jump_.set_visible(false);
    area_.stop_gliding();
    area_.set_offset(area_.max_offset());
}
