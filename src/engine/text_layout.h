#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/font.h"

/// How text fits its place. Texts are UTF-8.
namespace text_layout {

enum class Cut { CHARACTER, WORD };

/// The text when it fits; else as many whole characters or words as fit together with "…" after them.
std::string cut(const Font& font, std::string_view text, double size, double width, Cut by = Cut::CHARACTER);

/// Lines that are no wider than `width`, broken between words and at "\n"; a word is broken only when it
/// alone is wider. With a limit, the last line that may stay ends with "…" when there was more.
std::vector<std::string> wrap(const Font& font, std::string_view text, double size, double width,
                              int line_limit = 0);

/// The first letters of a text that appears little by little: none at 0, all at 1.
std::string_view shown(std::string_view text, double share);

}  // namespace text_layout
