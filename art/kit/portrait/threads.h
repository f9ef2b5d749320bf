#pragma once

#include <functional>

/// Calls job(0) to job(count - 1) from several threads.
void side_by_side(int count, const std::function<void(int)>& job);
/// How many threads that takes.
void set_threads(int count);
