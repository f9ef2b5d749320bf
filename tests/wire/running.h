#pragma once

#include <gtest/gtest.h>

#include <string>

#include "tests/base/deadline.h"
#include "wire/wire.h"

/// Runs the network until `done()` holds.
template <class Done>
void run_until(Wire& wire, Done done) {
    const Deadline end;
    while (!done()) {
        if (end.is_over()) FAIL() << "nothing came";
        wire.wait(0.1);
    }
}

/// Runs the network until a task has its answer.
template <class T>
T run(Wire& wire, Task<T> task) {
    run_until(wire, [&] { return task.done(); });
    if (!task.done()) throw std::runtime_error("nothing came");
    return task.take();
}
