#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/device.h"
#include "tests/base/temporary_folder.h"

/// The settings file of a player who has just begun, or one with this text. The user's own stays as it is,
/// and so does that of other tests which run at the same time.
inline std::string own_settings(const std::string& text = "") {
    static const TemporaryFolder home;
    setenv("XDG_DATA_HOME", home.path.c_str(), 1);
    const std::string path = folders::data() + "settings.cfg";
    std::filesystem::remove(path);
    if (!text.empty()) std::ofstream(path) << text;
    return path;
}
