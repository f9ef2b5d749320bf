/*
 * Makes draws repeatable: roll hashes the salt, player, pool and number into a fraction, and
 * summon_salt supplies the salt.
 */
#include "game/heroes/draws.h"

#include "base/digest.h"

double rules::roll(std::string_view salt, std::string_view uid, std::string_view pool, int n,
                   std::string_view tag) {
    std::string text;
    text.reserve(128);
    text.append(salt).append("|").append(uid).append("|").append(pool).append("|").append(std::to_string(n));
    if (!tag.empty()) text.append("|").append(tag);
    const std::string digest = digest::sha256(text);
    std::uint64_t bits = 0;
    // Seven bytes make 56 bits; the shift leaves 53, which a double holds exactly, so 1 is not
    // reached.
    for (const char byte : std::string_view(digest).substr(0, 7))
        bits = bits << 8 | static_cast<unsigned char>(byte);
    return static_cast<double>(bits >> 3) * 0x1p-53;
}

std::string rules::summon_salt(GameState& state) {
    if (state.mode == GameState::Mode::deciding && !state.uid.empty()) return state.world->summon_salt(state);
    return 'o' + std::to_string(state.created_at);
}
