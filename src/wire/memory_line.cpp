#include "wire/memory_line.h"

#include <algorithm>
#include <deque>
#include <vector>

#include "base/clock.h"
#include "wire/carrier.h"
#include "wire/stream.h"

namespace {

struct LineEnd;

}  // namespace

struct MemoryLine::Road {
    Wire& client;
    const Rules rules;
    std::vector<std::weak_ptr<LineEnd>> ends;
};

namespace {

struct LineEnd : WebSocket::Inside, std::enable_shared_from_this<LineEnd> {
    using State = WebSocket::State;
    using Arrive = std::function<void(LineEnd& there)>;

    LineEnd(std::shared_ptr<MemoryLine::Road> road, const WebSocketLimits& limits, bool is_server)
        : road(std::move(road)), limits(limits), is_server(is_server) {}

    bool send(SharedTexts pieces) override;
    std::size_t unsent() const override { return 0; }
    Task<bool> arrived(std::shared_ptr<WebSocket::Inside> self) override;
    std::optional<std::string> take() override;
    void close(int code, const std::string& reason) override;
    void hang_up() override;
    void abandon() override { is_abandoned = true; }

    void travel(Arrive arrive, std::size_t bytes = 0);
    void end(const std::string& why, int code = 0);

    const std::shared_ptr<MemoryLine::Road> road;
    const WebSocketLimits limits;
    const bool is_server;
    std::weak_ptr<LineEnd> peer;
    std::deque<std::string> received;
    double last_departure = -1, last_arrival = 0;  ///< of what was sent from here
    int pings_answered = 0, pings = 0;
    bool is_cut = false, has_said_goodbye = false, is_abandoned = false;
};

void LineEnd::travel(Arrive arrive, std::size_t bytes) {
    // What leaves together arrives together, as far as the line is wide enough.
    const double now = clocks::steady();
    if (std::exchange(last_departure, now) != now)
        last_arrival = std::max(last_arrival, now + road->rules.delay());
    if (road->rules.width > 0) last_arrival += static_cast<double>(bytes) / road->rules.width;
    road->client.inside().later.emplace(last_arrival,
                                        [self = shared_from_this(), arrive = std::move(arrive)] {
                                            const std::shared_ptr<LineEnd> there = self->peer.lock();
                                            if (there && !self->is_cut && there->state != State::closed)
                                                arrive(*there);
                                        });
}

bool LineEnd::send(SharedTexts pieces) {
    if (state != State::open || has_said_goodbye) return false;
    std::string text;
    for (const SharedText& piece : pieces) text += *piece;
    const std::size_t bytes = text.size();
    travel(
        [text = std::move(text)](LineEnd& there) {
            if (there.is_abandoned || there.has_said_goodbye) return;
            if (there.road->rules.heard) there.road->rules.heard(there.is_server, text);
            there.received.push_back(text);
            there.news.come();
        },
        bytes);
    return true;
}

Task<bool> LineEnd::arrived(std::shared_ptr<WebSocket::Inside> self) {
    const int number = ++pings;
    travel([number](LineEnd& there) {
        if (there.has_said_goodbye) return;
        there.travel([number](LineEnd& here) {
            here.pings_answered = number;
            here.news.come();
        });
    });
    while (pings_answered < number && state != State::closed) co_await self->news.next();
    co_return pings_answered >= number;
}

std::optional<std::string> LineEnd::take() {
    if (received.empty()) return {};
    std::string text = std::move(received.front());
    received.pop_front();
    return text;
}

void LineEnd::close(int code, const std::string& reason) {
    if (state == State::closed || has_said_goodbye) return;
    if (state == State::connecting) return end("closed");
    has_said_goodbye = true;
    received.clear();
    travel([code, reason](LineEnd& there) {
        if (!there.has_said_goodbye) there.travel([](LineEnd& here) { here.end("closed"); });
        there.end(reason, code);
    });
}

void LineEnd::hang_up() {
    close(1000, "");
    end("closed");
}

void LineEnd::end(const std::string& why, int code) {
    if (state == State::closed) return;
    const std::shared_ptr<LineEnd> self = shared_from_this();
    state = State::closed;
    end_reason = why;
    end_code = code;
    news.come();
}

std::shared_ptr<WebSocket::Inside> open_socket(const std::shared_ptr<MemoryLine::Road>& road,
                                               const WebSocketLimits& limits) {
    const auto client = std::make_shared<LineEnd>(road, limits, false);
    const auto server = std::make_shared<LineEnd>(road, limits, true);
    client->peer = server;
    server->peer = client;
    std::erase_if(road->ends, [](const auto& end) { return end.expired(); });
    road->ends.insert(road->ends.end(), {client, server});
    client->travel([server](LineEnd&) {
        server->state = LineEnd::State::open;
        server->travel([](LineEnd& here) {
            here.state = LineEnd::State::open;
            here.news.come();
        });
        server->road->rules.accept(WebSocket(server));
    });
    return client;
}

}  // namespace

MemoryLine::MemoryLine(Wire& client, Rules rules)
    : road_(std::make_shared<Road>(Road{client, std::move(rules), {}})) {
    client.inside().opens_socket = [road = road_](const WebSocketLimits& limits) {
        return open_socket(road, limits);
    };
}

MemoryLine::~MemoryLine() {
    road_->client.inside().opens_socket = {};
    // The server's ends may outlive the client's wire, also on a line that has fallen silent.
    for (const auto& known : std::vector(road_->ends))
        if (const std::shared_ptr<LineEnd> end = known.lock()) end->end("connection reset");
}

void MemoryLine::cut(bool silent) {
    for (const auto& known : std::vector(road_->ends)) {
        const std::shared_ptr<LineEnd> end = known.lock();
        if (!end || end->state == LineEnd::State::closed || end->is_cut) continue;
        end->is_cut = true;
        if (silent)
            road_->client.inside().later.emplace(clocks::steady() + end->limits.silence,
                                                 [end] { end->end("no sign of life"); });
        else
            end->end("connection reset");
    }
}
