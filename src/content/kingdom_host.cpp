#include "content/kingdom_host.h"

std::string KingdomHost::backend() const {
    return is_here() ? "http://127.0.0.1:" + std::to_string(backend_port) : "https://" + name;
}

std::string KingdomHost::game() const {
    return is_here() ? "ws://127.0.0.1:" + std::to_string(game_port) + "/game" : "wss://" + name + "/game";
}

std::string KingdomHost::chat(std::string_view token) const {
    const std::string start = is_here() ? "ws://127.0.0.1:" + std::to_string(backend_port) : "wss://" + name;
    return start + "/ws?lang=ru&status=true&format=json&token=" + std::string(token);
}
