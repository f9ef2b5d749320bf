#include "net/chat_notes.h"

#include <algorithm>

namespace {

constexpr std::int64_t WAITS = 8;
/// By how much the backend's clock may be behind the kingdom's.
constexpr std::int64_t SKEW = 120;
constexpr std::size_t MOST_KNOWN = 300;

}  // namespace

void ChatNotes::read_along(std::optional<ChatRoom> room) {
    reads_ = room;
    if (room) unread_[static_cast<std::size_t>(*room)] = 0;
}

void ChatNotes::pass(std::int64_t now) {
    for (Sent& line : sent_)
        if (now - line.last > WAITS) line.failed = true;
}

void ChatNotes::said(ChatRoom room, const std::string& text, std::int64_t now) {
    const auto again = std::ranges::find_if(
        sent_, [&](const Sent& line) { return line.failed && line.room == room && line.text == text; });
    if (again == sent_.end()) {
        sent_.push_back({++last_number_, room, text, now, now});
    } else {
        again->last = now;
        again->failed = false;
    }
}

void ChatNotes::heard(ChatRoom room, const ChatMessage& line) {
    if (!line.mine) {
        if (reads_ != room) ++unread_[static_cast<std::size_t>(room)];
        return;
    }
    know(line);
    const auto own = std::ranges::find_if(
        sent_, [&](const Sent& sent) { return sent.room == room && sent.text == line.text; });
    if (own != sent_.end()) sent_.erase(own);
}

void ChatNotes::loaded(ChatRoom room, std::span<const ChatMessage> lines) {
    for (const ChatMessage& line : lines) {
        if (!line.mine || is_known(line)) continue;
        know(line);
        const std::int64_t time = line.sent_at();
        const auto own = std::ranges::find_if(sent_, [&](const Sent& sent) {
            return sent.room == room && sent.text == line.text && (time == 0 || time >= sent.first - SKEW);
        });
        if (own != sent_.end()) sent_.erase(own);
    }
}

void ChatNotes::forget(ChatRoom room) {
    unread_[static_cast<std::size_t>(room)] = 0;
    std::erase_if(sent_, [room](const Sent& line) { return line.room == room; });
}

void ChatNotes::clear() {
    unread_ = {};
    sent_.clear();
    known_.clear();
}

bool ChatNotes::is_known(const ChatMessage& line) const {
    return std::ranges::find(known_, line.id) != known_.end();
}

void ChatNotes::know(const ChatMessage& line) {
    known_.push_back(line.id);
    if (known_.size() > MOST_KNOWN) known_.pop_front();
}
