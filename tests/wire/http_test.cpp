/*
 * Sets the HTTP client and the server against each other on one Wire, where both move only while
 * the test runs it through `ask`, `run` or `run_until`. RawPeer stands in for the client where
 * bytes must be broken, late or left unread. Handlers that wait on a Moment keep a request under
 * way for as long as a test needs it. What handlers refer to is declared before the server and so
 * outlives it.
 */
#include "wire/http.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <filesystem>
#include <list>
#include <memory>
#include <utility>
#include <vector>

#include "base/clock.h"
#include "base/files.h"
#include "certificate.h"
#include "raw_peer.h"
#include "running.h"
#include "tests/base/temporary_folder.h"
#include "wire/server.h"

namespace {

/// Answers with what it was asked.
Task<HttpAnswer> echo(HttpRequest request) {
    // A missing header gives an empty text and a missing `q` a "-", so a bare GET is answered with
    // "GET / -  ", ending in two spaces. The status 201 tells this handler from the default 200.
    const std::string who(request.header("x-who"));
    co_return HttpAnswer{201, request.method + " " + request.path + " " +
                                  request.query_value("q").value_or("-") + " " + who + " " + request.body};
}

std::string address(const Server& server, const std::string& rest = "/") {
    return "http://127.0.0.1:" + std::to_string(server.port()) + rest;
}

// Runs the wire until the result is there, so the server in the same test can answer meanwhile.
HttpResult ask(Wire& wire, HttpCall call) { return run(wire, http::send(wire, std::move(call))); }

}  // namespace

TEST(Http, carries_requests_and_answers) {
    Wire wire;
    const Server server(wire, {}, echo);
    const std::string body(40'000, 'b');
    const HttpResult posted = ask(wire, {.method = "POST",
                                         .url = address(server, "/a/b?p=1&q=%D1%8F%20%"),
                                         .headers = {{"X-Who", "me"}},
                                         .body = body});
    EXPECT_EQ(posted.status, 201) << posted.failure;
    // "%D1%8F" becomes "я" and "%20" a space, while the lone "%" at the end stays as it is.
    EXPECT_EQ(posted.body, "POST /a/b я % me " + body);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(ask(wire, {.url = address(server)}).body, "GET / -  ");
}

TEST(Http, texts_survive_an_address) {
    const std::string text = "а б&c=d/?%~\n";
    // The letter "а" is two bytes in UTF-8 and gives two escapes; "~" needs none.
    EXPECT_EQ(http::encode("а ~"), "%D0%B0%20~");
    EXPECT_EQ(http::decode(http::encode(text)), text);
    // Neither "%&" nor "%4" is a whole escape, so both are kept instead of being dropped or
    // refused.
    EXPECT_EQ(http::decode("100%&%4"), "100%&%4");
}

TEST(Http, says_why_no_answer_came) {
    Wire wire;
    // Nobody calls `come` on it, so a handler that waits for it stays until it is destroyed.
    Moment never;
    int started = 0;
    const Server server(wire, {}, [&](HttpRequest request) -> Task<HttpAnswer> {
        ++started;
        if (request.path == "/never") co_await never.next();
        if (request.path == "/throws") throw std::runtime_error("a fault");
        co_return HttpAnswer{.body = std::string(1000, 'x'), .breaks_off = request.path == "/half"};
    });
    // No answer means status 0, a reason in words and no body, even where a part of the body had
    // arrived.
    const auto fails = [&](HttpCall call) {
        const HttpResult result = ask(wire, std::move(call));
        return result.status == 0 && !result.failure.empty() && result.body.empty();
    };
    // The handler stays silent, so each of the two limits must be able to end the call alone.
    EXPECT_TRUE(fails({.url = address(server, "/never"), .timeout = 0.05}));
    EXPECT_TRUE(fails({.url = address(server, "/never"), .stall = 0.05}));
    EXPECT_TRUE(fails({.url = address(server, "/half")}));
    // One byte less than the 1000 that the handler sends.
    EXPECT_TRUE(fails({.url = address(server, "/long"), .limit = 999}));
    EXPECT_TRUE(fails({.url = "http://127.0.0.1:1/"}));
    EXPECT_TRUE(fails({.url = "no address"}));
    // An exception in a handler becomes a 503 for that caller, and the next request is served as
    // usual.
    EXPECT_EQ(ask(wire, {.url = address(server, "/throws")}).status, 503);
    EXPECT_EQ(ask(wire, {.url = address(server)}).status, 200);

    // Who no longer wants the answer just lets go.
    started = 0;
    {
        // Destroying the task at the end of the block gives the request up. By then the handler
        // has started, so the server is caught in the middle of it.
        const Task<HttpResult> task = http::send(wire, {.url = address(server, "/never")});
        run_until(wire, [&] { return started == 1; });
    }
    // Lets the wire deal with the closed connection before the next request.
    wire.poll();
    EXPECT_EQ(ask(wire, {.url = address(server)}).status, 200);
}

TEST(Http, speaks_tls_to_whom_it_trusts) {
    Wire wire;
    const Certificate own;
    const Server server(wire, {.certificate = own.certificate, .certificate_key = own.key}, echo);
    const std::string secure = "https://localhost:" + std::to_string(server.port()) + "/";
    // Before `trust` the certificate is unknown, so the call fails without any HTTP status; the
    // same call succeeds after it.
    EXPECT_EQ(ask(wire, {.url = secure}).status, 0);
    wire.trust(own.certificate);
    EXPECT_EQ(ask(wire, {.url = secure}).status, 201);
    EXPECT_EQ(ask(wire, {.url = secure}).status, 201);
    // The same server and certificate, but the certificate names only "localhost".
    EXPECT_EQ(ask(wire, {.url = "https://127.0.0.1:" + std::to_string(server.port())}).status, 0)
        << "the certificate has another name";
    EXPECT_EQ(ask(wire, {.url = address(server)}).status, 201) << "without TLS at the same port";
}

TEST(Http, a_hostile_peer_costs_one_connection) {
    Wire wire;
    const Server server(wire, {.patience = 1}, echo);
    const std::string post = "POST / HTTP/1.1\r\nHost: x\r\nContent-Length: ";
    // `first` is sent once and `then` again in each round until the server hangs up. An empty
    // `answer` stands for cases in which no status is expected.
    const struct {
        const char* name;
        std::string first, then;
        std::string answer;
    } cases[] = {
        {"silence", "", "", ""},
        {"nonsense", "\x16\x03\x01 nothing at all\r\n\r\n", "", "400"},
        {"a head without end", "GET / HTTP/1.1\r\n", "X: y\r\n", "400"},
        {"100 MB announced", post + "100000000\r\n\r\n", std::string(65536, 'x'), "413"},
        {"100 MB in pieces", "POST / HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n",
         "10000\r\n" + std::string(65536, 'x') + "\r\n", "413"},
        {"a length that is none", post + "99999999999999999999999\r\n\r\n", "", "400"},
        {"two lengths", post + "1\r\nContent-Length: 2\r\n\r\nxx", "", "400"},
        {"a length and pieces", post + "5\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n\r\n", "", "400"},
        {"pieces that are none", "POST / HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\nx\r\n", "",
         "400"},
        {"half a body", post + "10\r\n\r\nhalf", "", ""},
    };
    for (const auto& hostile : cases) {
        SCOPED_TRACE(hostile.name);
        RawPeer peer(server.port());
        peer.send(hostile.first);
        run_until(wire, [&] {
            // Repeating the piece lets a body grow past the limit, and keeps the peer without an
            // end to its head from falling silent.
            if (!hostile.then.empty()) peer.send(hostile.then);
            return !peer.listen();
        });
        // "HTTP/1.1 " is nine characters long, so the status starts at 9; an empty text is found
        // at 0.
        EXPECT_EQ(peer.received.find(hostile.answer), hostile.answer.empty() ? 0 : 9) << peer.received;
        // Asked after each case, to show that the server still serves others.
        EXPECT_EQ(ask(wire, {.url = address(server)}).status, 201);
    }
}

TEST(Http, silent_peers_keep_nobody_out) {
    Wire wire;
    Moment enough;
    int asked = 0;
    const auto is_own = [](const HttpRequest& head) { return head.query == "own"; };
    const Server server(wire, {.connections = 2, .is_own = is_own}, [&](HttpRequest) -> Task<HttpAnswer> {
        // The first two requests are held until `enough` comes; later ones are answered at once.
        if (++asked <= 2) co_await enough.next();
        co_return HttpAnswer{};
    });
    const std::string request = "GET / HTTP/1.1\r\nHost: x\r\n\r\n";
    RawPeer busy(server.port());
    busy.send(request);
    run_until(wire, [&] { return asked == 1; });
    RawPeer silent(server.port());
    // The silent peer now holds the second of two places and has said nothing for 0.15 s.
    run(wire, wire.pause(0.15));

    RawPeer third(server.port());
    third.send(request);
    run_until(wire, [&] { return asked == 2; });
    // The peer whose request is being served keeps its place, and the one that asked nothing had
    // to make room for the third.
    EXPECT_TRUE(busy.listen());
    EXPECT_FALSE(silent.listen());
    // Now both places have a request under way and nobody can be dropped, so this one is refused
    // with 503.
    RawPeer too_many(server.port());
    too_many.send(request);
    run_until(wire, [&] { return !too_many.listen(); });
    EXPECT_TRUE(too_many.received.starts_with("HTTP/1.1 503"));
    EXPECT_EQ(ask(wire, {.url = address(server, "/?own")}).status, 200) << "there is always room for our own";
    enough.come();
    // Both held handlers must go on after `come`, as the answer to the third peer is awaited too.
    run_until(wire, [&] { return busy.listen() && third.listen() && !third.received.empty(); });
    EXPECT_TRUE(busy.received.starts_with("HTTP/1.1 200"));
}

TEST(Http, who_asks_much_keeps_nobody_elsewhere_out) {
    Wire wire;
    Moment never;
    int asked = 0;
    const Server server(wire, {.connections = 3}, [&](HttpRequest request) -> Task<HttpAnswer> {
        ++asked;
        if (request.path == "/long") co_await never.next();
        co_return HttpAnswer{.body = request.peer};
    });
    // A list never moves its elements, so the peers stay where they were built while more are
    // added.
    std::list<RawPeer> greedy;
    const auto ask_for_long = [&] {
        greedy.emplace_back(server.port())
            .send("GET /long HTTP/1.1\r\nHost: x\r\nX-Forwarded-For: 10.0.0.1\r\n\r\n");
    };
    // Alone, one address may fill all three places; its fourth request is refused.
    for (int i = 0; i < 3; ++i) ask_for_long();
    run_until(wire, [&] { return asked == 3; });
    ask_for_long();
    run_until(wire, [&] { return !greedy.back().listen(); });
    EXPECT_TRUE(greedy.back().received.starts_with("HTTP/1.1 503"));
    for (const char* const other : {"10.0.0.2", "10.0.0.3"})
        EXPECT_EQ(ask(wire, {.url = address(server), .headers = {{"X-Forwarded-For", other}}}).body, other);
}

TEST(Http, says_no_more_than_it_is_asked) {
    Wire wire;
    const Server server(wire, {}, echo);
    RawPeer peer(server.port());
    const auto answer_to = [&](const std::string& text) {
        peer.received.clear();
        peer.send(text);
        run_until(wire,
                  [&] { return !peer.listen() || peer.received.find("\r\n\r\n") != std::string::npos; });
        // Another 10 ms, so that surplus bytes after the head would arrive and be noticed.
        run(wire, wire.pause(0.01));
        peer.listen();
        return std::exchange(peer.received, {});
    };
    const std::string head = answer_to("HEAD /a HTTP/1.1\r\nHost: x\r\n\r\n");
    // Ten is the length of "GET /a -  "; with "HEAD" it would be 11. The handler is thus asked as
    // for a GET, and only the body is held back.
    EXPECT_NE(head.find("Content-Length: 10\r\n"), std::string::npos) << head;
    EXPECT_TRUE(head.ends_with("\r\n\r\n")) << head;

    const std::string post = "POST /a HTTP/1.1\r\nHost: x\r\nExpect: 100-continue\r\nContent-Length: ";
    // The interim answer comes before any of the body was sent; the body then follows on the same
    // connection.
    EXPECT_EQ(answer_to(post + "4\r\n\r\n"), "HTTP/1.1 100 Continue\r\n\r\n");
    EXPECT_TRUE(answer_to("body").ends_with("POST /a -  body"));
    // A length over the limit is refused at once, without an invitation to send the body.
    EXPECT_TRUE(answer_to(post + "100000000\r\n\r\n").starts_with("HTTP/1.1 413"));
}

TEST(Http, sends_long_files_in_pieces) {
    const TemporaryFolder folder;
    std::string content;
    // Rising numbers make each stretch differ from the others, so a lost, doubled or swapped piece
    // would show.
    for (int i = 0; content.size() < 3'000'000; ++i) content += std::to_string(i) + " ";
    files::replace(folder.path + "/long", content);
    for (const char* const name : {"/empty", "/vast"}) files::replace(folder.path + name, "");
    // Grows the file to 200 MiB without writing them, far more than is sent to a peer that doesn't
    // read.
    std::filesystem::resize_file(folder.path + "/vast", 200 << 20);
    Wire wire;
    const Server server(wire, {.patience = 0.3}, [&](const HttpRequest& request) -> Task<HttpAnswer> {
        co_return HttpAnswer{.file = folder.path + request.path, .type = "text/plain"};
    });
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(ask(wire, {.url = address(server, "/long")}).body == content);
    const HttpResult head = ask(wire, {.method = "HEAD", .url = address(server, "/long")});
    EXPECT_EQ(head.status, 200) << head.failure;
    EXPECT_EQ(head.body, "");
    EXPECT_EQ(ask(wire, {.url = address(server, "/empty")}).status, 200);
    // A missing file, a path below a file and the folder itself all count as not found.
    for (const char* const none : {"/none", "/long/none", "/"})
        EXPECT_EQ(ask(wire, {.url = address(server, none)}).status, 404) << none;

    // Who takes nothing is hung up on; who is slow has new time for each piece.
    RawPeer idle(server.port()), slow(server.port());
    idle.send("GET /vast HTTP/1.1\r\nHost: x\r\n\r\n");
    slow.send("GET /long HTTP/1.1\r\nHost: x\r\n\r\n");
    const double start = clocks::steady();
    while (slow.received.size() < content.size() && slow.listen(50'000)) run(wire, wire.pause(0.01));
    // At 50'000 bytes a round, 3'000'000 take some 60 rounds with 0.01 s between them, about 0.6
    // s. That is twice the patience of 0.3 s, so the patience can't be for the whole file.
    EXPECT_GT(clocks::steady() - start, 0.5);
    // The answer's head comes before the content, hence only the end is compared.
    EXPECT_TRUE(slow.received.ends_with(content));
    while (idle.listen()) run(wire, wire.pause(0.01));
    // Nothing was read from this peer while the slow one was served. What it finds now is less
    // than the file, as the server had given up on it.
    EXPECT_LT(idle.received.size(), 200u << 20);
}

TEST(Http, what_is_urgent_does_not_wait_in_the_line) {
    Wire wire;
    int served = 0;
    const auto work = [&]() -> Task<> {
        // Each task waits for its turn and then holds up the whole wire for 1 ms, as heavy work
        // would.
        co_await wire.turn();
        const double end = clocks::steady() + 0.001;
        while (clocks::steady() < end) {
        }
        ++served;
    };
    const Server server(wire, {}, echo);
    RawPeer urgent(server.port());
    urgent.send("GET / HTTP/1.1\r\nHost: x\r\n\r\n");
    std::vector<Task<>> line;
    for (int i = 0; i < 200; ++i) line.push_back(work());
    run_until(wire, [&] { return urgent.listen() && !urgent.received.empty(); });
    // The whole line takes at least 0.2 s. The request must be answered before half of it is done.
    EXPECT_LT(served, 100);
    // The rest of the line must still be finished, so urgent work doesn't starve it.
    run_until(wire, [&] { return served == 200; });
}

TEST(Http, says_that_a_body_is_too_long) {
    Wire wire;
    const Server server(wire, {.is_own = [](const HttpRequest& head) { return head.query == "own"; }}, echo);
    // 5 MiB is too much for a stranger but not for a request that `is_own` accepts from its head.
    const std::string body(5 << 20, 'x');
    // The client has to report the 413 even though the server didn't want the whole body.
    EXPECT_EQ(ask(wire, {.method = "POST", .url = address(server), .body = body}).status, 413);
    EXPECT_EQ(ask(wire, {.method = "POST", .url = address(server, "/?own"), .body = body}).status, 201);
}

TEST(Http, our_own_requests_are_not_hung_up_on) {
    Wire wire;
    const Server server(
        wire, {.connections = 2, .is_own = [](const HttpRequest& head) { return head.query == "own"; }},
        echo);
    RawPeer own(server.port());
    // Two of the four announced bytes, so the request is recognised by its head but can't be
    // served yet.
    own.send("POST /?own HTTP/1.1\r\nHost: x\r\nContent-Length: 4\r\n\r\nha");
    run(wire, wire.pause(0.01));
    std::list<RawPeer> silent;
    // More silent peers than there are places press in for over half a second, 5 times 0.11 s,
    // while the request stays unfinished.
    for (int i = 0; i < 5; ++i) {
        silent.emplace_back(server.port());
        run(wire, wire.pause(0.11));
    }
    own.send("lf");
    // The echo ends in "half" only if both parts arrived on the same connection.
    run_until(wire, [&] { return own.listen() && own.received.ends_with("half"); });
}

TEST(Http, answers_half_a_request_where_that_is_wanted) {
    Wire wire;
    // Requests without an end get a short patience, since the answer is due when it runs out.
    // Those that end in a blank line get 5 s.
    const struct {
        const char *asks, *answer;
        double patience;
    } cases[] = {
        {"GET /status?q=7", "GET /status 7", 0.05},
        {"", " - ", 0.05},
        {"GET /status HTTP/1.1\r\nHost: x\r\n\r\n", "GET /status -", 5},
        {"POST /status HTTP/1.1\r\nContent-Length: 100\r\n\r\n", "POST /status -", 5},
        {"\x01 is no HTTP\r\n\r\n", "\x01 is -", 5},
    };
    for (const auto& [asks, answer, patience] : cases) {
        // A server for each case, as the patience is fixed when it is built.
        const Server server(wire, {.patience = patience, .answers_halves = true}, echo);
        RawPeer peer(server.port());
        peer.send(asks);
        run_until(wire, [&] { return !peer.listen(); });
        EXPECT_TRUE(peer.received.starts_with("HTTP/1.1 201")) << asks;
        // Of a request that never came, method and path are empty, which leaves the " - " of the
        // echo.
        EXPECT_NE(peer.received.find(answer), std::string::npos) << peer.received;
    }
}

TEST(Http, takes_as_many_peers_as_allowed) {
    // Built before wire and server, so they meet the low limit, and destroyed after them, so the
    // old limit returns however the test ends.
    struct FewHandles {
        rlimit before{};
        FewHandles() {
            getrlimit(RLIMIT_NOFILE, &before);
            // Only the soft limit falls. The hard one stays, so the process may raise the soft one
            // again.
            const rlimit few{60, before.rlim_max};
            setrlimit(RLIMIT_NOFILE, &few);
        }
        ~FewHandles() { setrlimit(RLIMIT_NOFILE, &before); }
    } few_handles;
    Wire wire;
    const Server server(wire, {.connections = 60}, echo);
    std::vector<std::unique_ptr<RawPeer>> peers;
    // Both ends of each connection are in this process, so 60 open peers need 120 handles. With
    // the limit left at 60 this loop could not reach its end.
    for (int i = 0; i < 60; ++i) {
        RawPeer& peer = *peers.emplace_back(std::make_unique<RawPeer>(server.port()));
        peer.send("GET / HTTP/1.1\r\nHost: x\r\n\r\n");
        // Each peer is answered before the next one comes and stays connected afterwards.
        run_until(wire, [&] { return peer.listen() && !peer.received.empty(); });
    }
}
