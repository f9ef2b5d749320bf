#include "screens/windows/chat/chat_text.h"

#include <fmt/chrono.h>

#include <algorithm>

#include "base/format.h"
#include "screens/windows/chat/chat_sizes.h"

std::string chat_text::sender(const ChatMessage& line) {
    if (!line.ruler.empty()) return line.ruler;
    if (!line.name.empty()) return line.name;
    return line.mine ? "Вы" : "Правитель";
}

std::string chat_text::summary(const ChatMessage& line) {
    return line.system ? line.text : sender(line) + ": " + line.text;
}

std::string chat_text::time(std::int64_t sent_at, std::int64_t now, int utc_offset) {
    constexpr std::int64_t DAY = 86'400;
    if (sent_at <= 0) return "";
    const std::int64_t here = sent_at + utc_offset;
    const std::tm date = fmt::gmtime(static_cast<std::time_t>(here));
    return here / DAY == (now + utc_offset) / DAY ? fmt::format("{:%H:%M}", date)
                                                  : fmt::format("{:%d.%m %H:%M}", date);
}

std::string chat_text::below(int lines) {
    return text::filled("↓ %d %s", lines, lines == 1 ? "новое" : "новых");
}

double chat_text::widest_bubble(double screen, double inset) {
    using namespace chat_sizes;
    const double feed = panel_width(screen) - 2 * MARGIN - inset - ROOMS - BESIDE_ROOMS - BAR;
    return std::max(320.0, 0.9 * feed);
}

std::string chat_text::key(const ChatMessage& line) {
    return line.id.empty() ? line.time + "|" + line.text : line.id;
}

std::optional<std::size_t> chat_text::added(std::span<const std::string> shown,
                                            std::span<const ChatMessage> history) {
    if (shown.empty() && history.empty()) return 0;
    for (std::size_t added = 0; added < history.size(); ++added) {
        const auto before = history.first(history.size() - added);
        const std::size_t common = std::min(before.size(), shown.size());
        if (common > 0 && std::ranges::equal(shown.last(common), before.last(common), {}, {}, &key))
            return added;
    }
    return std::nullopt;
}
