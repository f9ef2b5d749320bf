#include "game/progress/stats.h"

void PlayerStats::write_other(json::Keys& keys) const {
    for (const auto& [counter, value] : counters) keys(counter.text(), value);
}

bool PlayerStats::read_other(json::Reader& in, std::string_view key) {
    if (in.kind() != json::Reader::Kind::number) return in.skip();
    return json::read(in, counters[Id(key)]);
}
