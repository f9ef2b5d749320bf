#include "threads.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace {

int thread_count = 2;

}  // namespace

void side_by_side(int count, const std::function<void(int)>& job) {
    std::atomic<int> next = 0;
    std::vector<std::jthread> threads;
    for (int i = 0; i < thread_count; ++i) {
        threads.emplace_back([&] {
            for (int own; (own = next++) < count;) job(own);
        });
    }
}

void set_threads(int count) { thread_count = std::max(count, 1); }
