#pragma once
// Whole files, by path. What is written appears complete or not at all.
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

/// Something could not be written, moved or removed.
struct FileError : std::runtime_error {
  FileError(const std::string& text, bool diskFull) : runtime_error(text), DiskFull(diskFull) {}
  bool DiskFull;
};

namespace Files {

using Moment = std::chrono::system_clock::time_point;

/// None if it is not there or cannot be read, which the log then tells.
std::optional<Bytes> Read(const std::string& path);
/// The same for what must not be lost: throws a FileError if it is there and can't be read, since whoever took that for
/// none would write a new one over it.
std::optional<Bytes> ReadOrThrow(const std::string& path);

/// Writes aside and then takes the old file's place; makes the folders. Throws a FileError and leaves the old file.
/// Lasting: waits for the disk, so that not even a power cut can lose both the old and the new one.
void Write(const std::string& path, std::string_view bytes, bool lasting = false);
void Append(const std::string& path, std::string_view bytes);

bool Exists(const std::string& path);
/// Also a folder with all it holds. It need not be there.
void Remove(const std::string& path);
void Move(const std::string& from, const std::string& to);
void MakeFolder(const std::string& path);

/// Names of the files in a folder, sorted. `*` in the pattern stands for any number of characters.
std::vector<std::string> List(const std::string& folder, std::string_view pattern = "*");

std::optional<uint64_t> Size(const std::string& path);
std::optional<Moment> Changed(const std::string& path);
/// Bytes that may still be written at or below a path, which need not be there yet. None if that is unknown.
std::optional<uint64_t> FreeSpace(const std::string& path);

/// Whether a name from outside may be put behind a folder: relative, without "..", "." or empty parts.
bool IsSafePath(std::string_view name);

/// Holds a file so that nobody else can, in this or another process, until it dies or its program ends.
class FileLock {
 public:
  /// None if somebody has it.
  static std::unique_ptr<FileLock> TryLock(const std::string& path);
  ~FileLock();
  FileLock(const FileLock&) = delete;

 private:
  explicit FileLock(int number) : _number(number) {}
  const int _number;
};

}  // namespace Files
}  // namespace Engine
