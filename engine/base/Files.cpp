#include "engine/base/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"

namespace Engine::Files {
namespace {

namespace fs = std::filesystem;

/// Suffix of temporary files, which List() leaves out.
constexpr std::string_view TEMPORARY_SUFFIX = ".part~";

class File {
 public:
  File(const std::string& path, int flags) : _path(path), _descriptor(open(path.c_str(), flags | O_CLOEXEC, 0666)) {}
  ~File() {
    if (_descriptor >= 0) close(_descriptor);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;
  explicit operator bool() const { return _descriptor >= 0; }
  int Descriptor() const { return _descriptor; }

  void Write(std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t done = write(_descriptor, bytes.data(), bytes.size());
      if (done > 0) bytes.remove_prefix(done);
      else if (errno != EINTR) Fail("write");
    }
  }

  [[noreturn]] void Fail(const char* what) const { Fail(what, _path, errno); }
  [[noreturn]] static void Fail(const char* what, const std::string& path, int error) {
    const bool full = error == ENOSPC || error == EDQUOT;
    throw FileError(std::string("cannot ") + what + ' ' + path + ": " + std::strerror(error), full);
  }

 private:
  std::string _path;
  int _descriptor;
};

void Check(const char* what, const std::string& path, const std::error_code& error) {
  if (error) File::Fail(what, path, error.value());
}

std::string FolderOf(const std::string& path) { return fs::path(path).parent_path().string(); }

bool SameFile(int descriptor, const std::string& path) {
  struct stat open, named;
  return fstat(descriptor, &open) == 0 && stat(path.c_str(), &named) == 0 && open.st_ino == named.st_ino &&
         open.st_dev == named.st_dev;
}

}  // namespace

std::optional<Bytes> ReadOrThrow(const std::string& path) {
  const File file(path, O_RDONLY);
  struct stat status {};
  if (!file && (errno == ENOENT || errno == ENOTDIR)) return {};
  if (!file || fstat(file.Descriptor(), &status) != 0) file.Fail("read");
  if (!S_ISREG(status.st_mode)) throw FileError("cannot read " + path + ": not a regular file", false);
  Bytes bytes(status.st_size + 1, '\0');  // one more byte, so that the last read() finds the end of the file
  size_t size = 0;
  for (;;) {
    if (size == bytes.size()) bytes.resize(size * 2);  // the file is growing, or reports no size, as in /proc
    const ssize_t got = read(file.Descriptor(), bytes.data() + size, bytes.size() - size);
    if (got == 0) break;
    if (got > 0) size += got;
    else if (errno != EINTR) file.Fail("read");
  }
  bytes.resize(size);
  return bytes;
}

std::optional<Bytes> Read(const std::string& path) {
  try {
    return ReadOrThrow(path);
  } catch (const FileError& e) {
    Log::Warning(e.what());
  }
  return {};
}

std::unique_ptr<FileLock> FileLock::TryLock(const std::string& path) {
  MakeFolder(FolderOf(path));
  const int descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  if (descriptor < 0) File::Fail("write", path, errno);
  if (flock(descriptor, LOCK_EX | LOCK_NB) == 0) return std::unique_ptr<FileLock>(new FileLock(descriptor));
  close(descriptor);
  return nullptr;
}
FileLock::~FileLock() { close(_descriptor); }

void Write(const std::string& path, std::string_view bytes, bool lasting) {
  MakeFolder(FolderOf(path));
  const std::string temporary = path + std::string(TEMPORARY_SUFFIX);
  for (;;) {
    // Another thread or process that writes the same file waits here for its turn.
    File file(temporary, O_WRONLY | O_CREAT);
    if (!file || flock(file.Descriptor(), LOCK_EX) != 0) file.Fail("write");
    if (!SameFile(file.Descriptor(), temporary)) continue;  // the previous writer has just renamed this temporary file
    try {
      if (ftruncate(file.Descriptor(), 0) != 0) file.Fail("write");
      file.Write(bytes);
      if (lasting && fsync(file.Descriptor()) != 0) file.Fail("write");
      if (rename(temporary.c_str(), path.c_str()) != 0) File::Fail("write", path, errno);
    } catch (...) {
      unlink(temporary.c_str());
      throw;
    }
    if (lasting) {
      if (const File folder(FolderOf(path).empty() ? "." : FolderOf(path), O_RDONLY); folder)
        fsync(folder.Descriptor());
    }
    return;
  }
}

void Append(const std::string& path, std::string_view bytes) {
  MakeFolder(FolderOf(path));
  File file(path, O_WRONLY | O_CREAT | O_APPEND);
  if (!file) file.Fail("write");
  file.Write(bytes);
}

bool Exists(const std::string& path) {
  std::error_code error;
  return fs::exists(path, error);
}

void Remove(const std::string& path) {
  std::error_code error;
  fs::remove_all(path, error);
  // If other threads keep creating files in the folder, it is renamed before it is removed.
  const std::string temporary = path + ".gone";
  for (int attempt = 0; error && attempt < 5; ++attempt) {
    if (error != std::errc::directory_not_empty && error != std::errc::no_such_file_or_directory) break;
    fs::remove_all(temporary, error);
    if (error) continue;
    fs::rename(path, temporary, error);
    if (error == std::errc::no_such_file_or_directory) return;
    if (!error) fs::remove_all(temporary, error);
  }
  Check("remove", path, error);
}

void Move(const std::string& from, const std::string& to) {
  MakeFolder(FolderOf(to));
  std::error_code error;
  fs::rename(from, to, error);
  Check("move", from, error);
}

void MakeFolder(const std::string& path) {
  if (path.empty()) return;
  std::error_code error;
  fs::create_directories(path, error);
  Check("make", path, error);
}

std::vector<std::string> List(const std::string& folder, std::string_view pattern) {
  std::vector<std::string> names;
  std::error_code error;
  for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    std::string name = at->path().filename().string();
    std::error_code ignored;
    if (!name.ends_with(TEMPORARY_SUFFIX) && Strings::Matches(name, pattern) && at->is_regular_file(ignored)) {
      names.push_back(std::move(name));
    }
  }
  std::sort(names.begin(), names.end());
  return names;
}

std::optional<uint64_t> Size(const std::string& path) {
  std::error_code error;
  const uint64_t size = fs::file_size(path, error);
  return error ? std::nullopt : std::optional(size);
}

std::optional<TimePoint> ModificationTime(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) != 0) return {};
  const auto time = std::chrono::seconds(status.st_mtim.tv_sec) + std::chrono::nanoseconds(status.st_mtim.tv_nsec);
  return TimePoint(std::chrono::duration_cast<TimePoint::duration>(time));
}

std::optional<uint64_t> FreeSpace(const std::string& path) {
  std::error_code error;
  fs::path existing = fs::absolute(path, error);
  while (existing.has_relative_path() && !fs::exists(existing, error)) existing = existing.parent_path();
  const auto space = fs::space(existing, error);
  return error ? std::nullopt : std::optional<uint64_t>(space.available);
}

bool IsSafePath(std::string_view name) {
  if (std::ranges::any_of(name, [](char c) { return c == '\\' || static_cast<unsigned char>(c) < 0x20; })) return false;
  const auto parts = Strings::Split(name, '/');
  return std::ranges::none_of(parts, [](auto part) { return part.empty() || part == "." || part == ".."; });
}

}  // namespace Engine::Files
