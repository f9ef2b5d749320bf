/*
 * Compares and patches JSON objects one level deep. Both sides are split into keys and raw value
 * texts, which are compared as text, so a nested object that differs anywhere, even in its blanks,
 * travels whole. A removed key travels as a literal null, which the merge takes as an order to
 * delete.
 */
#include "base/json_changes.h"

#include <algorithm>

namespace {

/// Of a record's members the keys, and their values as they stand.
using Members = std::vector<std::pair<std::string, std::string>>;

Members members_of(std::string_view text) {
    Members members;
    json::Reader in(text, {.form = Form::wire});
    // The pair takes its copy of the key before the value is read, since reading the next text may
    // end the key's view.
    in.object([&](std::string_view key) { return in.raw(members.emplace_back(key, "").second); });
    return members;
}

std::string* value_of(Members& members, const std::string& key) {
    const auto member = std::ranges::find(members, key, &Members::value_type::first);
    return member == members.end() ? nullptr : &member->second;
}

std::string written(const Members& members) {
    std::string text = "{";
    for (const auto& [key, value] : members) {
        if (text.size() > 1) text += ',';
        text += json::text(key) + ':' + value;
    }
    return text + '}';
}

}  // namespace

std::string json::changes(std::string_view before, std::string_view now) {
    Members old = members_of(before), members = members_of(now), news;
    for (const auto& [key, value] : members)
        if (const std::string* const known = value_of(old, key); !known || *known != value)
            news.emplace_back(key, value);
    for (const auto& [key, value] : old)
        if (!value_of(members, key)) news.emplace_back(key, "null");
    return written(news);
}

std::string json::changed(std::string_view before, std::string_view news) {
    Members members = members_of(before);
    for (auto& [key, value] : members_of(news))
        if (std::string* const known = value_of(members, key))
            *known = std::move(value);
        else
            members.emplace_back(key, std::move(value));
    // From {"a":1,"b":2} and {"b":null,"c":3} comes {"a":1,"c":3}. A null that already stood in
    // `before` is dropped too.
    std::erase_if(members, [](const auto& member) { return member.second == "null"; });
    return written(members);
}
