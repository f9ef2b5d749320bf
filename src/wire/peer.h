#pragma once

// Only for the .cpp files of this room.

#include <boost/beast/http/parser.hpp>
#include <limits>

#include "base/clock.h"
#include "wire/http.h"
#include "wire/http_stream.h"

using RequestParser = beast::http::request_parser<beast::http::string_body>;

/// One peer that asks a server for answers. It becomes a WebSocket or goes with its last answer.
struct Peer {
    static constexpr double NEVER = std::numeric_limits<double>::infinity();
    static constexpr double TIME_TO_BEGIN = 0.1;

    Stream stream;
    Bell answered;
    std::string address;
    std::string buffer;  ///< what came beyond the last request
    /// Since when it keeps us waiting, for which it first has some time; NEVER while it waits for an answer,
    /// or is one of our own.
    double waited_for = clocks::steady() + TIME_TO_BEGIN;
    std::shared_ptr<void> share;  ///< of its network, by its last request
    bool is_own = false;          ///< by that, too
    bool is_extra;                ///< beyond the server's limit, where only one of our own may ask
    bool wants_head = false;      ///< and nothing more of the next answer

    Peer(Tcp socket, std::string from, bool is_extra)
        : stream(std::move(socket)),
          answered(stream.get_executor()),
          address(std::move(from)),
          is_extra(is_extra) {}

    /// The next request without its body, for which it has `patience` seconds from then on.
    Work<HttpRequest> read_head(RequestParser& parser, double patience);
    /// What follows the head. False when it is longer than allowed.
    Work<bool> read_body(RequestParser& parser, std::size_t limit);
    /// What comes of a request until its head is whole or its time over. It need be no HTTP.
    Work<HttpRequest> read_half(double patience);

    /// Answers. Each piece of a file that the peer takes gives it new time for the next.
    Work<> write(const HttpAnswer& answer, bool stays_open, double patience);
    /// Answers and hangs up.
    Work<> write_last(const HttpAnswer& answer, double patience);

  private:
    HttpRequest request(std::string method, std::string_view target);
    Work<> write_piece(std::string_view piece, double patience);
};

/// An answer that says why there is no other.
HttpAnswer refusal(int status, std::string_view message);

/// Whether a peer sent what is no HTTP.
bool is_broken_http(const error_code& failure);
