#pragma once

#include <string>
#include <string_view>

/// Where a kingdom and its backend are reached. "localhost" is this machine, where nobody else listens; all
/// others only hear what is encrypted.
struct KingdomHost {
    std::string name = "localhost";
    std::string server_key;  ///< what clients show before they are signed in; no secret
    /// On this machine. Without the first there is only a kingdom, which knows no accounts.
    int backend_port = 7350, game_port = 7360;

    bool is_here() const { return name == "localhost"; }
    bool has_backend() const { return !is_here() || backend_port != 0; }
    std::string backend() const;
    std::string game() const;
    std::string chat(std::string_view token) const;
};
