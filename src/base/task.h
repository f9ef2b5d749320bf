#pragma once

#include <coroutine>
#include <exception>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

// Waiting on the main thread. A function that returns a Task may say `co_await`: it goes on later, when what
// it waits for has come, and ends quietly when the Task's owner goes, even from within its own call.
//
// Name a record before passing it in a `co_await` expression: GCC 12 destroys a temporary there twice.

template <class T = void>
class Task;

namespace task_detail {

/// What every task keeps, whatever it answers.
struct PromiseBase {
    std::coroutine_handle<> waiting;  ///< the task that waits for this one
    std::exception_ptr failure;
    bool runs = true;
    bool ownerless = false;

    std::suspend_never initial_suspend() noexcept { return {}; }
    void unhandled_exception() { failure = std::current_exception(); }

    /// Notes when the task stops and when it goes on, so that it can be ended at the next stop when its owner
    /// went in the middle of a run.
    template <class Awaited>
    struct Watched {
        PromiseBase& promise;
        Awaited awaited;

        bool await_ready() { return awaited.await_ready(); }

        template <class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> task) {
            if (promise.ownerless) {
                task.destroy();
                return std::noop_coroutine();
            }
            promise.runs = false;
            using Answer = decltype(awaited.await_suspend(task));
            if constexpr (std::is_void_v<Answer>) {
                awaited.await_suspend(task);
                return std::noop_coroutine();
            } else if constexpr (std::is_same_v<Answer, bool>) {
                return awaited.await_suspend(task) ? std::coroutine_handle<>(std::noop_coroutine()) : task;
            } else {
                return awaited.await_suspend(task);
            }
        }

        decltype(auto) await_resume() {
            promise.runs = true;
            return awaited.await_resume();
        }
    };

    template <class Awaited>
    auto await_transform(Awaited&& awaited) {
        if constexpr (requires { std::forward<Awaited>(awaited).operator co_await(); }) {
            using Awaiter = decltype(std::forward<Awaited>(awaited).operator co_await());
            return Watched<Awaiter>{*this, std::forward<Awaited>(awaited).operator co_await()};
        } else {
            return Watched<Awaited>{*this, std::forward<Awaited>(awaited)};
        }
    }

    struct End {
        bool await_ready() const noexcept { return false; }
        template <class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> task) noexcept {
            PromiseBase& promise = task.promise();
            promise.runs = false;
            const std::coroutine_handle<> next = promise.waiting ? promise.waiting : std::noop_coroutine();
            if (promise.ownerless) {
                task.destroy();
                return std::noop_coroutine();
            }
            return next;
        }
        void await_resume() const noexcept {}
    };
    End final_suspend() noexcept { return {}; }
};

template <class T>
struct Promise : PromiseBase {
    std::optional<T> answer;
    Task<T> get_return_object();
    void return_value(T value) { answer.emplace(std::move(value)); }
};

template <>
struct Promise<void> : PromiseBase {
    Task<void> get_return_object();
    void return_void() {}
};

}  // namespace task_detail

/// Work that waits now and then. It starts at once; whoever holds the Task owns it.
template <class T>
class [[nodiscard]] Task {
  public:
    using promise_type = task_detail::Promise<T>;

    Task() = default;
    explicit Task(std::coroutine_handle<promise_type> task) : task_(task) {}
    Task(Task&& other) noexcept : task_(std::exchange(other.task_, {})) {}
    Task& operator=(Task&& other) noexcept {
        if (this != &other) {
            end();
            task_ = std::exchange(other.task_, {});
        }
        return *this;
    }
    ~Task() { end(); }

    bool done() const { return !task_ || task_.done(); }

    /// Ends the work where it waits.
    void end() {
        if (const auto task = std::exchange(task_, {})) {
            task.promise().waiting = {};
            if (task.promise().runs)
                task.promise().ownerless = true;
            else
                task.destroy();
        }
    }

    /// Hands on what a finished task answered, or threw.
    T take() {
        if (task_.promise().failure) std::rethrow_exception(task_.promise().failure);
        if constexpr (!std::is_void_v<T>) return std::move(*task_.promise().answer);
    }

    auto operator co_await() && {
        struct Answer {
            Task task;
            bool await_ready() const { return task.done(); }
            void await_suspend(std::coroutine_handle<> waiting) { task.task_.promise().waiting = waiting; }
            T await_resume() { return task.take(); }
        };
        return Answer{std::move(*this)};
    }

  private:
    std::coroutine_handle<promise_type> task_;
};

template <class T>
Task<T> task_detail::Promise<T>::get_return_object() {
    return Task<T>(std::coroutine_handle<Promise>::from_promise(*this));
}

inline Task<void> task_detail::Promise<void>::get_return_object() {
    return Task<void>(std::coroutine_handle<Promise>::from_promise(*this));
}

/// A moment for which tasks can wait, again and again: the next frame, an answer, the end of an animation.
class Moment {
  public:
    Moment() = default;
    Moment(const Moment&) = delete;
    Moment& operator=(const Moment&) = delete;
    ~Moment() { ring_.unlink(); }

    /// `co_await moment.next()` goes on when `come` is called.
    auto next() { return Wait(ring_); }

    /// Wakes whoever waits now, in the order in which they came. Who waits again meanwhile waits for the
    /// next.
    void come() {
        Link woken;
        woken.take_all(ring_);
        while (woken.next != &woken) {
            Wait& wait = static_cast<Wait&>(*woken.next);
            wait.unlink();
            wait.task.resume();
        }
    }

  private:
    // Waiting tasks form a ring, so that one which ends takes itself out wherever it is.
    struct Link {
        Link* next = this;
        Link* previous = this;

        Link() = default;
        Link(const Link&) {}
        Link& operator=(const Link&) = delete;
        ~Link() { unlink(); }

        void unlink() {
            next->previous = previous;
            previous->next = next;
            next = previous = this;
        }
        void put_before(Link& other) {
            next = &other;
            previous = other.previous;
            previous->next = other.previous = this;
        }
        void take_all(Link& other) {
            put_before(other);
            other.unlink();
        }
    };

    struct Wait : Link {
        std::coroutine_handle<> task;
        Link& ring;

        explicit Wait(Link& moment) : ring(moment) {}
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<> waiting) {
            task = waiting;
            put_before(ring);
        }
        void await_resume() const {}
    };

    Link ring_;
};

/// Tasks that their owner started and does not look after: they end with it. The log tells when one failed.
class Tasks {
  public:
    void add(Task<> task) {
        std::erase_if(tasks_, [](const Task<>& held) { return held.done(); });
        Task<> logged = log_failure(std::move(task));
        if (!logged.done()) tasks_.push_back(std::move(logged));
    }
    void clear() { tasks_.clear(); }

  private:
    static Task<> log_failure(Task<> task);

    std::vector<Task<>> tasks_;
};
