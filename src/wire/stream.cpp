/*
 * Takes addresses of servers apart and carries bytes over TCP, with TLS on top where it is asked
 * for. A stream begins plain; connect() and accept_tls() may set `secure_`, and from then on
 * read_some() and write_some() pass everything through it. read() and write() build on those two
 * and suspend the calling coroutine. connect() also sets `traffic_`, without which a stream
 * neither counts nor limits what it reads. Closing, interrupting and the deadline act on the TCP
 * socket itself, so that pending operations end with an error.
 */
#include "wire/stream.h"

#include <algorithm>
#include <boost/asio/connect.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/write.hpp>
#include <stdexcept>

std::string reason_of(const std::exception& error) {
    const auto* const system = dynamic_cast<const boost::system::system_error*>(&error);
    return system ? system->code().message() : error.what();
}

Url parse_url(std::string_view text) {
    // Without the address, which may carry a token into the log.
    const auto refuse = [] { throw std::invalid_argument("no address of a server"); };
    Url url;
    const auto scheme_end = text.find("://");
    if (scheme_end == std::string_view::npos) refuse();
    const std::string_view scheme = text.substr(0, scheme_end);
    url.secure = scheme == "https" || scheme == "wss";
    if (!url.secure && scheme != "http" && scheme != "ws") refuse();

    const std::string_view rest = text.substr(scheme_end + 3);
    const auto host_end = std::min(rest.find_first_of("/?#"), rest.size());
    url.authority = rest.substr(0, host_end);
    url.target = rest.substr(host_end, std::min(rest.find('#'), rest.size()) - host_end);
    if (!url.target.starts_with('/')) url.target.insert(0, "/");

    std::string_view host = url.authority;
    url.port = url.secure ? "443" : "80";
    const auto colon = host.rfind(':');
    // A bracket behind the last colon means that the colon belongs to an IPv6 address: "[::1]"
    // keeps the default port, while "[::1]:81" gives port 81. The brackets are taken off below,
    // since the resolver wants the bare address.
    if (colon != std::string_view::npos && host.find(']', colon) == std::string_view::npos) {
        url.port = host.substr(colon + 1);
        host = host.substr(0, colon);
    }
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    url.host = host;
    const auto is_printable = [](char c) { return c > ' ' && c < 127; };
    if (host.empty() || url.port.empty() || !std::all_of(text.begin(), text.end(), is_printable)) refuse();
    return url;
}

Stream::Stream(asio::io_context& context) : Stream(Tcp(context)) {}

Stream::Stream(Tcp accepted)
    : plain_(std::make_shared<Tcp>(std::move(accepted))),
      deadline_(std::make_unique<Timer>(plain_->get_executor())) {}

Work<> Stream::connect(const Url& url, Wire::Inside& wire) {
    ++wire.traffic.connections;
    traffic_ = &wire.traffic;
    using Resolver = asio::ip::basic_resolver<asio::ip::tcp, executor_type>;
    Resolver resolver(get_executor());
    const auto found = co_await resolver.async_resolve(url.host, url.port, use_work);
    co_await asio::async_connect(plain(), found, use_work);
    plain().set_option(asio::ip::tcp::no_delay(true));
    if (!url.secure) co_return;

    secure_ = std::make_unique<Secure>(plain(), wire.trusted());
    // This and the name below must be set before the handshake: the callback compares the
    // certificate with the host, and the name tells a server of many hosts which certificate to
    // show.
    secure_->set_verify_callback(asio::ssl::host_name_verification(url.host));
    if (!SSL_set_tlsext_host_name(secure_->native_handle(), url.host.c_str()))
        throw std::runtime_error("no TLS for this host");
    co_await secure_->async_handshake(asio::ssl::stream_base::client, use_work);
}

// `begun` is taken by value, as the handshake reads from it while this coroutine is suspended.
Work<> Stream::accept_tls(asio::ssl::context& tls, std::string begun) {
    secure_ = std::make_unique<Secure>(plain(), tls);
    co_await secure_->async_handshake(asio::ssl::stream_base::server, asio::buffer(begun), use_work);
}

Work<std::size_t> Stream::read(char* to, std::size_t size) {
    error_code end;
    // At least 1, because a read of 0 bytes would look like the end to the caller. With `most` at
    // 1000, one read takes no more than 500.
    if (traffic_) size = std::min(size, std::max<std::size_t>(1, traffic_->most / 2));
    const std::size_t count =
        co_await async_read_some(asio::buffer(to, size), asio::redirect_error(use_work, end));
    if (end == asio::error::eof || end == asio::ssl::error::stream_truncated) co_return 0;
    if (end) throw boost::system::system_error(end);
    if (traffic_) traffic_->received += count;
    co_return count;
}

Work<> Stream::write(std::string_view bytes) {
    while (!bytes.empty())
        bytes.remove_prefix(co_await async_write_some(asio::buffer(bytes.data(), bytes.size()), use_work));
}

void Stream::close() {
    deadline_->cancel();
    error_code ignored;
    plain().close(ignored);
}

void Stream::end_writing() {
    error_code ignored;
    plain().shutdown(Tcp::shutdown_send, ignored);
}

void Stream::interrupt() {
    error_code ignored;
    plain().cancel(ignored);
}

void Stream::close_after(double seconds) {
    // Setting a new time cancels the wait for the former one, whose handler then gets an error and
    // closes nothing.
    deadline_->expires_after(in_seconds(seconds));
    deadline_->async_wait([plain = std::weak_ptr(plain_)](const error_code& stopped) {
        const auto tcp = plain.lock();
        error_code ignored;
        if (!stopped && tcp) tcp->close(ignored);
    });
}

void Stream::read_some(const asio::mutable_buffer& to, Done done) {
    if (secure_)
        secure_->async_read_some(to, std::move(done));
    else
        plain().async_read_some(to, std::move(done));
}

void Stream::write_some(const Pieces& from, Done done) {
    if (secure_)
        secure_->async_write_some(from, std::move(done));
    else
        plain().async_write_some(from, std::move(done));
}
