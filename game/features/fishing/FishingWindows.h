#pragma once
#include "game/features/fishing/FishingModel.h"
#include "game/framework/SceneTopic.h"
#include "game/framework/SceneWindow.h"

namespace Halvo {

class FishingBucketView;
class FishingCelebration;
class FishingFrontUILayer;
class FishingHud;
class FishingItemBar;
class FishingItemDetailView;
class FishingItemGetView;
class FishingResultView;
class FishingShareView;
class FishingView;
class MultipleTimeWindow;
class YRImage;

/// What can be looked at beside fishing: the bucket, a photo of the catch, the bonus time, the fish book and the help.
class FishingWindows final : public SceneTopic {
 public:
  void Initialize(IMainPresenter& main, FishingModel& model);
  void ShowAbundanceWindow();
  void UpdateAbundanceTimer(std::string text);
  /// Another spot: the book opens at the fish again.
  void Reset();
  void Publish(Calls& calls) override;

  void Describe(auto& field) {
    SceneTopic::Describe(field);
    FIELDS(field, _hud, _itemBar, _uiLayer, _bucketView, _itemDetailView, _itemDetailViewLockLayer, _itemGetView,
           _resultView, _shareView, _multipleTimeWindow);
  }

 private:
  FishingView& View() const;
  FishingCelebration& Celebration() const;
  void ConnectBucket();
  void ConnectShare();
  void OpenBucket();
  void OpenFishingInfo();
  void ShowShare();
  TextureRef TakePhoto() const;
  Task<> SavePhotoImage();
  Task<> SharePhotoImage();

  Ref<FishingHud> _hud;
  Ref<FishingItemBar> _itemBar;
  Ref<FishingFrontUILayer> _uiLayer;
  Ref<FishingBucketView> _bucketView;
  Ref<FishingItemDetailView> _itemDetailView;
  Ref<YRImage> _itemDetailViewLockLayer;
  Ref<FishingItemGetView> _itemGetView;
  Ref<FishingResultView> _resultView;
  Ref<FishingShareView> _shareView;
  Ref<MultipleTimeWindow> _multipleTimeWindow;
  FishingModel* _model = nullptr;
  std::string _fishingInformationUIKey = "fishList";  // the page of the book
  SceneWindow _abundance;
};

}  // namespace Halvo
