#pragma once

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

}  // namespace dev
