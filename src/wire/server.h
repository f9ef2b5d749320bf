#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "wire/http.h"
#include "wire/web_socket.h"

struct ServerRules {
    std::string address = "127.0.0.1";
    int port = 0;  ///< 0: any that is free
    /// PEM texts. With them the port also speaks TLS to whoever begins with it.
    std::string certificate, certificate_key;
    /// For one more, whoever has been silent the longest is hung up on. When nobody is silent, it is one of
    /// the network that has most of them.
    int connections = 2000;
    int sockets = 2000;  ///< WebSockets among them; what is left is always free for requests
    /// WebSockets among them that nobody has admitted yet (`WebSocket::admit`): for one more, the oldest of
    /// the network that has most of them are hung up on. 0: as many as come.
    int guests = 0;
    double patience = 30;         ///< seconds that a peer has for its request, and for taking the answer
    std::size_t body = 64 << 10;  ///< bytes of a request's body
    /// Whether a request comes from one of our own programs, told by its head. Such a one may have a body of
    /// `own_body` bytes, and is not hung up on for others.
    std::function<bool(const HttpRequest& head)> is_own;
    std::size_t own_body = 32 << 20;
    /// What answers a request for a WebSocket that shall not have one.
    std::function<std::optional<HttpAnswer>(const HttpRequest& head)> refuses_socket;
    /// Answers whatever comes, as soon as its head is whole or its time is over. Only the first line is
    /// looked at, even if it is no HTTP.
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
