#pragma once

#include <functional>
#include <memory>
#include <string>

#include "wire/http.h"
#include "wire/web_socket.h"

struct ServerRules {
    std::string address = "127.0.0.1";
    int port = 0;  ///< 0: any that is free
    /// PEM texts. With them the port also speaks TLS to whoever begins with it.
    std::string certificate, certificate_key;
    int connections = 2000;       ///< for one more, whoever has been silent the longest is hung up on
    double patience = 30;         ///< seconds that a peer has for its request, and for taking the answer
    std::size_t body = 64 << 10;  ///< bytes of a request's body
    /// Bytes of the body for one request, told by its head; `body` holds when this is empty.
    std::function<std::size_t(const HttpRequest& head)> body_of;
    /// A request whose head doesn't come in time is answered as far as it came.
    bool answers_halves = false;
    WebSocketLimits socket;
};

/// Listens at a port and answers requests. Throws `std::runtime_error` when the port is taken.
class Server {
  public:
    using Answer = std::function<Task<HttpAnswer>(HttpRequest request)>;
    /// Takes an open socket, with the request that led to it.
    using Accept = std::function<void(WebSocket socket, HttpRequest request)>;

    /// Without `accept` nobody gets a WebSocket; without `answer` nobody gets anything else.
    Server(Wire& wire, ServerRules rules, Answer answer, Accept accept = {});
    ~Server();
    Server(const Server&) = delete;
    Server& operator=(const Server&) = delete;

    int port() const;

  private:
    struct Inside;
    std::shared_ptr<Inside> inside_;
};
