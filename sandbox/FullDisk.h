#pragma once
#include <sqlite3.h>
#include <sys/types.h>

#include <cerrno>

namespace Sandbox {

/// For tests: prevents SQLite from writing to any database while it exists.
class FullDisk {
 public:
  FullDisk() {
    constexpr auto REFUSE = [](int, const void*, size_t) -> ssize_t {
      errno = ENOSPC;
      return -1;
    };
    Write(reinterpret_cast<sqlite3_syscall_ptr>(+REFUSE));
  }
  ~FullDisk() { Write(nullptr); }

 private:
  static void Write(sqlite3_syscall_ptr function) {
    sqlite3_vfs* const files = sqlite3_vfs_find(nullptr);
    for (const char* name : {"write", "pwrite", "pwrite64"}) files->xSetSystemCall(files, name, function);
  }
};

}  // namespace Sandbox
