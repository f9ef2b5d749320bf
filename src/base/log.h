#pragma once

#include <fmt/core.h>

#include <atomic>
#include <functional>
#include <string_view>

/// The program's log: `logs::warning("{} is full", folder)`. A line below the wished level costs one
/// comparison.
namespace logs {

enum class Level { debug, info, warning, error, off };

/// The lowest level that is written; `info` until it is set.
void set_level(Level lowest);

/// Takes a line without its line end. Lines of several threads come one after another.
using Sink = std::function<void(Level level, std::string_view line)>;

/// Sends the lines to `sink` instead of stderr; an empty one sends them to stderr again.
void set_sink(Sink sink);

namespace detail {

inline std::atomic<Level> lowest = Level::info;

void write(Level level, fmt::string_view format, fmt::format_args args);

template <class... Args>
void log(Level level, const fmt::format_string<Args...>& format, const Args&... args) {
    if (level >= lowest.load(std::memory_order_relaxed)) write(level, format, fmt::make_format_args(args...));
}

}  // namespace detail

template <class... Args>
void debug(fmt::format_string<Args...> format, const Args&... args) {
    detail::log<Args...>(Level::debug, format, args...);
}

template <class... Args>
void info(fmt::format_string<Args...> format, const Args&... args) {
    detail::log<Args...>(Level::info, format, args...);
}

template <class... Args>
void warning(fmt::format_string<Args...> format, const Args&... args) {
    detail::log<Args...>(Level::warning, format, args...);
}

template <class... Args>
void error(fmt::format_string<Args...> format, const Args&... args) {
    detail::log<Args...>(Level::error, format, args...);
}

}  // namespace logs
