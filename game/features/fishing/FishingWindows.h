#pragma once
#include "game/features/fishing/FishingModel.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/SubPresenter.h"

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

/// Windows beside the fishing itself: the bucket, a photo of the catch, the bonus time, the fish book and the help.
class FishingWindows final : public SubPresenter {
 public:
  void Initialize(IMainPresenter& main, FishingModel& model);
  void ShowAbundanceWindow();
  void UpdateAbundanceTimer(std::string text);
  /// Closes all windows. The book opens at its first page the next time.
  void Reset();
  void Publish(MethodTable& methods) override;

  void Describe(auto& field) {
    SubPresenter::Describe(field);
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

  WeakRef<FishingHud> _hud;
  WeakRef<FishingItemBar> _itemBar;
  WeakRef<FishingFrontUILayer> _uiLayer;
  WeakRef<FishingBucketView> _bucketView;
  WeakRef<FishingItemDetailView> _itemDetailView;
  WeakRef<YRImage> _itemDetailViewLockLayer;
  WeakRef<FishingItemGetView> _itemGetView;
  WeakRef<FishingResultView> _resultView;
  WeakRef<FishingShareView> _shareView;
  WeakRef<MultipleTimeWindow> _multipleTimeWindow;
  FishingModel* _model = nullptr;
  std::string _fishingInformationUIKey = "fishList";  // page at which the book opens
  ModalOpener _abundance;
};

}  // namespace Halvo
