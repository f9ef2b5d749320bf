/*
 * Reads a card value from one number or from two, and instantiates the skill table's reader.
 */
#include "content/skills.h"

bool CardValue::read_json(json::Reader& in) {
    if (in.kind() == json::Reader::Kind::list) {
        // A tuple of references, so reading the pair fills both members directly.
        auto both = std::tie(first, last);
        return json::read(in, both);
    }
    if (!json::read(in, first)) return false;
    // Equal ends make at() give the same value at every level.
    last = first;
    return true;
}

template bool json::read(json::Reader&, SkillTable&);
