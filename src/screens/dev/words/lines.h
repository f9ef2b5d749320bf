#pragma once

#include "base/clock.h"
#include "base/format.h"

namespace dev {

/// Tells a program that reads along: a whole line on standard output, at once.
void tell(std::string_view line);

template <class... Values>
void tell(std::type_identity_t<text::Sentence<Values...>> sentence,
          const Values&... values) requires(sizeof...(Values) > 0) {
    tell(std::string_view(text::filled<Values...>(sentence, values...)));
}

inline const char* yes(bool value) { return value ? "true" : "false"; }
/// "(12, 40)".
std::string cell(Vec2 at);
/// "[(12, 40), (13, 41)]".
std::string cells(std::span<const Vec2> way);

/// MiB.
double memory_in_use();
double memory_of_pictures();

double tenth(double value);

template <class Work>
double ms_of(Work work) {
    const double start = clocks::steady();
    work();
    return (clocks::steady() - start) * 1000;
}

/// Times in milliseconds.
struct Times {
    int count = 0;
    double sum = 0, most = 0;

    void add(double ms) {
        ++count;
        sum += ms;
        most = std::max(most, ms);
    }
    double mean() const { return tenth(sum / std::max(1, count)); }
};

}  // namespace dev
