/*
 * Checks the file functions against a real temporary folder, new for each test through the
 * fixture. The common thread is that replace swaps a file whole: after success nothing of the old
 * one is left, after failure the old one is untouched, and in both cases no helper file stays
 * behind. Failures arrive as files::Error with the system's error number, which code_of turns into
 * a value to compare.
 */
#include "base/files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <cerrno>
#include <csignal>
#include <functional>

#include "base/file_lock.h"
#include "temporary_folder.h"

using namespace std::string_literals;

namespace {

// Gives 0 when nothing was thrown. Exceptions of other types pass through and fail the test.
int code_of(const std::function<void()>& action) {
    try {
        action();
    } catch (const files::Error& error) {
        return error.code;
    }
    return 0;
}

class Files : public testing::Test {
  protected:
    const TemporaryFolder folder;
    const std::string path = folder.path + "/сохранение.json";
};

TEST_F(Files, one_program_at_a_time_has_the_lock) {
    std::optional<files::Lock> first(path), second(path);
    EXPECT_TRUE(*first);
    EXPECT_FALSE(*second);
    files::replace(path, "the lock stands beside the file");
    second.reset();
    first.reset();
    EXPECT_TRUE(files::Lock(path));
}

TEST_F(Files, replace_keeps_nothing_of_the_old_file) {
    // From large to short to empty, so a file that was overwritten in place would show a rest of
    // the longer one before it.
    const std::string large(300'000, '\0');
    for (const std::string& bytes : {large, "short\n"s, ""s}) {
        files::replace(path, bytes);
        EXPECT_EQ(files::read(path), bytes);
        EXPECT_EQ(files::size(path), bytes.size());
    }
    EXPECT_EQ(files::list(folder.path), std::vector<std::string>{"сохранение.json"});
}

TEST_F(Files, a_failed_replace_leaves_the_old_file) {
    files::replace(path, "old");
    const std::string taken = folder.path + "/taken";
    // A folder with something in it cannot be replaced by a file, so this replace fails even
    // though the new bytes could be written.
    files::make_folders(taken + "/inner");
    EXPECT_THROW(files::replace(taken, "new"), files::Error);
    EXPECT_THROW(files::copy(folder.path + "/missing", path), files::Error);
    EXPECT_THROW(files::copy(taken, path), files::Error);
    EXPECT_EQ(files::read(path), "old");
    EXPECT_EQ(files::list(folder.path), (std::vector<std::string>{"taken", "сохранение.json"}));
}

TEST_F(Files, a_full_disk_leaves_the_old_file) {
    files::replace(path, "old");
    rlimit before{};
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &before), 0);
    // Writing past the limit raises SIGXFSZ, which ends the process by default. Ignored, it lets
    // the write fail with EFBIG instead.
    const auto previous = std::signal(SIGXFSZ, SIG_IGN);
    // Only the soft limit is lowered. A process without special rights could not raise the hard
    // one again.
    const rlimit small{1000, before.rlim_max};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &small), 0);
    const int code = code_of([&] { files::replace(path, std::string(5000, 'x')); });
    // The limit holds for the whole process, so it is lifted before anything else is checked.
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &before), 0);
    std::signal(SIGXFSZ, previous);

    EXPECT_EQ(code, EFBIG);
    EXPECT_EQ(files::read(path), "old");
    EXPECT_EQ(files::list(folder.path).size(), 1u);
}

TEST_F(Files, private_files_are_for_their_user_only) {
    // A leftover of this name must not pass its wider rights on to the new file.
    files::replace(path + ".tmp", "left by a crash, readable for all");
    files::replace(path, "token", files::Access::owner);
    const std::string copy = folder.path + "/copy";
    files::copy(path, copy);
    for (const std::string& file : {path, copy}) {
        struct stat state {};
        ASSERT_EQ(stat(file.c_str(), &state), 0);
        EXPECT_EQ(state.st_mode & 0777, 0600u);
        EXPECT_EQ(files::read(file), "token");
    }
}

TEST_F(Files, read_has_a_limit) {
    files::replace(path, "12345");
    EXPECT_EQ(files::read(path, 5), "12345");
    EXPECT_THROW(files::read(path, 4), files::Error);
    // Neither file tells its length beforehand: /dev/zero has no end and files in /proc report a
    // size of 0. So the limit has to count what was really read.
    EXPECT_THROW(files::read("/dev/zero", 1000), files::Error);
    EXPECT_FALSE(files::read("/proc/self/status").empty());
}

TEST_F(Files, errors_name_the_file_and_the_reason) {
    EXPECT_EQ(code_of([&] { files::read(path); }), ENOENT);
    EXPECT_EQ(code_of([&] { files::read(folder.path); }), EISDIR);
    EXPECT_EQ(code_of([&] { files::list(path); }), ENOENT);
    EXPECT_EQ(code_of([&] { files::replace(path + "/x", ""); }), ENOENT);
    // /dev/full exists but is no folder, hence a different reason than for the missing path above.
    EXPECT_EQ(code_of([&] { files::replace("/dev/full/x", ""); }), ENOTDIR);
    EXPECT_EQ(files::read_if_exists(path), std::nullopt);
    EXPECT_THROW(files::read_if_exists(folder.path), files::Error);
    try {
        files::size(path);
        ADD_FAILURE();
    } catch (const files::Error& error) {
        EXPECT_EQ(error.what(), path + ": No such file or directory");
    }
}

TEST_F(Files, moves_and_removes) {
    const std::string other = folder.path + "/a/b/other";
    files::make_folders(folder.path + "/a/b");
    files::make_folders(folder.path + "/a/b");
    files::replace(path, "new");
    files::replace(other, "old");
    files::move(path, other);
    EXPECT_FALSE(files::exists(path));
    EXPECT_EQ(files::read(other), "new");
    // The folder still holds b, and remove takes only empty ones. A thing that is already gone is
    // no error but gives false.
    EXPECT_THROW(files::remove(folder.path + "/a"), files::Error);
    EXPECT_TRUE(files::remove(other));
    EXPECT_FALSE(files::remove(other));
    EXPECT_TRUE(files::remove(folder.path + "/a/b"));
    EXPECT_GT(files::free_space(folder.path), 0u);
}

}  // namespace
