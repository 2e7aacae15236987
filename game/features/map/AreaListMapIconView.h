#pragma once
#include "game/protocol/commands/AreaMap.h"
#include "game/ui/toolkit/MenuBalloons.h"
#include "game/ui/toolkit/YRArrow.h"

namespace Halvo {

class ContentLoader;

/// Icon of an area on the map. A mascot hops on it if the area has an open quest.
class AreaListMapIconView final : public BaseUIComponent {
 public:
  bool IsLargeIcon = false;
  /// Position along the curve of AreaListInteractiveContainer, and the one before any dragging.
  float LinePositionlength = 0, DefaultLinePositionLength = 0;

  YRBaseButton& Button() const { return *_button; }
  Halvo::NotificationBalloon& NotificationBalloon() const { return *_notificationBalloon; }
  bool IsQuestTarget() const { return _isQuestTarget; }
  /// Calls `imageFinished` once the picture was loaded or has failed to load.
  void Initialize(std::shared_ptr<AreaMapInfoData> data, WeakRef<ContentLoader> loader, Callback<void()> imageFinished);
  void SetupBaseIconArrow(Vec2 position);
  void HideBaseIconArrow();
  void MotionOver();
  void MotionOut() { Press(false); }
  void MinizouJump();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, IsLargeIcon, _button, _namePlate, _nameText, _questNumberImage, _questNumberText, _minizo, _lockIcon,
           _clearLabel, _typeRibbon, _notificationBalloon, _minizoImage, _minizoEventImage, _minizoArchiveImage);
    field("labelRibbon", _labelRibbon, Optional);
  }

 private:
  Task<> LoadPicture(WeakRef<ContentLoader> loader, Callback<void()> finished);
  void ShowKind();
  void ShowProgress();
  void ShowLock();
  void Press(bool over);

  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _namePlate, _questNumberImage, _minizo, _lockIcon, _labelRibbon, _clearLabel, _typeRibbon;
  WeakRef<YRText> _nameText, _questNumberText;
  WeakRef<Halvo::NotificationBalloon> _notificationBalloon;
  SpriteRef _minizoImage, _minizoEventImage, _minizoArchiveImage;
  WeakRef<YRArrow> _questArrow;
  std::shared_ptr<AreaMapInfoData> _data;
  float _questNumberScale = 1;
  std::optional<Vec2> _questNumberPosition;  // position in the layout
  bool _isQuestTarget = false;
};

}  // namespace Halvo
