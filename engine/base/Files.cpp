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
constexpr std::string_view ASIDE = ".part~";

class File {
 public:
  File(const std::string& path, int flags) : _path(path), _number(open(path.c_str(), flags | O_CLOEXEC, 0666)) {}
  ~File() {
    if (_number >= 0) close(_number);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;
  explicit operator bool() const { return _number >= 0; }
  int Number() const { return _number; }

  void Write(std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t done = write(_number, bytes.data(), bytes.size());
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
  int _number;
};

void Check(const char* what, const std::string& path, const std::error_code& error) {
  if (error) File::Fail(what, path, error.value());
}

std::string FolderOf(const std::string& path) { return fs::path(path).parent_path().string(); }

bool SameFile(int number, const std::string& path) {
  struct stat open, named;
  return fstat(number, &open) == 0 && stat(path.c_str(), &named) == 0 && open.st_ino == named.st_ino &&
         open.st_dev == named.st_dev;
}

}  // namespace

std::optional<Bytes> ReadOrThrow(const std::string& path) {
  const File file(path, O_RDONLY);
  struct stat facts {};
  if (!file && (errno == ENOENT || errno == ENOTDIR)) return {};
  if (!file || fstat(file.Number(), &facts) != 0) file.Fail("read");
  if (!S_ISREG(facts.st_mode)) throw FileError("cannot read " + path + ": no plain file", false);
  Bytes bytes(facts.st_size + 1, '\0');  // one more byte, so that the last read() finds the end of the file
  size_t size = 0;
  for (;;) {
    if (size == bytes.size()) bytes.resize(size * 2);  // the file is growing, or reports no size, as in /proc
    const ssize_t got = read(file.Number(), bytes.data() + size, bytes.size() - size);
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
  const int number = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  if (number < 0) File::Fail("write", path, errno);
  if (flock(number, LOCK_EX | LOCK_NB) == 0) return std::unique_ptr<FileLock>(new FileLock(number));
  close(number);
  return nullptr;
}
FileLock::~FileLock() { close(_number); }

void Write(const std::string& path, std::string_view bytes, bool lasting) {
  MakeFolder(FolderOf(path));
  const std::string aside = path + std::string(ASIDE);
  for (;;) {
    // Another thread or process that writes the same file waits here for its turn.
    File file(aside, O_WRONLY | O_CREAT);
    if (!file || flock(file.Number(), LOCK_EX) != 0) file.Fail("write");
    if (!SameFile(file.Number(), aside)) continue;  // the previous writer has just renamed this temporary file
    try {
      if (ftruncate(file.Number(), 0) != 0) file.Fail("write");
      file.Write(bytes);
      if (lasting && fsync(file.Number()) != 0) file.Fail("write");
      if (rename(aside.c_str(), path.c_str()) != 0) File::Fail("write", path, errno);
    } catch (...) {
      unlink(aside.c_str());
      throw;
    }
    if (lasting) {
      if (const File folder(FolderOf(path).empty() ? "." : FolderOf(path), O_RDONLY); folder) fsync(folder.Number());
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
  const std::string aside = path + ".gone";  // renamed first if other threads keep creating files in the folder
  for (int turn = 0; error && turn < 5; ++turn) {
    if (error != std::errc::directory_not_empty && error != std::errc::no_such_file_or_directory) break;
    fs::remove_all(aside, error);
    if (error) continue;
    fs::rename(path, aside, error);
    if (error == std::errc::no_such_file_or_directory) return;
    if (!error) fs::remove_all(aside, error);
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
    if (!name.ends_with(ASIDE) && Strings::Matches(name, pattern) && at->is_regular_file(ignored)) {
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

std::optional<Moment> Changed(const std::string& path) {
  struct stat facts;
  if (stat(path.c_str(), &facts) != 0) return {};
  const auto time = std::chrono::seconds(facts.st_mtim.tv_sec) + std::chrono::nanoseconds(facts.st_mtim.tv_nsec);
  return Moment(std::chrono::duration_cast<Moment::duration>(time));
}

std::optional<uint64_t> FreeSpace(const std::string& path) {
  std::error_code error;
  fs::path place = fs::absolute(path, error);
  while (place.has_relative_path() && !fs::exists(place, error)) place = place.parent_path();
  const auto space = fs::space(place, error);
  return error ? std::nullopt : std::optional<uint64_t>(space.available);
}

bool IsSafePath(std::string_view name) {
  if (std::ranges::any_of(name, [](char c) { return c == '\\' || static_cast<unsigned char>(c) < 0x20; })) return false;
  const auto parts = Strings::Split(name, '/');
  return std::ranges::none_of(parts, [](auto part) { return part.empty() || part == "." || part == ".."; });
}

}  // namespace Engine::Files
