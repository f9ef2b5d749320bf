/*
 * Reads the keys that name a resource or a kind of object, and compiles the reader of
 * `WorldTable`.
 */
#include "content/world.h"

bool CampReward::read_other(json::Reader& in, std::string_view key) {
    if (key == "speedup_min") {
        // The key's presence is what counts; its number is skipped.
        speedup = true;
        return in.skip();
    }
    Resource kind{};
    return json::from_text(in, key, kind) && json::read(in, res[kind]);
}

bool Footprint::read_other(json::Reader& in, std::string_view key) {
    ObjectKind kind{};
    return json::from_text(in, key, kind) && json::read(in, half[kind]);
}

template bool json::read(json::Reader&, WorldTable&);
