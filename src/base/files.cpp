#include "base/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <system_error>
#include <utility>

namespace files {
namespace {

constexpr std::size_t CHUNK = 64 << 10;

/// Repeats a system call for as long as a signal interrupts it, and throws when it fails.
template <class Call>
auto must(const std::string& path, Call call) {
    for (;;) {
        const auto result = call();
        if (result >= 0) return result;
        if (errno != EINTR) throw Error(path, errno);
    }
}

class Descriptor {
  public:
    Descriptor(const std::string& path, int flags, mode_t mode = 0)
        : path_(path), number_(must(path, [&] { return ::open(path.c_str(), flags | O_CLOEXEC, mode); })) {}
    ~Descriptor() {
        if (number_ >= 0) ::close(number_);
    }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;

    /// Reads up to `room` bytes; 0 at the end of the file.
    std::size_t read(char* to, std::size_t room) {
        return static_cast<std::size_t>(must(path_, [&] { return ::read(number_, to, room); }));
    }

    void write(std::string_view bytes) {
        while (!bytes.empty()) {
            bytes.remove_prefix(static_cast<std::size_t>(
                must(path_, [&] { return ::write(number_, bytes.data(), bytes.size()); })));
        }
    }

    void flush() {
        must(path_, [&] { return ::fsync(number_); });
    }

    /// Some disks report only here that the bytes did not arrive.
    void close() {
        if (::close(std::exchange(number_, -1)) != 0 && errno != EINTR) throw Error(path_, errno);
    }

  private:
    std::string path_;
    int number_;
};

void flush_folder_of(const std::string& path) {
    const std::string folder = std::filesystem::path(path).parent_path().string();
    try {
        Descriptor(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY).flush();
    } catch (const Error& error) {
        // Some disks flush their folders by themselves and refuse to be asked.
        if (error.code != EINVAL) throw;
    }
}

/// The new bytes of a file, under another name until they are complete.
class Draft {
  public:
    Draft(const std::string& path, mode_t mode)
        : path_(path),
          draft_path_(without_old(path + ".tmp")),
          file_(draft_path_, O_WRONLY | O_CREAT | O_EXCL, mode) {}
    ~Draft() {
        if (!published_) ::unlink(draft_path_.c_str());
    }
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;

    void write(std::string_view bytes) { file_.write(bytes); }

    void publish() {
        file_.flush();
        file_.close();
        must(path_, [&] { return ::rename(draft_path_.c_str(), path_.c_str()); });
        published_ = true;
        flush_folder_of(path_);
    }

  private:
    /// A draft left by a crash is removed, not reused: it may have other readers.
    static std::string without_old(const std::string& draft_path) {
        ::unlink(draft_path.c_str());
        return draft_path;
    }

    std::string path_, draft_path_;
    Descriptor file_;
    bool published_ = false;
};

struct stat state_of(const std::string& path) {
    struct stat state {};
    must(path, [&] { return ::stat(path.c_str(), &state); });
    return state;
}

}  // namespace

Error::Error(const std::string& path, int code)
    : std::runtime_error(path + ": " + std::generic_category().message(code)), code(code) {}

Error::Error(const std::string& path, const std::string& reason) : std::runtime_error(path + ": " + reason) {}

std::string read(const std::string& path, std::size_t limit) {
    Descriptor file(path, O_RDONLY);
    // The size is only a first guess: the file may grow, and some have none.
    std::string bytes(std::min<std::uint64_t>(size(path), limit) + 1, '\0');
    std::size_t filled = 0;
    while (const std::size_t count = file.read(bytes.data() + filled, bytes.size() - filled)) {
        filled += count;
        if (filled > limit) throw Error(path, "longer than " + std::to_string(limit) + " bytes");
        if (filled == bytes.size()) bytes.resize(2 * filled + CHUNK);
    }
    bytes.resize(filled);
    return bytes;
}

std::optional<std::string> read_if_exists(const std::string& path, std::size_t limit) {
    try {
        return read(path, limit);
    } catch (const Error& error) {
        if (error.code == ENOENT) return std::nullopt;
        throw;
    }
}

void replace(const std::string& path, std::string_view bytes, Access access) {
    Draft draft(path, access == Access::owner ? 0600 : 0666);
    draft.write(bytes);
    draft.publish();
}

void copy(const std::string& from, const std::string& to) {
    Descriptor source(from, O_RDONLY);
    Draft draft(to, state_of(from).st_mode & 0777);
    std::string chunk(CHUNK, '\0');
    while (const std::size_t count = source.read(chunk.data(), chunk.size())) {
        draft.write(std::string_view(chunk).substr(0, count));
    }
    draft.publish();
}

void move(const std::string& from, const std::string& to) {
    must(from, [&] { return ::rename(from.c_str(), to.c_str()); });
    flush_folder_of(to);
}

bool remove(const std::string& path) {
    if (std::remove(path.c_str()) == 0) return true;
    if (errno == ENOENT) return false;
    throw Error(path, errno);
}

void make_folders(const std::string& path) {
    std::error_code failure;
    std::filesystem::create_directories(path, failure);
    if (failure) throw Error(path, failure.value());
}

std::vector<std::string> list(const std::string& folder) {
    std::error_code failure;
    std::vector<std::string> names;
    std::filesystem::directory_iterator entry(folder, failure);
    for (; !failure && entry != std::filesystem::directory_iterator(); entry.increment(failure)) {
        names.push_back(entry->path().filename().string());
    }
    if (failure) throw Error(folder, failure.value());
    std::sort(names.begin(), names.end());
    return names;
}

bool exists(const std::string& path) { return ::access(path.c_str(), F_OK) == 0; }

std::uint64_t size(const std::string& path) { return static_cast<std::uint64_t>(state_of(path).st_size); }

std::uint64_t free_space(const std::string& folder) {
    struct statvfs disk {};
    must(folder, [&] { return ::statvfs(folder.c_str(), &disk); });
    return std::uint64_t{disk.f_bavail} * disk.f_frsize;
}

}  // namespace files
