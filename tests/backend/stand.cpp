#include "stand.h"

#include "base/base64.h"
#include "base/text.h"
#include "wire/session_token.h"

Stand::Player Stand::player(const HttpResult& answer) {
    auto player = parsed<Player>(answer.body);
    const auto parts = text::split(player.token, ".");
    if (parts.size() != 3) {
        ADD_FAILURE() << "no token";
        return player;
    }
    player.uid = parsed<SessionClaims>(base64::decode_url(parts[1]).value_or("")).uid;
    return player;
}
