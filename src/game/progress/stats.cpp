#include "game/progress/stats.h"

void PlayerStats::write_other(json::Keys& keys) const {
    for (const auto& [counter, value] : counters) keys(name_of(counter), value);
}

bool PlayerStats::read_other(json::Reader& in, std::string_view key) {
    const auto counter = kind_named<Counter>(key);
    if (!counter || in.kind() != json::Reader::Kind::number) return in.skip();
    return json::read(in, counters[*counter]);
}
