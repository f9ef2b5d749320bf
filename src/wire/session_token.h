#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/record.h"

/// What a session token says: the backend signs it, client and kingdom server read it.
struct SessionClaims {
    std::string sid;  ///< the session, for the backend alone
    std::string uid, usn;
    std::int64_t iat = 0, exp = 0;

    static constexpr Fields fields{field("sid", &SessionClaims::sid), field("uid", &SessionClaims::uid),
                                   field("usn", &SessionClaims::usn), field("iat", &SessionClaims::iat),
                                   field("exp", &SessionClaims::exp)};
};

namespace session_token {

/// The part of a token that everybody can read: two texts joined by a point.
std::string readable(const SessionClaims& claims);

/// Claims signed with the session key: the readable part, a point, and the signature (HS256).
std::string sign(const SessionClaims& claims, std::string_view key);

/// Nothing when the signature is wrong. Whether the time is over is for the caller to judge.
std::optional<SessionClaims> read(std::string_view token, std::string_view key);

/// What a token says, whoever signed it: for its owner, who wants to know how long it lasts.
std::optional<SessionClaims> peek(std::string_view token);

}  // namespace session_token
