#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "wire/wire.h"

/// Threads for slow work that shares nothing with the rest of the program.
class Workers {
  public:
    Workers(Wire& wire, int count);
    ~Workers();
    Workers(const Workers&) = delete;
    Workers& operator=(const Workers&) = delete;

    /// Does the work in another thread and answers here what came of it.
    Task<std::string> run(std::function<std::string()> work);

  private:
    void work_on();

    Wire& wire_;
    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> waiting_;
    bool ends_ = false;
    std::vector<std::thread> threads_;
};
