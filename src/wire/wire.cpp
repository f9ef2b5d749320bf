#include "wire/wire.h"

#include <boost/asio/post.hpp>

#include "base/clock.h"
#include "base/math.h"
#include "wire/stream.h"

constexpr double TURNS = 0.004;  ///< seconds for those in the line, between two looks at the network

asio::ssl::context& Wire::Inside::trusted() {
    if (!client_tls) {
        client_tls = std::make_unique<asio::ssl::context>(asio::ssl::context::tls_client);
        client_tls->set_default_verify_paths();
        client_tls->set_verify_mode(asio::ssl::verify_peer);
    }
    return *client_tls;
}

Wire::Wire() : inside_(std::make_unique<Inside>()) {}
Wire::~Wire() = default;

Wire::Traffic& Wire::traffic() { return inside_->traffic; }

void Wire::poll(double seconds) {
    Traffic& traffic = inside_->traffic;
    // Nobody reads more than half of it at one go, so the last one stays below the limit.
    const std::size_t enough = traffic.received + std::max<std::size_t>(1, traffic.most / 2);
    double now = clocks::steady();
    const double end = now + seconds;
    inside_->do_due();
    inside_->context.restart();
    while (inside_->context.poll_one()) {
        const double begun = std::exchange(now, clocks::steady());
        traffic.longest_step = std::max(traffic.longest_step, now - begun);
        if (now >= end || traffic.received >= enough) break;
    }
}

void Wire::wait(double seconds) {
    // Without this the context would return at once when no connection is open.
    const auto work = asio::make_work_guard(inside_->context);
    inside_->context.restart();
    if (!inside_->later.empty())
        seconds = math::clamp(inside_->later.begin()->first - clocks::steady(), 0, seconds);
    inside_->context.run_one_for(in_seconds(seconds));
    poll();
}

void Wire::post(std::function<void()> work) { asio::post(inside_->context, std::move(work)); }

Task<> Wire::pause(double seconds) {
    // Shared, since its time comes also when the task has ended.
    const auto over = std::make_shared<Moment>();
    inside_->later.emplace(clocks::steady() + seconds, [over] { over->come(); });
    co_await over->next();
}

void Wire::Inside::do_due() {
    std::multimap<double, std::function<void()>> due;
    while (!later.empty() && later.begin()->first <= clocks::steady())
        due.insert(due.end(), later.extract(later.begin()));
    for (const auto& [time, act] : due) act();
}

Task<> Wire::turn() {
    const auto mine = std::make_shared<Moment>();
    if (inside_->line.empty()) asio::post(inside_->context, [wire = inside_.get()] { wire->give_turns(); });
    inside_->line.push_back(mine);
    co_await mine->next();
}

void Wire::Inside::give_turns() {
    const double end = clocks::steady() + TURNS;
    do {
        line.front()->come();
        line.pop_front();  // not before: whoever joins an empty line starts it
    } while (!line.empty() && clocks::steady() < end);
    // What is posted runs after the next look at the network.
    if (!line.empty()) asio::post(context, [this] { give_turns(); });
}

void Wire::trust(const std::string& certificates) {
    inside_->trusted().add_certificate_authority(asio::buffer(certificates));
}
