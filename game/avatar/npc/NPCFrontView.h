#pragma once
#include "game/avatar/rig/AvatarFrontView.h"

namespace Halvo {

/// Rig of NPCs. It has no back, and one layer for the whole face.
struct NPCFrontLayerConfiguration final : AvatarLayerConfiguration {
  NPCFrontLayerConfiguration();
  static const std::shared_ptr<const IAvatarConfiguration>& Shared();
};

/// Front view of an NPC. Blinking and talking are sequences of complete faces.
class NPCFrontView final : public AvatarFrontView {
 public:
  using AvatarFrontView::SetSprite;
  void SetSprite(const SpriteList& spriteList) override;
  /// Shows a face, for example "smile2". Unknown names are ignored.
  void UpdateAspect(const std::string& label) override;
  void EyeBlink() override;
  /// Plays a talking animation until another face is shown. Shows a still face if there is no such animation.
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
  SpriteList BlinkFrames(const SpriteList&) const override { return {}; }

 private:
  void Action();
  Task<> PlayFaces(SpriteList frames, double pause);

  OrderedMap<std::shared_ptr<SpriteData>> _labelDic;
  OrderedMap<SpriteList> _frameDic;  // faces that are animations
  std::string _currentLabel;
  ScopedSubscription _faces;
};

}  // namespace Halvo
