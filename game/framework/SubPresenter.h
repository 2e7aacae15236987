#pragma once
#include "game/core/records/FieldNames.h"
#include "game/core/services/ITextureLoader.h"
#include "game/framework/SceneCalls.h"

namespace Halvo {

/// Part of a large scene's presenter that handles one topic and its state. The scene's presenter initializes it and
/// publishes its methods.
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
