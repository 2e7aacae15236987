#pragma once
#include "game/features/garden/AreaUITopic.h"

namespace Halvo {

class YRRichButton;

/// A finger shows new players where gardening begins, and then what the garden waits for, each once.
class FirstSteps final : public AreaUITopic {
 public:
  void WillEnterArea() override;
  void DidEnterArea() override { Point(false); }
  void OnOpenGardeningMenu() override { Point(true); }
  void OnCloseGardeningMenu() override { Point(false); }

  void Describe(auto& field) { Component::Describe(field); }

 private:
  void Point(bool isMenuOpen) const;
  /// Null if the player knows all of them.
  YRRichButton* NextTool() const;
};

}  // namespace Halvo
