#include "witness/differences.h"

#include <algorithm>

#include "base/clock.h"
#include "base/json_reader.h"

namespace {

/// A text's values by their places.
using Values = std::map<std::string, std::string>;

bool spread(json::Reader& in, const std::string& place, Values& values) {
    using Kind = json::Reader::Kind;
    const Kind kind = in.kind();
    if (kind == Kind::object)
        return in.object(
            [&](std::string_view key) { return spread(in, place + "." + std::string(key), values); });
    if (kind != Kind::list) return in.raw(values[place]);
    int number = 0;
    return in.list([&] { return spread(in, place + "[" + std::to_string(number++) + "]", values); });
}

Values values_of(const std::string& text, const std::string& name) {
    Values values;
    json::Reader in(text, {.form = Form::wire});
    spread(in, name, values);
    return values;
}

bool is_played_by_each(std::string_view place) {
    const auto fight = place.find("].fight.");
    return fight != place.npos && !place.substr(fight).starts_with("].fight.target") &&
           !place.substr(fight).starts_with("].fight.end");
}

}  // namespace

Differences differences(const std::string& client, const std::string& kingdom, const std::string& name) {
    Differences found;
    for (auto& [place, value] : values_of(client, name)) found[place].client = value;
    for (auto& [place, value] : values_of(kingdom, name)) found[place].kingdom = value;
    std::erase_if(found, [](const auto& each) {
        return each.second.client == each.second.kingdom || is_played_by_each(each.first);
    });
    return found;
}

Differences differences(const SaveState& client, const SaveState& kingdom) {
    Differences found;
    const auto compare = [&](const auto& field) {
        // The second up to which each has played differs by nature.
        if (!field.traits.in(Form::wire) || field.key == "saved_at" || field.key == "last_seen") return;
        const std::string mine = json::text(std::invoke(field.member, client), Form::wire),
                          theirs = json::text(std::invoke(field.member, kingdom), Form::wire);
        if (mine != theirs) found.merge(differences(mine, theirs, std::string(field.key)));
    };
    SaveState::fields.apply([&](const auto&... fields) { (compare(fields), ...); });
    return found;
}

Differences LastingDifferences::follow(Differences now, double late) {
    const double time = clocks::steady();
    std::map<std::string, Since> since;
    Differences lasting;
    for (auto& [place, values] : now) {
        const auto before = since_.find(place);
        const bool is_as_before = before != since_.end() && before->second.values == values;
        const double at = is_as_before ? before->second.at : time;
        if (time - at >= late && told_.insert(place + values.client + '/' + values.kingdom).second)
            lasting[place] = values;
        since[place] = {std::move(values), at};
    }
    since_ = std::move(since);
    return lasting;
}
