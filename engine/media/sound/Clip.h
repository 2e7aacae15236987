#pragma once
#include <memory>
#include <string>

#include "engine/base/Values.h"

struct Mix_Chunk;

namespace Engine {

/// A sound, from OGG or WAV. As a resource it arrives loaded.
class Clip {
 public:
  const std::string Name;

  Clip(std::string name, Bytes file) : Name(std::move(name)), _file(std::move(file)) {}
  /// Unpacks it, on any thread. False if the file is damaged or lasts longer than ten minutes.
  bool Load();
  bool Loaded() const { return _samples != nullptr; }
  /// Gives most of its memory back. Who plays it meanwhile plays on.
  void Unload() { _samples = nullptr; }
  /// In seconds; 0 while it is not loaded.
  double Length() const;

 private:
  friend class Voice;
  const Bytes _file;
  std::shared_ptr<Mix_Chunk> _samples;
};
using ClipRef = std::shared_ptr<Clip>;

}  // namespace Engine
