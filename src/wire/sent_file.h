#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// A file that is sent in pieces, so that many can have a long one at the same time.
class SentFile {
  public:
    /// Throws `files::Error` when it isn't there or is no file.
    explicit SentFile(const std::string& path);
    ~SentFile();
    SentFile(const SentFile&) = delete;
    SentFile& operator=(const SentFile&) = delete;

    std::uint64_t size() const { return size_; }

    /// The next piece, which lasts until the one after it; empty at the end.
    std::string_view next();

  private:
    std::string path_;
    int file_;
    std::uint64_t size_ = 0, at_ = 0;
    std::string piece_;
};
