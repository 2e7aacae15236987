#pragma once
#include "engine/device/Device.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// Graphics quality, chosen by the version of the device's system.
class QualityManager final : public ComponentSingleton<QualityManager> {
 public:
  enum class Quality { LOW, MEDIUM, HIGH };
  enum class QualityMaxDeviceType { NONE, IPHONE_5 };

  static void SetQualityMaxDevice(QualityMaxDeviceType type) { Instance()._executeLevel = GetQualityLevel(type); }
  static Quality GetQualityLevel(QualityMaxDeviceType type) {
    return type == QualityMaxDeviceType::IPHONE_5 ? GetQualityLeveliPhone5() : Quality::HIGH;
  }
  static Quality GetQualityLeveliPhone5() {
    const int level = Engine::Device::Current().GetSystemInfo().ApiLevel;
    return level < 11 ? Quality::LOW : level < 18 ? Quality::MEDIUM : Quality::HIGH;
  }
  static Quality QualityLevel() { return Instance()._executeLevel; }

 private:
  void OnAwake() override {
    StayBeyondScene();
    _executeLevel = GetQualityLeveliPhone5();
  }

  Quality _executeLevel = Quality::HIGH;
};

/// Screen size in pixels, updated every frame.
class GameScreen final : public ComponentSingleton<GameScreen> {
 public:
  static int Width() { return Instance()._width; }
  static int Height() { return Instance()._height; }
  void UpdateSize() {
    const auto screen = Engine::Device::Current().Screen();
    _width = screen.Width;
    _height = screen.Height;
  }

 private:
  void OnAwake() override {
    StayBeyondScene();
    UpdateSize();
  }
  void OnUpdate(float) override { UpdateSize(); }

  int _width = 0, _height = 0;
};

}  // namespace QNKit
