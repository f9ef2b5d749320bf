#include "engine/frames.h"

namespace frames {

namespace {

double time_now = 0;
Signal<double> passed_signal;

std::multimap<double, Delay*>& delays() {
    static std::multimap<double, Delay*> waiting;
    return waiting;
}

}  // namespace

double now() { return time_now; }

Signal<double>& passed() { return passed_signal; }

Delay::~Delay() {
    if (waiting_) delays().erase(place_);
}

void Delay::await_suspend(std::coroutine_handle<> task) {
    waiting_ = task;
    place_ = delays().emplace(time_now + seconds_, this);
}

void pass(double seconds) {
    time_now += seconds;
    while (!delays().empty() && delays().begin()->first <= time_now) {
        Delay& due = *delays().begin()->second;
        delays().erase(due.place_);
        std::exchange(due.waiting_, {}).resume();
    }
    next_frame.come();
    passed_signal(seconds);
}

}  // namespace frames
