#pragma once
// Reads and writes whole files. A reader never sees a half-written file.
#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Values.h"

namespace Engine {

/// Thrown when a file can't be read, written, moved or removed.
struct FileError : std::runtime_error {
  FileError(const std::string& text, bool diskFull) : runtime_error(text), DiskFull(diskFull) {}
  bool DiskFull;
};

namespace Files {

using TimePoint = std::chrono::system_clock::time_point;

/// Returns the contents of a file, or null if it doesn't exist or can't be read. The latter is logged.
std::optional<Bytes> Read(const std::string& path);
/// Like Read(), but throws a FileError if the file exists and can't be read. For data that the caller would otherwise
/// take for missing and overwrite.
std::optional<Bytes> ReadOrThrow(const std::string& path);

/// Writes to a temporary file that then replaces the old one. Creates missing folders. On failure throws a FileError
/// and keeps the old file. `lasting`: waits until the disk has stored the file, so that a power cut can't lose it.
void Write(const std::string& path, std::string_view bytes, bool lasting = false);
void Append(const std::string& path, std::string_view bytes);

bool Exists(const std::string& path);
/// Removes a file, or a folder with its contents. Does nothing if the path doesn't exist.
void Remove(const std::string& path);
void Move(const std::string& from, const std::string& to);
void MakeFolder(const std::string& path);

/// Returns the sorted names of the files in a folder. `*` in the pattern matches any number of characters.
std::vector<std::string> List(const std::string& folder, std::string_view pattern = "*");

std::optional<uint64_t> Size(const std::string& path);
std::optional<TimePoint> ModificationTime(const std::string& path);
/// Returns the free bytes on the disk of a path, which needn't exist. Null if unknown.
std::optional<uint64_t> FreeSpace(const std::string& path);

/// Returns whether a relative path from an untrusted source stays inside the folder that it is appended to: it has no
/// "..", ".", empty parts, backslashes or control characters.
bool IsSafePath(std::string_view name);

/// Exclusive lock on a file, against this and other processes. Released by its destructor or when the process ends.
class FileLock {
 public:
  /// Returns null if the file is already locked.
  static std::unique_ptr<FileLock> TryLock(const std::string& path);
  ~FileLock();
  FileLock(const FileLock&) = delete;

 private:
  explicit FileLock(int descriptor) : _descriptor(descriptor) {}
  const int _descriptor;
};

}  // namespace Files
}  // namespace Engine
