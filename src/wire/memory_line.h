#pragma once

#include <functional>
#include <memory>
#include <string>

#include "wire/web_socket.h"

/// A line within the program that carries the WebSockets of one client, for simulations. Messages take their
/// time and keep their order, and the line can break. On a thin one a long message holds up what follows it.
class MemoryLine {
  public:
    struct Rules {
        /// Takes the server's end of a new socket, or lets it go.
        std::function<void(WebSocket socket)> accept;
        /// Seconds that the next message takes.
        std::function<double()> delay;
        /// Hears whatever arrives.
        std::function<void(bool to_server, const std::string& text)> heard;
        double width = 0;  ///< bytes a second, each way; 0: room for everything
    };

    /// From now on all sockets of `client` go this way. They move only within its `poll`.
    MemoryLine(Wire& client, Rules rules);
    ~MemoryLine();

    /// What is under way is lost. On a silent line both ends wait for a sign of life before they give up.
    void cut(bool silent);

    struct Road;

  private:
    std::shared_ptr<Road> road_;
};
