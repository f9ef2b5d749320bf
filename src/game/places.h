#pragma once

#include <array>

#include "base/json_reader.h"

/// A fixed number of places. The game may have had fewer or more of them when they were stored: they are read
/// as far as they go.
template <class T, std::size_t N>
struct Places : std::array<T, N> {
    bool read_json(json::Reader& in) {
        *this = {};
        std::size_t count = 0;
        return in.list([&] { return count < N ? json::read(in, (*this)[count++]) : in.skip(); });
    }
};
