/*
 * Creates a uniquely named folder in the system's temporary directory and deletes it with all its
 * contents on destruction.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

/// An empty folder that goes with the test.
class TemporaryFolder {
  public:
    TemporaryFolder() : path((std::filesystem::temp_directory_path() / "test.XXXXXX").string()) {
        // mkdtemp overwrites the X's in place, so path then holds the real name.
        if (!mkdtemp(path.data())) throw std::runtime_error("no temporary folder");
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::string path;
};
