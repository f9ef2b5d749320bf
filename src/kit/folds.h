#pragma once

#include <memory>
#include <string>

#include "engine/containers.h"

namespace UI {

/// Something that unfolds below a button.
struct Fold {
    std::string closed, open;  ///< the button's caption
    std::string name;          ///< for finding the button
    double size = 22;
};

/// The caller keeps whether it is open. What unfolds is made when it is first seen.
std::unique_ptr<Column> fold(Fold look, bool& is_open, Callback<std::unique_ptr<Control>()> content);

}  // namespace UI
