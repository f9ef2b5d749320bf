#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/device.h"

/// The settings file of a player who has just begun, or one with this text. The user's own stays as it is.
inline std::string own_settings(const std::string& text = "") {
    static const std::filesystem::path home = std::filesystem::current_path() / "build/settings_of_tests";
    setenv("XDG_DATA_HOME", home.c_str(), 1);
    const std::string path = folders::data() + "settings.cfg";
    std::filesystem::remove(path);
    if (!text.empty()) std::ofstream(path) << text;
    return path;
}
