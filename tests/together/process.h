/*
 * Starts programs that lie beside the test binary, with a pipe for their keyboard and one for all
 * they print, and finds ports for them. Reading never blocks: what the pipe holds is added to one
 * buffer, from which `says` consumes, so callers ask again until a line comes. `end` sends a
 * signal and reaps the program; the destructor does the same with SIGKILL.
 */
#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <stdexcept>

/// A program of the system, started as an operator does, whose lines can be read. It is killed when nobody
/// has ended it.
class Process {
  public:
    /// `variables` come first in its environment: "DALVORN_PORT=7360".
    Process(const std::string& name, std::vector<std::string> arguments, std::vector<std::string> variables) {
        const std::string path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
        arguments.insert(arguments.begin(), path);
        int keyboard[2], lines[2];
        // O_CLOEXEC keeps these four ends out of other programs started later; the copies made by
        // dup2 below lack the flag and so survive the exec.
        if (pipe2(keyboard, O_CLOEXEC) != 0 || pipe2(lines, O_CLOEXEC) != 0)
            throw std::runtime_error("no pipes");
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, keyboard[0], STDIN_FILENO);
        posix_spawn_file_actions_adddup2(&files, lines[1], STDOUT_FILENO);
        posix_spawn_file_actions_adddup2(&files, lines[1], STDERR_FILENO);
        std::vector<char*> environment = pointers(variables);
        // The closing null has to go before our own environment can be appended.
        environment.pop_back();
        for (char** each = environ; *each; ++each) environment.push_back(*each);
        environment.push_back(nullptr);
        // posix_spawn returns its error instead of setting errno, so it can be kept until the ends
        // below are closed.
        const int fault = posix_spawn(&process_, path.c_str(), &files, nullptr, pointers(arguments).data(),
                                      environment.data());
        posix_spawn_file_actions_destroy(&files);
        close(keyboard[0]);
        // While we held this end too, reading would not find the end of the output when the
        // program exits.
        close(lines[1]);
        fcntl(lines[0], F_SETFL, O_NONBLOCK);
        keyboard_ = keyboard[1];
        lines_ = lines[0];
        if (fault != 0) throw std::runtime_error("no " + path);
    }
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;
    ~Process() {
        end(SIGKILL);
        close(keyboard_);
        close(lines_);
    }

    /// Whether it has said this since it was last asked for something that it had said.
    bool says(std::string_view text) {
        listen();
        const std::size_t place = said_.find(text);
        if (place == std::string::npos) return false;
        // All before the match goes too: after "a b c", asking for "b" leaves " c", and "a" is no
        // longer found. A failed search drops nothing.
        said_.erase(0, place + text.size());
        return true;
    }
    const std::string& last_words() {
        listen();
        return said_;
    }

    void type(const std::string& line) {
        const std::string typed = line + '\n';
        if (write(keyboard_, typed.data(), typed.size()) != static_cast<ssize_t>(typed.size()))
            throw std::runtime_error("it reads nothing");
    }

    /// Answers its exit status, or -1.
    int end(int signal) {
        // Signal 0 sends nothing, so `end(0)` just waits until the program exits by itself. A
        // second call answers -1.
        if (process_ == 0) return -1;
        kill(process_, signal);
        int status = 0;
        // The number is forgotten at once, so the destructor can't signal a process that has been
        // reaped.
        waitpid(std::exchange(process_, 0), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

  private:
    void listen() {
        char some[4096];
        for (ssize_t size; (size = read(lines_, some, sizeof some)) > 0;)
            said_.append(some, static_cast<std::size_t>(size));
    }
    // The pointers lead into `texts`, which must stay unchanged until the spawn is done.
    static std::vector<char*> pointers(std::vector<std::string>& texts) {
        std::vector<char*> pointers;
        for (std::string& text : texts) pointers.push_back(text.data());
        pointers.push_back(nullptr);
        return pointers;
    }

    pid_t process_ = 0;
    int keyboard_ = -1, lines_ = -1;
    std::string said_;
};

/// A port of this machine that nobody uses, and the next one as well.
inline int free_port() {
    for (int tries = 0; tries < 100; ++tries) {
        // The system picks the first port, say 40000, and the second socket tries 40001. Both are
        // closed before the answer, so that a program can bind them.
        const int first = socket(AF_INET, SOCK_STREAM, 0), second = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        const auto take = [&](int taker) {
            return bind(taker, reinterpret_cast<const sockaddr*>(&address), size) == 0;
        };
        const bool has_first =
            take(first) && getsockname(first, reinterpret_cast<sockaddr*>(&address), &size) == 0;
        const int port = ntohs(address.sin_port);
        address.sin_port = htons(static_cast<std::uint16_t>(port + 1));
        const bool has_both = has_first && take(second);
        close(first);
        close(second);
        if (has_both) return port;
    }
    throw std::runtime_error("no free ports");
}
