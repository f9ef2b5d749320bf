#include "protocol/messages.h"

std::string_view message_kind(std::string_view text) {
    constexpr std::string_view START = "{\"t\":\"";
    if (text.starts_with(START)) {
        const auto end = text.find('"', START.size());
        return end == text.npos ? std::string_view{} : text.substr(START.size(), end - START.size());
    }
    // Others may put it elsewhere.
    json::Reader in(text, {.form = Form::wire, .foreign = true, .depth = 16});
    std::string_view kind;
    in.object([&](std::string_view key) {
        if (key != "t" || in.kind() != json::Reader::Kind::text) return in.skip();
        const char* const start = in.here() + 1;
        std::string_view value;
        if (!in.text(value)) return false;
        kind = {start, value.size()};
        return true;
    });
    return in.finish() ? std::string_view{} : kind;
}

std::string march_key(const OtherMarch& march) {
    return std::string(march.uid.text()) + ':' + std::string(march.id.text());
}

std::string fight_key(const FightView& fight) {
    return std::string(fight.uid.text()) + ':' + fight.target.text() + ':' +
           std::to_string(static_cast<std::int64_t>(fight.start));
}
