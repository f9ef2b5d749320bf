#include "base/log.h"

#include <fmt/chrono.h>

#include <chrono>
#include <cstdio>
#include <mutex>
#include <string>
#include <utility>

namespace logs {
namespace {

/// Recursive, since what a sink does may log something itself.
std::recursive_mutex sink_mutex;
Sink current_sink;

void write_to_stderr(Level level, std::string_view line) {
    static constexpr const char* NAMES[] = {"debug", "info", "warning", "error"};
    const auto now = std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now());
    const std::string whole = fmt::format("{:%F %T} {:7} {}\n", now, NAMES[static_cast<int>(level)], line);
    std::fwrite(whole.data(), 1, whole.size(), stderr);
}

/// Foreign names reach the log: none of them may begin a line of its own or steer the terminal.
void flatten(std::string& line) {
    for (char& c : line) {
        if (static_cast<unsigned char>(c) < ' ' || c == '\x7F') c = ' ';
    }
}

}  // namespace

void set_level(Level lowest) { detail::lowest = lowest; }

void set_sink(Sink sink) {
    const std::lock_guard lock(sink_mutex);
    current_sink = std::move(sink);
}

void detail::write(Level level, fmt::string_view format, fmt::format_args args) {
    std::string line = fmt::vformat(format, args);
    flatten(line);
    const std::lock_guard lock(sink_mutex);
    if (current_sink)
        current_sink(level, line);
    else
        write_to_stderr(level, line);
}

}  // namespace logs
