#pragma once
#include "game/features/information/InformationAbundanceIcon.h"
#include "game/features/information/InformationEventIcon.h"
#include "game/protocol/commands/Notifications.h"
#include "game/ui/toolkit/YRArrow.h"
#include "game/ui/toolkit/YRBalloon.h"

namespace Halvo {

/// The six icons. Other scenes use the names of EnumNames.
enum class InformationIconKind { News, Event, Base, Spot, Bbs, Abundance };
constexpr auto EnumNames(InformationIconKind) {
  return std::to_array<std::string_view>({"news", "event", "base", "spot", "bbs", "abundance"});
}
inline constexpr std::array INFORMATION_ICON_KINDS{InformationIconKind::News, InformationIconKind::Event,
                                                   InformationIconKind::Base, InformationIconKind::Spot,
                                                   InformationIconKind::Bbs,  InformationIconKind::Abundance};

/// Column of icons at the left edge, with balloons that explain locked icons or show messages of the server.
class InformationListView final : public BaseUIComponent {
 public:
  InformationNewsIcon& NewsIcon() const { return *_newsIcon; }
  InformationEventIcon& EventIcon() const { return *_eventIcon; }
  InformationBaseIcon& BaseIcon() const { return *_baseIcon; }
  InformationBbsIcon& BbsIcon() const { return *_bbsIcon; }
  InformationAbundanceIcon& AbundanceIcon() const { return *_abundanceIcon; }
  InformationSpotQuestIcon& SpotQuestIcon() const { return *_spotQuestIcon; }
  InformationIcon& Icon(InformationIconKind sign) const;

  void Initialize(WeakRef<ITextureLoader> loader);
  void SetData(const InformationGetData& data);
  void ShowUIMotion(bool isAreaEnter);
  void HideUIMotion();

  // ---- Locked icons
  void SetLocked(InformationIconKind sign, bool isLocked);
  void ShowLockBalloon(InformationIconKind sign);
  void HideAllLockBalloon();

  // ---- Messages of the server
  void UpdateNotificationBalloon(const NotificationInformationUIData& data);
  void DropNotificationBalloon(InformationIconKind sign);

  /// Creates the arrow that shows new players where the story is.
  void SetupBaseIconArrow();
  void DropBaseIconArrow();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _newsIcon, _eventIcon, _baseIcon, _bbsIcon, _abundanceIcon, _spotQuestIcon);
  }

 private:
  using Balloons = std::array<WeakRef<YRBalloon>, INFORMATION_ICON_KINDS.size()>;

  void Stop();
  void SetupBalloon(WeakRef<YRBalloon>& balloon, InformationIconKind sign, std::string text, bool isLock);
  void ShowNotificationBalloon(float delay);

  WeakRef<InformationNewsIcon> _newsIcon;
  WeakRef<InformationEventIcon> _eventIcon;
  WeakRef<InformationBaseIcon> _baseIcon;
  WeakRef<InformationBbsIcon> _bbsIcon;
  WeakRef<InformationAbundanceIcon> _abundanceIcon;
  WeakRef<InformationSpotQuestIcon> _spotQuestIcon;
  Balloons _lockBalloons, _notificationBalloons;  // created when first needed
  WeakRef<YRArrow> _baseIconArrow;
  bool _isShowedUI = false;
};

}  // namespace Halvo
