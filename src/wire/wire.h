#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>

#include "base/task.h"

/// Everything that reaches the network. Its connections move, and tasks that wait for them go on, only within
/// `poll` and `wait`. It outlives the servers, sockets and requests that use it.
class Wire {
  public:
    Wire();
    ~Wire();
    Wire(const Wire&) = delete;
    Wire& operator=(const Wire&) = delete;

    /// Does what can be done now, for a frame's share of time at most.
    void poll(double seconds = 0.004);

    /// The same for a program without frames: first waits until there is something to do.
    void wait(double seconds);

    /// Does `work` in the next `poll`. Only this may be called from other threads.
    void post(std::function<void()> work);

    Task<> pause(double seconds);

    /// Waits in a line. Who serves many takes a turn for each piece of work: all of them share a few
    /// milliseconds between two looks at the network, so that what is urgent takes none and goes on soon.
    Task<> turn();

    /// Believes servers that show these certificates (PEM), besides those that the system believes.
    void trust(const std::string& certificates);

    /// What its connections to servers have cost, and may.
    struct Traffic {
        int connections = 0;
        std::size_t received = 0;                 ///< bytes
        double longest_step = 0;                  ///< seconds at one go
        std::size_t most = std::size_t{1} << 40;  ///< bytes in one `poll`
    };
    Traffic& traffic();

    struct Inside;
    Inside& inside() { return *inside_; }

  private:
    std::unique_ptr<Inside> inside_;
};
