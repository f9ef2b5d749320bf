/*
 * Moves one state into another, field by field as the form allows, and hands keys that begin with
 * "fog" to the fog's own reader.
 */
#include "game/save_state.h"

#include "game/march/fight.h"
#include "game/march/report_head.h"

template bool json::read(json::Reader&, SaveState&);

bool SaveState::read_other(json::Reader& in, std::string_view key) {
    return key.starts_with("fog") ? fog.read_key(in, key) : in.skip();
}

void SaveState::take(SaveState from, Form form) {
    const auto take_field = [&](const auto& f) {
        // Entries such as `saved_at` point to methods, so there is no member to assign.
        if constexpr (std::is_member_object_pointer_v<decltype(f.member)>)
            if (f.traits.in(form)) this->*f.member = std::move(from.*f.member);
    };
    SaveState::fields.apply([&](const auto&... f) { (take_field(f), ...); });
    if (STORED.in(form)) fog = std::move(from.fog);  // it has no field of its own, but several keys
}
