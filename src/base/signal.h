#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

/// The tie between a signal and one receiver: when it goes, the receiver hears nothing more.
class Connection {
  public:
    Connection() = default;
    Connection(std::weak_ptr<void> signal, void* receiver, void (*drop)(void* signal, void* receiver))
        : signal_(std::move(signal)), receiver_(receiver), drop_(drop) {}
    Connection(Connection&& other) noexcept { swap(other); }
    Connection& operator=(Connection&& other) noexcept {
        Connection(std::move(other)).swap(*this);
        return *this;
    }
    ~Connection() { disconnect(); }

    void disconnect() {
        if (const auto signal = std::exchange(signal_, {}).lock()) drop_(signal.get(), receiver_);
    }

  private:
    void swap(Connection& other) noexcept {
        std::swap(signal_, other.signal_);
        std::swap(receiver_, other.receiver_);
        std::swap(drop_, other.drop_);
    }

    std::weak_ptr<void> signal_;
    void* receiver_ = nullptr;
    void (*drop_)(void*, void*) = nullptr;
};

/// Tells its receivers that something happened. Receivers may come, go, fire the signal again or destroy it
/// while it fires; who comes meanwhile hears the next one. A signal that nobody hears costs a pointer.
template <class... Args>
class Signal {
  public:
    using Receiver = std::function<void(Args...)>;

    Signal() = default;
    /// Takes the receivers with it.
    Signal(Signal&&) noexcept = default;
    Signal& operator=(Signal&&) noexcept = default;

    [[nodiscard]] Connection connect(Receiver receiver) {
        if (!state_) state_ = std::make_shared<State>();
        auto& added = state_->receivers.emplace_back(std::make_shared<Receiver>(std::move(receiver)));
        return {state_, added.get(), &State::drop};
    }

    void operator()(Args... args) const {
        if (!state_) return;
        const std::shared_ptr<State> state = state_;
        ++state->firing;
        for (std::size_t i = 0, count = state->receivers.size(); i < count; ++i)
            if (const auto receiver = state->receivers[i]) (*receiver)(args...);
        if (--state->firing == 0) std::erase(state->receivers, nullptr);
    }

  private:
    struct State {
        std::vector<std::shared_ptr<Receiver>> receivers;
        int firing = 0;

        static void drop(void* signal, void* receiver) {
            auto& [receivers, firing] = *static_cast<State*>(signal);
            const auto found = std::find_if(receivers.begin(), receivers.end(),
                                            [receiver](const auto& held) { return held.get() == receiver; });
            if (found == receivers.end()) return;
            const std::shared_ptr<Receiver> held = std::exchange(*found, nullptr);
            if (firing == 0) receivers.erase(found);
        }
    };

    std::shared_ptr<State> state_;
};
