#include "wire/workers.h"

#include <exception>

Workers::Workers(Wire& wire, int count) : wire_(wire) {
    for (int i = 0; i < count; ++i) threads_.emplace_back([this] { work_on(); });
}

Workers::~Workers() {
    {
        const std::lock_guard lock(mutex_);
        ends_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_) thread.join();
}

Task<std::string> Workers::run(std::function<std::string()> work) {
    struct Job {
        std::string result;
        std::exception_ptr failure;
        Moment done;
    };
    const auto job = std::make_shared<Job>();
    {
        const std::lock_guard lock(mutex_);
        waiting_.push_back([this, job, work = std::move(work)] {
            try {
                job->result = work();
            } catch (...) {
                job->failure = std::current_exception();
            }
            wire_.post([job] { job->done.come(); });
        });
    }
    wake_.notify_one();
    co_await job->done.next();
    if (job->failure) std::rethrow_exception(job->failure);
    co_return std::move(job->result);
}

void Workers::work_on() {
    std::unique_lock lock(mutex_);
    for (;;) {
        wake_.wait(lock, [this] { return ends_ || !waiting_.empty(); });
        if (ends_) return;
        const auto next = std::move(waiting_.front());
        waiting_.pop_front();
        lock.unlock();
        next();
        lock.lock();
    }
}
