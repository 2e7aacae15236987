#pragma once
#include <memory>
#include <string>

#include "engine/base/Values.h"

struct Mix_Chunk;

namespace Engine {

/// A sound in OGG or WAV format. Clips from Resources are already loaded.
class Clip {
 public:
  const std::string Name;

  Clip(std::string name, Bytes file) : Name(std::move(name)), _file(std::move(file)) {}
  /// Unpacks the sound. Returns false if the file is damaged or longer than ten minutes. May be called on any thread.
  bool Load();
  bool Loaded() const { return _samples != nullptr; }
  /// Frees the unpacked sound. Sources that are playing it continue.
  void Unload() { _samples = nullptr; }
  /// Returns the length in seconds, or 0 if the clip isn't loaded.
  double Length() const;

 private:
  friend class Voice;
  const Bytes _file;
  std::shared_ptr<Mix_Chunk> _samples;
};
using ClipRef = std::shared_ptr<Clip>;

}  // namespace Engine
