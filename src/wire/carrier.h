#pragma once

// Only for the .cpp files of this room.

#include "wire/web_socket.h"

/// What carries one end of a WebSocket: the network, or a line within the program. What is asked of it is
/// told at `WebSocket`.
struct WebSocket::Inside {
    virtual ~Inside() = default;

    virtual bool send(SharedTexts pieces) = 0;
    virtual std::size_t unsent() const = 0;
    /// Holds on to itself as long as it waits.
    virtual Task<bool> arrived(std::shared_ptr<Inside> self) = 0;
    virtual std::optional<std::string> take() = 0;
    virtual void admit() {}
    virtual void close(int code, const std::string& reason) = 0;
    virtual void hang_up() = 0;
    /// Nobody takes messages any more.
    virtual void abandon() = 0;

    State state = State::connecting;
    Moment news;
    std::string end_reason;
    int end_code = 0;
};
