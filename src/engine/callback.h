#pragma once

#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>

/// What to call when something happens; nothing happens while it is empty. It may be replaced while it runs,
/// and can own things that cannot be copied. A function that doesn't care for the arguments may leave them
/// out.
template <class Signature>
class Callback;

template <class Answer, class... Args>
class Callback<Answer(Args...)> {
  public:
    Callback() = default;
    Callback(std::nullptr_t) {}  // NOLINT(google-explicit-constructor)

    template <class F>
    requires((std::invocable<F&, Args...> || std::invocable<F&>)&&!std::same_as<F, Callback>)
        Callback(F function) {                                // NOLINT(google-explicit-constructor)
        if constexpr (requires { typename F::result_type; })  // a std::function, which may be empty
            if (!function) return;
        held_ = std::make_shared<Held<F>>(std::move(function));
    }

    Answer operator()(Args... args) const {
        if (const std::shared_ptr<Any> running = held_) return running->call(args...);
        return Answer();
    }
    explicit operator bool() const { return held_ != nullptr; }

  private:
    struct Any {
        virtual ~Any() = default;
        virtual Answer call(Args... args) = 0;
    };
    template <class F>
    struct Held final : Any {
        explicit Held(F&& f) : function(std::move(f)) {}
        Answer call([[maybe_unused]] Args... args) override {
            if constexpr (std::invocable<F&, Args...>)
                return static_cast<Answer>(function(args...));
            else
                return static_cast<Answer>(function());
        }
        F function;
    };

    std::shared_ptr<Any> held_;
};
