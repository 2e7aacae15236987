#pragma once
#include "game/core/records/FieldNames.h"
#include "game/core/services/ITextureLoader.h"
#include "game/framework/SceneCalls.h"

namespace Halvo {

/// One matter that a large scene looks after, with its own state. The scene's presenter starts it, and answers to the
/// names that it publishes.
class SubPresenter : public Component, protected SceneCalls {
 public:
  virtual void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
    _main = main;
    _textureLoader = std::move(loader);
  }

 protected:
  IMainPresenter& Main() const override { return *_main; }

  WeakRef<ITextureLoader> _textureLoader;

 private:
  WeakRef<IMainPresenter> _main;
};

}  // namespace Halvo
