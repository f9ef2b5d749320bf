/*
 * Awaits a task inside another one and logs any `std::exception` it throws, so that such a failure
 * goes no further.
 */
#include "base/task.h"

#include "base/log.h"

Task<> Tasks::log_failure(Task<> task) {
    try {
        co_await std::move(task);
    } catch (const std::exception& error) {
        logs::error("a task failed: {}", error.what());
    }
}
