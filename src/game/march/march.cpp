/*
 * Converts a march's target to and from its single text form, and holds the JSON code for `March`.
 */
#include "game/march/march.h"

#include "game/march/fight.h"

// Instantiated here, where `Fight` is included; march.h only declares it.
template bool json::read(json::Reader&, March&);
template void json::write(json::Writer&, const March&);

std::string MarchTarget::text() const {
    if (!is_march()) return std::string(object.text());
    return "pm:" + std::string(uid.text()) + ':' + std::string(march.text());
}

bool MarchTarget::read_json(json::Reader& in) {
    std::string_view words;
    if (!in.text(words)) return false;
    *this = {};
    if (words.empty()) return true;
    if (!words.starts_with("pm:")) return json::from_text(in, words, object);
    words.remove_prefix(3);
    // The last colon divides, so a player's id may contain colons but a march's may not.
    const std::size_t colon = words.rfind(':');
    if (colon == words.npos) return in.refuse("здесь нужны игрок и его отряд");
    return json::from_text(in, words.substr(0, colon), uid) &&
           json::from_text(in, words.substr(colon + 1), march);
}
