#pragma once

#include "base/json_reader.h"

// Who knows a record gets only what has changed in it.

namespace json {

/// What differs between two texts of a record, as an object of its own: null stands for what is no longer
/// there.
std::string changes(std::string_view before, std::string_view now);

/// The text of a record after those changes.
std::string changed(std::string_view before, std::string_view news);

/// Takes changes into a record. False when it can't be read any more; it is then half filled and of no use.
template <Record T>
bool change(T& record, std::string_view news) {
    return !parse(changed(text(record, Form::wire), news), record, {.form = Form::wire});
}

}  // namespace json
