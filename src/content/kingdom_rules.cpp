#include "content/kingdom_rules.h"

bool KingdomRules::read_other(json::Reader& in, std::string_view key) {
    const Id name(key);
    return armies.contains(name) ? in.refuse_again(key) : json::read(in, armies[name]);
}

const Army* KingdomRules::army(Id name) const {
    if (name == "flag_guard"_id) return &flag_guard;
    if (name == "fort_guard"_id) return &fort_guard;
    return armies.find(name);
}

template bool json::read(json::Reader&, KingdomRules&);
