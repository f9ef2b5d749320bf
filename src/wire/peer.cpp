#include "wire/peer.h"

#include <fmt/format.h>

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "wire/network.h"
#include "wire/sent_file.h"

constexpr std::uint32_t HEAD_LIMIT = 16 << 10;

static std::string head_of(const HttpAnswer& answer, std::uint64_t length, bool stays_open) {
    const std::string_view reason = beast::http::obsolete_reason(beast::http::int_to_status(answer.status));
    return fmt::format(
        "HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nCache-Control: no-cache\r\n"
        "Connection: {}\r\n\r\n",
        answer.status, reason, answer.type, length, stays_open ? "keep-alive" : "close");
}

HttpAnswer refusal(int status, std::string_view message) {
    return {status, R"({"message":")" + std::string(message) + R"("})"};
}

bool is_broken_http(const error_code& failure) {
    static const auto& of_http = error_code(beast::http::error::bad_method).category();
    return failure.category() == of_http && failure != beast::http::error::partial_message;
}

HttpRequest Peer::request(std::string method, std::string_view target) {
    // Whoever wants the head alone is answered like others, but gets no more.
    wants_head = method == "HEAD";
    const auto path_end = std::min(target.find('?'), target.size());
    return {.method = wants_head ? "GET" : std::move(method),
            .path = std::string(target.substr(0, path_end)),
            .query = std::string(target.substr(std::min(path_end + 1, target.size()))),
            .peer = network::of(address)};
}

Work<HttpRequest> Peer::read_head(RequestParser& parser, double patience) {
    wants_head = false;
    parser.header_limit(HEAD_LIMIT);
    parser.body_limit(boost::none);
    co_await read_message(stream, buffer, parser, true);
    stream.close_after(patience);
    const BeastRequest& message = parser.get();
    HttpRequest head = request(message.method_string(), message.target());
    for (const auto& field : message) head.headers.push_back({field.name_string(), field.value()});
    head.peer = network::of_asker(address, head.header("X-Forwarded-For"));
    co_return head;
}

Work<bool> Peer::read_body(RequestParser& parser, std::size_t limit) {
    if (parser.content_length().value_or(0) > limit) co_return false;
    parser.body_limit(limit);
    if (buffer.empty() && beast::iequals(parser.get()[beast::http::field::expect], "100-continue"))
        co_await stream.write("HTTP/1.1 100 Continue\r\n\r\n");
    try {
        co_await read_message(stream, buffer, parser, false);
        co_return true;
    } catch (const boost::system::system_error& error) {
        if (error.code() != beast::http::error::body_limit) throw;
    }
    co_return false;
}

Work<HttpRequest> Peer::read_half(double patience) {
    const double end = clocks::steady() + patience;
    const auto reading = std::make_shared<char>();  // what comes after it is not interrupted
    Timer hurry(stream.get_executor(), in_seconds(patience));
    hurry.async_wait([this, reading = std::weak_ptr(reading)](const error_code& stopped) {
        if (!stopped && !reading.expired()) stream.interrupt();
    });
    std::string text = std::move(buffer), chunk(1024, '\0');
    try {
        while (text.find("\r\n\r\n") == std::string::npos && text.size() < HEAD_LIMIT &&
               clocks::steady() < end) {
            const std::size_t size = co_await stream.read(chunk.data(), chunk.size());
            if (size == 0) break;
            text.append(chunk, 0, size);
        }
    } catch (const boost::system::system_error& error) {
        if (error.code() != asio::error::operation_aborted) throw;
    }
    auto words = text::split(std::string_view(text).substr(0, text.find("\r\n")), " ");
    words.resize(2);
    co_return request(std::move(words[0]), words[1]);
}

Work<> Peer::write(const HttpAnswer& answer, bool stays_open, double patience) {
    if (answer.file.empty()) {
        std::string text = head_of(answer, answer.body.size(), stays_open);
        if (!wants_head) text += answer.body;
        if (answer.breaks_off) text.resize(text.size() - answer.body.size() / 2 - 1);
        co_return co_await write_piece(text, patience);
    }
    std::optional<SentFile> file;
    HttpAnswer failed;
    try {
        file.emplace(answer.file);
    } catch (const files::Error& error) {
        const bool is_missing = error.code == ENOENT || error.code == ENOTDIR || error.code == ENAMETOOLONG;
        if (!is_missing) logs::error("a file was asked for: {}", error.what());
        failed = is_missing ? refusal(404, "Здесь ничего нет") : refusal(503, "Ошибка сервера");
    }
    if (!file) co_return co_await write(failed, stays_open, patience);
    const std::string head = head_of(answer, file->size(), stays_open);
    co_await write_piece(head, patience);
    if (wants_head) co_return;
    for (auto piece = file->next(); !piece.empty(); piece = file->next())
        co_await write_piece(piece, patience);
}

Work<> Peer::write_piece(std::string_view piece, double patience) {
    stream.close_after(patience);
    co_await stream.write(piece);
    if (waited_for != NEVER) waited_for = clocks::steady();
}

Work<> Peer::write_last(const HttpAnswer& answer, double patience) {
    co_await write(answer, false, patience);
    if (!is_own) waited_for = 0;  // the first to go when others come
    // Who closes while something still comes resets the connection, and the answer is lost.
    stream.end_writing();
    std::string rest(16 << 10, '\0');
    for (std::size_t more = 1; more > 0;) more = co_await stream.read(rest.data(), rest.size());
}
