#include "wire/sent_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

#include "base/files.h"

constexpr std::uint64_t PIECE = 64 << 10;

SentFile::SentFile(const std::string& path) : path_(path), file_(::open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
    struct stat about {};
    if (file_ < 0) throw files::Error(path, errno);
    if (::fstat(file_, &about) != 0 || !S_ISREG(about.st_mode)) {
        ::close(file_);
        throw files::Error(path, ENOENT);
    }
    size_ = static_cast<std::uint64_t>(about.st_size);
}

SentFile::~SentFile() { ::close(file_); }

std::string_view SentFile::next() {
    piece_.resize(std::min(PIECE, size_ - at_));
    const auto read = ::pread(file_, piece_.data(), piece_.size(), static_cast<off_t>(at_));
    if (read != static_cast<ssize_t>(piece_.size())) throw files::Error(path_, read < 0 ? errno : EIO);
    at_ += piece_.size();
    // The disk works while this piece is on its way, so that nobody waits for it.
    ::posix_fadvise(file_, static_cast<off_t>(at_), static_cast<off_t>(PIECE), POSIX_FADV_WILLNEED);
    return piece_;
}
