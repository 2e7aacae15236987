#pragma once
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/protocol/commands/Notifications.h"

namespace Halvo {

/// Shows notification badges at the gardening menu and the fishing button, and bonus times in which items are
/// multiplied.
class GardenNotices final : public AreaUISubPresenter {
 public:
  using AreaUISubPresenter::Initialize;
  void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void DidEnterArea() override;
  void OnOpenGardeningMenu() override;
  void OnCloseGardeningMenu() override;

 private:
  using Multiple = std::shared_ptr<AbundanceEventMagnificationData>;

  // ---- Fishing
  void OnNotificationCheckFishing(std::shared_ptr<NotificationFishingDataList> badges);
  void StartCountFishingAbundance(std::shared_ptr<TermData> term);
  void UpdateFishingAbundance();
  void EndFishingAbundance();
  template <class... A> void CallFishingScenes(MethodName method, A... with) const;
  void OnClickFishing();

  // ---- Bonus times
  void RequestAbundanceStatus(bool isLogin);
  void UpdateAndShowMultipleTimeView(Multiple data, bool isLogin);
  static bool IsMultipleTimeShowable();
  void ShowMultipleTimeWindow(const AbundanceEventMagnificationData& data);
  void HideMultipleTimeWindow();

  std::shared_ptr<TermData> _fishingAbundanceTerm;
  ScopedSubscription _fishingAbundanceTimer;
};

}  // namespace Halvo
