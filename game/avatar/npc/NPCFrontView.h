#pragma once
#include "game/avatar/rig/AvatarFrontView.h"

namespace Halvo {

/// The rig of people of the town. They have no back, and one layer for the whole face.
struct NPCFrontLayerConfiguration final : AvatarLayerConfiguration {
  NPCFrontLayerConfiguration();
  static const std::shared_ptr<const IAvatarConfiguration>& Shared();
};

/// Somebody of the town from the front. Blinking and talking are faces that take turns.
class NPCFrontView final : public AvatarFrontView {
 public:
  using AvatarFrontView::SetSprite;
  void SetSprite(const SpriteList& spriteList) override;
  /// Shows a face: "smile2". One that there isn't changes nothing.
  void UpdateAspect(const std::string& label) override;
  void EyeBlink() override;
  /// Moves the mouth until something else begins, or just shows a face.
  void Talk(const std::string& talkCode) override;
  void StopExpressionAction() { _faces.Cancel(); }

  void MouthDefault() override {}
  void MouthOpen() override {}
  void MouthSmile() override {}
  void MouthHe() override {}
  void EyebrowDefault() override {}
  void EyebrowAngry() override {}
  void EyebrowSad() override {}

 protected:
  SpriteList LidFrames(const SpriteList&) const override { return {}; }

 private:
  void Action();
  Task<> PlayFaces(SpriteList frames, double pause);

  OrderedMap<std::shared_ptr<SpriteData>> _labelDic;
  OrderedMap<SpriteList> _frameDic;  // of those that move
  std::string _currentLabel;
  ScopedSubscription _faces;
};

}  // namespace Halvo
