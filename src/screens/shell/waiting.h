#pragma once

#include <memory>
#include <string>

#include "engine/callback.h"
#include "engine/containers.h"

/// Stands in a window instead of what others have to send first: that it is on its way, or why it doesn't
/// come. Then the button "again" asks once more.
std::unique_ptr<Column> waiting_for(std::string what, const std::string& failure, Callback<void()> again);
