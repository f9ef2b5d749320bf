#pragma once

#include <stdexcept>
#include <string>

/// Why a request is refused: an HTTP status, and a text that the player may see.
class Refusal : public std::runtime_error {
  public:
    Refusal(int status, const std::string& message) : std::runtime_error(message), status(status) {}
    int status;

    static Refusal busy() { return {503, "Сервер занят. Попробуйте чуть позже"}; }
};
