#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Files and folders. What cannot be done throws an `Error`; a file that is not there is one too, except
/// where a function says otherwise. Paths are UTF-8, with "/" between folders.
namespace files {

/// Its text names the file and the reason: "save.json: No space left on device".
class Error : public std::runtime_error {
  public:
    Error(const std::string& path, int code);
    Error(const std::string& path, const std::string& reason);

    /// The system's number for the reason (`ENOSPC`, …); 0 when the reason is our own.
    int code = 0;
};

inline constexpr std::size_t READ_LIMIT = 256 << 20;

/// The whole file; one longer than `limit` bytes is refused.
std::string read(const std::string& path, std::size_t limit = READ_LIMIT);

/// The same, or nothing when there is no such file.
std::optional<std::string> read_if_exists(const std::string& path, std::size_t limit = READ_LIMIT);

/// Who may read a new file: everybody, or only the user who runs the program.
enum class Access { everybody, owner };

/// Writes the whole file, new or not. Whatever happens, `path` holds either all of the old bytes or all of
/// the new ones; on return the new ones are safe on the disk. The bytes wait in "<path>.tmp", so that one
/// file has one writer at a time.
void replace(const std::string& path, std::string_view bytes, Access access = Access::everybody);

/// Copies a file in the same safe way over `to`.
void copy(const std::string& from, const std::string& to);

/// Gives a file or folder another name, in place of a file that has it.
void move(const std::string& from, const std::string& to);

/// Removes a file or an empty folder; false when there was none.
bool remove(const std::string& path);

/// Makes a folder and those above it, as far as they are missing.
void make_folders(const std::string& path);

/// The names in a folder, sorted.
std::vector<std::string> list(const std::string& folder);

bool exists(const std::string& path);
std::uint64_t size(const std::string& path);

/// The bytes that this program may still write to the disk of a folder.
std::uint64_t free_space(const std::string& folder);

}  // namespace files
