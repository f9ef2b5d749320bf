#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

/// A peer that sends whatever it likes to a port of this machine.
class RawPeer {
  public:
    explicit RawPeer(int port) : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0)) {
        sockaddr_in to{};
        to.sin_family = AF_INET;
        to.sin_port = htons(static_cast<std::uint16_t>(port));
        to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ::connect(socket_, reinterpret_cast<const sockaddr*>(&to), sizeof to);
        wait(POLLOUT);
    }
    ~RawPeer() { ::close(socket_); }
    RawPeer(const RawPeer&) = delete;
    RawPeer& operator=(const RawPeer&) = delete;

    /// Sends as much as the other side takes now. Answers how much that was, -1 when it has hung up.
    ssize_t send(std::string_view bytes) {
        const ssize_t sent = ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        return sent < 0 && errno == EAGAIN ? 0 : sent;
    }

    /// Adds what has come to `received`, at most so many bytes. False once the other side has hung up.
    bool listen(std::size_t most = SIZE_MAX) {
        char buffer[65536];
        while (most > 0) {
            const ssize_t size = ::recv(socket_, buffer, std::min(sizeof buffer, most), 0);
            if (size < 0) return errno == EAGAIN;
            if (size == 0) return false;
            received.append(buffer, static_cast<std::size_t>(size));
            most -= static_cast<std::size_t>(size);
        }
        return true;
    }

    std::string received;

  private:
    void wait(short what) {
        pollfd wanted{socket_, what, 0};
        if (::poll(&wanted, 1, 5000) != 1) throw std::runtime_error("no connection");
    }

    int socket_;
};
