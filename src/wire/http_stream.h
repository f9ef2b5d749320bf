#pragma once

// Only for the .cpp files of this room.

#include <boost/beast/http/basic_parser.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <functional>
#include <optional>

#include "wire/stream.h"
#include "wire/web_socket.h"

namespace beast = boost::beast;
using BeastRequest = beast::http::request<beast::http::string_body>;

inline constexpr std::size_t LONGEST_READ = 256 << 10;

/// Reads a message into its parser: only its head, or all of it. `buffer` holds what came beyond. With a
/// `stall` the connection closes when nothing comes for so many seconds.
template <bool IS_REQUEST>
Work<> read_message(Stream& stream, std::string& buffer, beast::http::basic_parser<IS_REQUEST>& parser,
                    bool only_head, double stall = 0) {
    const auto done = [&] { return only_head ? parser.is_header_done() : parser.is_done(); };
    parser.eager(!only_head);
    std::string chunk(16 << 10, '\0');
    while (!done()) {
        error_code failure = beast::http::error::need_more;
        if (!buffer.empty()) buffer.erase(0, parser.put(asio::buffer(buffer), failure));
        if (!failure) continue;
        if (failure != beast::http::error::need_more) throw boost::system::system_error(failure);

        if (stall > 0) stream.close_after(stall);
        const std::size_t size = co_await stream.read(chunk.data(), chunk.size());
        buffer.append(chunk, 0, size);
        if (size == chunk.size() && size < LONGEST_READ) chunk.resize(2 * size);
        if (size > 0) continue;
        // An answer without a length ends with its connection.
        failure = asio::error::eof;
        if (parser.got_some()) {
            failure = {};
            parser.put_eof(failure);
            if (!failure && !done()) failure = asio::error::eof;
        }
        if (failure) throw boost::system::system_error(failure);
    }
}

/// What a WebSocket holds of its server until it closes.
struct SocketPlace {
    std::shared_ptr<void> counted;
    std::shared_ptr<void> of_guests;  ///< its network's share, until somebody admits it
    std::function<void()> hang_up;
};

/// Answers a client's request for a WebSocket. Nothing when the client went away over it.
Work<std::optional<WebSocket>> accept_socket(Stream stream, const BeastRequest& request,
                                             const WebSocketLimits& limits,
                                             std::shared_ptr<SocketPlace> place);
