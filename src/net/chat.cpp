#include "net/chat.h"

#include <algorithm>
#include <ctime>

#include "base/text.h"

std::int64_t ChatMessage::sent_at() const {
    std::tm date{};
    const char* const rest = strptime(time.c_str(), "%Y-%m-%dT%H:%M:%S", &date);
    return rest ? std::max<std::int64_t>(0, timegm(&date)) : 0;
}

std::string chat_line(std::string_view typed) { return text::one_line(typed, LONGEST_CHAT_LINE); }
