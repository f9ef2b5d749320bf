#include "wire/session_token.h"

#include "base/base64.h"
#include "base/digest.h"
#include "base/json_reader.h"

std::string session_token::readable(const SessionClaims& claims) {
    return base64::encode_url(R"({"alg":"HS256","typ":"JWT"})") + "." +
           base64::encode_url(json::text(claims));
}

std::string session_token::sign(const SessionClaims& claims, std::string_view key) {
    const std::string body = readable(claims);
    return body + "." + base64::encode_url(digest::hmac_sha256(key, body));
}

std::optional<SessionClaims> session_token::read(std::string_view token, std::string_view key) {
    const auto first = token.find('.'), last = token.rfind('.');
    if (last == std::string_view::npos || last == first) return {};
    const std::string signature = base64::encode_url(digest::hmac_sha256(key, token.substr(0, last)));
    if (!digest::same(signature, token.substr(last + 1))) return {};
    return peek(token);
}

std::optional<SessionClaims> session_token::peek(std::string_view token) {
    const auto first = token.find('.'), last = token.rfind('.');
    if (last == std::string_view::npos || last == first) return {};
    const auto text = base64::decode_url(token.substr(first + 1, last - first - 1));
    SessionClaims claims;
    if (!text || json::parse(*text, claims, {.depth = 4})) return {};
    return claims;
}
