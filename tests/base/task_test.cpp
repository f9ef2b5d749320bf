/*
 * Drives coroutines by hand: the tests suspend tasks on a Moment, wake them with come() and
 * compare a log string with the expected order of events. A Trace inside a coroutine adds "~" when
 * its locals are destroyed, so the log shows lifetimes as well as steps. The last test does the
 * same for a Signal whose handlers connect, disconnect and destroy it while it fires.
 */
#include "base/task.h"

#include <gtest/gtest.h>

#include <memory>
#include <stdexcept>
#include <string>

#include "base/log.h"
#include "base/signal.h"

namespace {

struct Trace {
    std::string& log;
    ~Trace() { log += "~"; }
};

// The references are used again after the suspension, so moment and log must outlive the task.
Task<int> doubled(Moment& moment, int value, std::string& log) {
    Trace trace{log};
    co_await moment.next();
    log += "d";
    co_return value * 2;
}

Task<> sum(Moment& moment, std::string& log) {
    Trace trace{log};
    const int first = co_await doubled(moment, 4, log);
    const int second = co_await doubled(moment, first, log);
    log += std::to_string(second);
}

}  // namespace

TEST(Task, waits_for_other_tasks_and_goes_on_in_order) {
    Moment moment;
    std::string log;
    Task<> task = sum(moment, log);
    EXPECT_EQ(log, "");
    // A task runs up to its first wait as soon as it is called, so this wakes doubled; sum then
    // goes straight on into the second doubled and waits there.
    moment.come();
    EXPECT_EQ(log, "d~");
    moment.come();
    EXPECT_EQ(log, "d~d~16~");
    EXPECT_TRUE(task.done());
    moment.come();
    EXPECT_EQ(log, "d~d~16~");
}

TEST(Task, ends_quietly_with_its_owner) {
    Moment moment;
    std::string log;
    {
        Tasks tasks;
        tasks.add(sum(moment, log));
        moment.come();
    }
    // "d~" comes from the finished doubled; the other two "~" come from the suspended doubled and
    // sum, both destroyed with tasks.
    EXPECT_EQ(log, "d~~~");
    moment.come();
    EXPECT_EQ(log, "d~~~");
}

TEST(Task, its_owner_may_go_while_it_runs) {
    Moment moment;
    std::string log;
    auto owner = std::make_unique<Tasks>();
    const auto inner = [&]() -> Task<> {
        Trace trace{log};
        co_await moment.next();
        // This destroys the owner of the running chain. The body still runs on to its next
        // co_await, and only there do the frames go.
        owner.reset();
        log += "still here";
        co_await moment.next();
        log += "never";
    };
    const auto outer = [&]() -> Task<> {
        co_await inner();
        log += "never";
    };
    owner->add(outer());
    moment.come();
    EXPECT_EQ(log, "still here~");
    moment.come();
    EXPECT_EQ(log, "still here~");
}

TEST(Task, a_failure_reaches_whoever_waits) {
    Moment moment;
    std::string log;
    const auto failing = [&]() -> Task<> {
        co_await moment.next();
        throw std::runtime_error("no");
    };
    const auto waiting = [&]() -> Task<> {
        try {
            co_await failing();
        } catch (const std::runtime_error& error) {
            log = error.what();
        }
    };
    Task<> task = waiting();
    moment.come();
    EXPECT_EQ(log, "no");
}

TEST(Task, a_failure_that_nobody_waits_for_is_logged) {
    Moment moment;
    std::string log;
    logs::set_sink([&](logs::Level, std::string_view line) { log += line; });
    const auto failing = [&](const char* reason, bool waits) -> Task<> {
        // Without the wait the exception is thrown before add() even receives the task, so the
        // failure must be kept until then.
        if (waits) co_await moment.next();
        throw std::runtime_error(reason);
    };
    Tasks tasks;
    tasks.add(failing("at once", false));
    EXPECT_EQ(log, "a task failed: at once");
    log.clear();
    tasks.add(failing("later", true));
    EXPECT_EQ(log, "");
    moment.come();
    // The sink refers to the local log, so it has to be replaced before this test returns.
    logs::set_sink({});
    EXPECT_EQ(log, "a task failed: later");
}

TEST(Signal, may_change_while_it_fires) {
    std::string log;
    auto signal = std::make_unique<Signal<int>>();
    std::vector<Connection> held;
    Connection second;
    Connection first = signal->connect([&](int value) {
        log += "a" + std::to_string(value);
        second.disconnect();
        held.push_back(signal->connect([&](int) { log += "c"; }));
        // The nested call logs "a2" and reaches the "c" connected by the outer one. A handler
        // connected during a call is not run by that same call, so there is just one "c".
        if (value == 1) (*signal)(2);
    });
    second = signal->connect([&](int) { log += "b"; });
    (*signal)(1);
    EXPECT_EQ(log, "a1a2c");
    log.clear();
    // Assigning to first drops the old "a" handler. The two held "c" handlers run before this one,
    // which is why the log reads "ccd".
    first = signal->connect([&](int) {
        signal.reset();
        log += "d";
    });
    (*signal)(3);
    EXPECT_EQ(log, "ccd");
    first.disconnect();
}
