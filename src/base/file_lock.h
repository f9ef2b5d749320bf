#pragma once

#include <string>

namespace files {

/// Keeps other programs from a file that two must not write. It ends with the program, however that ends.
class Lock {
  public:
    /// Stands beside the file, as "<path>.lock". Where nothing can be written, nobody keeps us from it.
    explicit Lock(const std::string& path);
    ~Lock();
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

    /// Whether we have it. Otherwise another program does.
    explicit operator bool() const { return is_ours_; }

  private:
    int file_;
    bool is_ours_;
};

}  // namespace files
