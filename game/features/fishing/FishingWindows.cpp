#include "game/features/fishing/FishingWindows.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/FishingCelebration.h"
#include "game/features/fishing/FishingView.h"
#include "game/features/fishing/dialogs/FishingItemDetailView.h"
#include "game/features/fishing/dialogs/FishingItemGetView.h"
#include "game/features/fishing/dialogs/FishingResultView.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/rod/FishingItemBar.h"
#include "game/features/fishing/rod/FishingShareView.h"
#include "game/features/fishing/water/FishingBucketView.h"
#include "game/features/fishing/water/FishingGroundView.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/ui/toolkit/Hints.h"
#include "game/ui/windows/MultipleTimeWindow.h"

namespace Halvo {

using Canvas = SceneCanvas::Fishing;

static constexpr float HELP_DELAY = 0.24f;

void FishingWindows::Publish(MethodTable& methods) {
  methods.Add("UpdateAbundanceTimer", *this, &FishingWindows::UpdateAbundanceTimer);
  methods.Add("HideAbundanceTimer", [this] { _itemBar->HideAbundanceTimer(); });
  methods.Add("ChangeInfoKey", [this](std::string key) { _fishingInformationUIKey = std::move(key); });
}

void FishingWindows::Initialize(IMainPresenter& main, FishingModel& model) {
  SubPresenter::Initialize(main, {});
  _model = &model;
  ConnectBucket();
  ConnectShare();
  _hud->OpenFishInformationUIButton->OnClick([this] { OpenFishingInfo(); });
  Hints::Connect(*_hud->FaqButton, Main(), "fishing", Canvas::Front);
  _multipleTimeWindow->ShowFaq = [this](std::string code) {
    Hints::Glitter(_multipleTimeWindow->FaqButton().Host(), Canvas::Over);
    Hints::Open(Main(), code);
  };
  _multipleTimeWindow->CloseButton().OnClick([this] { _abundance.Close(); });
}

void FishingWindows::Reset() {
  _fishingInformationUIKey = "fishList";
  _bucketView->Hide();
  _shareView->Hide();
  _itemDetailView->Hide();
  _itemDetailViewLockLayer->Hide();
  _uiLayer->Hide();
  _abundance.Close();
}

FishingView& FishingWindows::View() const { return *Host().Get<FishingView>(); }
FishingCelebration& FishingWindows::Celebration() const { return *Host().Get<FishingCelebration>(); }

// ---- Bucket

void FishingWindows::ConnectBucket() {
  _hud->OpenHitListButton->OnClick([this] { OpenBucket(); });
  _bucketView->Initialize(View().Pictures());
  _bucketView->CloseButton().OnClick([this] {
    _uiLayer->Hide();
    _bucketView->Hide();
  });
  _bucketView->OnTappedFish = [this](auto& fish) {
    _itemDetailViewLockLayer->Show();
    _itemDetailView->UpdateData(*fish);
    _itemDetailView->Show();
  };
  _itemDetailView->CloseButton().OnClick([this] {
    _itemDetailView->Hide();
    _itemDetailViewLockLayer->Hide();
  });
}

void FishingWindows::OpenBucket() {
  Celebration().Continue();
  if (!View().CheckFishingProcessAndStep()) return;
  _uiLayer->Show(true);
  _itemGetView->Hide();
  _bucketView->UpdateData(_model->TodaySum, _model->CurrentSum, _model->GetFishDic);
  _bucketView->Show();
}

void FishingWindows::OpenFishingInfo() {
  Celebration().Continue();
  if (!View().CheckFishingProcessAndStep()) return;
  OpenBehindLoading(ProjectScene::FishingInformationUI(), "OpenScene", _model->AreaId(), _fishingInformationUIKey,
                    _model->IsLimitedArea());
}

// ---- Photo of the catch

void FishingWindows::ConnectShare() {
  _resultView->ShareButton().OnClick([this] { ShowShare(); });
  _itemGetView->OnClose = [this](bool isLastReward) {
    Celebration().HideItemGetView();
    if (isLastReward) AnalyticsManager::Instance().Track(AnalyticsManager::Event_Fishing_Reward_Complete);
  };
  _shareView->CreateAvatar(Main().GetSelfAvatarData()->Code);
  _shareView->SaveButton().OnClick([this] { Start(*this, SavePhotoImage()); });
  _shareView->ShareButton().OnClick([this] { Start(*this, SharePhotoImage()); });
  _shareView->CloseButton().OnClick([this] {
    _uiLayer->Hide();
    _shareView->Hide();
  });
  _shareView->FaqButton().OnClick([this] {
    Hints::Glitter(_shareView->FaqButton().Host(), Canvas::Front);
    PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenQAPage", "option_sp", false, HELP_DELAY);
  });
}

/// Opens the photo. If the catch has brought items, shows the next of these instead.
void FishingWindows::ShowShare() {
  if (Celebration().CheckAndShowGetItemResult()) return;
  _uiLayer->Show(false);
  _shareView->Show();
  if (_model->ShareData) return;
  Send(ShareGetCommand{.Type = "fishing"}, {*this, [this](const auto& reply) { _model->ShareData = reply; }});
}

TextureRef FishingWindows::TakePhoto() const {
  constexpr int WIDTH = 288, HEIGHT = 162;
  const TextureRef photo = Reciprocate(ProjectScene::CommonUI(), "CreateShareImage",
                                       WeakRef<BaseUIComponent>(_shareView->PhotoImage()), WIDTH, HEIGHT)
                               .Or(TextureRef());
  _shareView->OnSavePhotoImage();
  return photo;
}

Task<> FishingWindows::SavePhotoImage() {
  YRThickButton& button = _shareView->SaveButton();
  button.Disable();
  co_await SavePicture(TakePhoto());
  button.Enable();
}

Task<> FishingWindows::SharePhotoImage() {
  YRThickButton& button = _shareView->ShareButton();
  button.Disable();
  const std::string message = _model->ShareData ? _model->ShareData->Message : "";
  const bool isShared = co_await NativePlatformManager::Instance().Share(TakePhoto(), Main().GetZovivuriId(), message);
  if (!isShared) ShowErrorToast("シェアに失敗しました");
  button.Enable();
  Send(FrontLogCommand{.Type = "share_fishing"}, [] {});
}

// ---- Bonus time

void FishingWindows::UpdateAbundanceTimer(std::string text) {
  const bool hasArrived = Ask(ProjectScene::Area(), "IsEndAreaEnterProcess", false);
  if (hasArrived) _itemBar->UpdateAbundanceTimer(std::move(text));
}

void FishingWindows::ShowAbundanceWindow() {
  const auto term = Ask(ProjectScene::AreaUI(), "GetFishingAbundanceTerm", std::shared_ptr<TermData>());
  _multipleTimeWindow->UpdateData("fishing", 2, "", "", "", term);
  _abundance.Open(*_multipleTimeWindow, Canvas::Front);
}

REGISTER_COMPONENT(FishingWindows);

}  // namespace Halvo
