#pragma once

#include <functional>
#include <memory>

/// How a change runs from its start to its end. `BACK` swings a little beyond the end.
enum class Ease {
    LINEAR,
    SINE_IN,
    SINE_OUT,
    SINE_IN_OUT,
    QUAD_IN,
    QUAD_OUT,
    QUAD_IN_OUT,
    BACK_IN,
    BACK_OUT,
    BACK_IN_OUT,
};

/// How far a change is, when `share` of its time (0 to 1) has passed.
double eased(Ease ease, double share);

/// Changes of values over time, one after another or side by side. Whoever holds the Animation owns it: it
/// stops when the Animation goes, also from within its own calls.
///
///     pulse = Animation()
///                 .change(1, 0.93, 0.06, scale)
///                 .change(0.93, 1, 0.12, scale, Ease::BACK_OUT);
///     pulse.start();
class Animation {
  public:
    using Apply = std::function<void(double value)>;
    static constexpr int FOREVER = 0;

    Animation();
    Animation(Animation&&) noexcept;
    Animation& operator=(Animation&&) noexcept;
    ~Animation();

    /// A change that begins when all before it have ended, and after a delay.
    Animation&& change(double from, double to, double seconds, Apply apply, Ease ease = Ease::LINEAR,
                       double delay = 0) &&;
    /// A change beside the one before it.
    Animation&& beside(double from, double to, double seconds, Apply apply, Ease ease = Ease::LINEAR,
                       double delay = 0) &&;
    Animation&& wait(double seconds) &&;
    Animation&& call(std::function<void()> action) &&;
    /// Runs the whole again and again.
    Animation&& repeat(int times = FOREVER) &&;

    void start();
    void stop();
    bool running() const;

  private:
    struct State;
    std::shared_ptr<State> state_;
};
