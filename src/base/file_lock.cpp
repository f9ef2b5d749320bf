#include "base/file_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

files::Lock::Lock(const std::string& path)
    : file_(::open((path + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)),
      is_ours_(file_ < 0 || ::flock(file_, LOCK_EX | LOCK_NB) == 0) {}

files::Lock::~Lock() {
    if (file_ >= 0) ::close(file_);
}
