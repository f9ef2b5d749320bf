#pragma once

#include <optional>
#include <string>

/// The files that the client ships: on a phone inside its package, else in the folder where it runs. Paths
/// begin with "assets/"; absolute ones name files outside.
namespace assets {

bool exists(const std::string& path);

/// The whole file, or nothing when there is none. Any thread may read.
std::optional<std::string> read(const std::string& path);

}  // namespace assets
