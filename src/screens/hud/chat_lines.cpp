#include "screens/hud/chat_lines.h"

#include <algorithm>
#include <vector>

#include "base/text.h"
#include "kit/palette.h"
#include "screens/windows/chat/chat_text.h"

namespace {

constexpr std::size_t LINES = 3;

struct Newest {
    const ChatMessage* message;
    ChatRoom room;
};

void add_last(std::vector<Newest>& to, std::span<const ChatMessage> messages, ChatRoom room) {
    for (std::size_t i = messages.size() - std::min(messages.size(), LINES); i < messages.size(); ++i)
        if (!text::trim(messages[i].text).empty()) to.push_back({&messages[i], room});
}

ChatLine line(const Newest& newest) {
    const ChatMessage& message = *newest.message;
    const bool ours = newest.room == ChatRoom::alliance;
    return {(ours ? "[Альянс] " : "[Королевство] ") + chat_text::summary(message),
            ours ? Colour::hex("f3b6d6") : UI::CREAM};
}

}  // namespace

std::array<ChatLine, 3> chat_lines(std::span<const ChatMessage> world,
                                   std::span<const ChatMessage> alliance) {
    std::vector<Newest> newest;
    add_last(newest, alliance, ChatRoom::alliance);
    add_last(newest, world, ChatRoom::world);
    std::ranges::stable_sort(newest, {},
                             [](const Newest& one) -> const std::string& { return one.message->time; });
    if (newest.size() > LINES) newest.erase(newest.begin(), newest.end() - LINES);

    std::array<ChatLine, LINES> lines;
    if (newest.empty()) lines.back() = {"Чат королевства — коснитесь, чтобы написать", UI::DIM};
    for (std::size_t i = 0; i < newest.size(); ++i) lines[LINES - newest.size() + i] = line(newest[i]);
    return lines;
}

std::string unread_text(int count) {
    constexpr int MOST = 99;
    return count <= 0 ? "" : count > MOST ? std::to_string(MOST) + "+" : std::to_string(count);
}
