#include "game/features/fishing/rod/FishingOpening.h"

#include "engine/base/Format.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/features/fishing/FishingPictures.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/water/FishingFishManager.h"
#include "game/features/fishing/water/FishingGroundView.h"
#include "game/framework/PlaceDownload.h"
#include "game/framework/ViewConfiguration.h"
#include "game/framework/WayOut.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/windows/MistCurtain.h"

namespace Halvo {

FishingFishManager& FishingOpening::Fish() const { return *Host().Get<FishingFishManager>(); }
MistCurtain& FishingOpening::Mist() const { return *Host().Get<MistCurtain>(); }

void FishingOpening::Initialize(IFishingPresenter& presenter, WeakRef<ITextureLoader> pictures) {
  _presenter = presenter;
  _pictures = std::move(pictures);
  _titleImage->SetPosition(ViewConfiguration::SafeAreaLeft() + 8, -8);
  HideUI();
}

// ---- Opening

Task<bool> FishingOpening::ShowUIMotion(std::shared_ptr<AreaEnterData> area, bool isOpenAlready) {
  const auto opened = co_await Try(Open(std::move(area), isOpenAlready));
  if (opened) co_return *opened.Value;
  _presenter->HideDownloadState();
  if (PlayerLeft::Is(opened.Error)) co_return false;
  Log::Exception(opened.Error);
  _presenter->ShowErrorToast("サーバーエラー");
  co_return false;
}

Task<bool> FishingOpening::Open(std::shared_ptr<AreaEnterData> area, bool isOpenAlready) {
  co_await Seconds(0.2);
  co_await Mist().Close(0.6);
  co_await _presenter->AwaitPictures(ClearGarden());
  _presenter->HideFishingInfoScene();
  _avatarView->Hide();
  if (!area || !area->Area || !area->Area->FishingSkelData) throw std::invalid_argument("there is nothing to fish in");
  const AreaEnterAreaData& place = *area->Area;
  if (place.FishingFishData && place.FishingFishData->Size) {
    Fish().UpdateAreaFishMinMax(place.FishingFishData->Size->Min, place.FishingFishData->Size->Max);
  }
  Fish().UpdateFishSignsData(area->Fishing ? area->Fishing->Signs : DataList<FishingSignData>());
  _presenter->SetLoadingText("釣りエリア準備中");
  const auto showTitle = [this] { SetVisible(*_titleImage, _groundView->IsActive()); };
  FishingPictures::LoadTitle(*_titleImage, place.AreaId, _pictures, {*this, showTitle});

  const AreaFishingSkelData names = *place.FishingSkelData;
  std::vector<std::string> parts{names.Background, names.OverBackground, names.OverAvatar, names.Buoy, names.Sign};
  if (!co_await Download(std::move(parts))) co_return false;
  co_await _presenter->AwaitPictures(LoadSkeletons(names));
  _presenter->HideDownloadState();
  if (!isOpenAlready) co_await PutAvatar();
  co_await SetUp();
  co_await RunIn();
  co_return true;
}

Task<> FishingOpening::ClearGarden() {
  _presenter->ResetGardenArea();
  co_await Seconds(0.1);
  ContentLoader* const loader = ContentLoader::Instance();
  if (!loader) co_return;
  _presenter->SetLoadingText("メモリ解放中");
  co_await loader->MemCachePurge();
  _presenter->SetLoadingText("リソース確認中");
  const auto checked = co_await Try(loader->ResourceCheck());
  if (checked.Error) Log::Exception(checked.Error);  // continue with the content that is available
}

Task<bool> FishingOpening::Download(std::vector<std::string> names) {
  const ContentLoader* const loader = ContentLoader::Instance();
  const int64_t size = loader ? loader->GetFishingDownLoadSize(names) : 0;
  if (size <= 0) co_return true;
  bool agrees = true;
  if (PlaceDownload::IsMuch(size)) {
    agrees = co_await _presenter->CheckDownloadSize(Format::F1(double(size) / 1024 / 1024));
  }
  if (agrees) _presenter->SetupDownloadState(size);
  co_return agrees;
}

Task<> FishingOpening::LoadSkeletons(AreaFishingSkelData names) {
  std::vector<Task<>> loads;
  loads.push_back(_groundView->LoadBackgroundSkel(names.Background));
  loads.push_back(_groundView->LoadWaterFrontSkel(names.OverBackground));
  loads.push_back(_groundView->LoadAvatarFrontSkel(names.OverAvatar));
  loads.push_back(_avatarView->LoadBuoySkel(names.Buoy));
  loads.push_back(Fish().LoadFishSkel(names.Sign));
  co_await All(std::move(loads));
  const auto hasTitle = [this] { return !Pictures::IsLoading(*_titleImage); };
  co_await Until(hasTitle);
}

Task<> FishingOpening::PutAvatar() {
  constexpr double TIMEOUT = 30;
  _presenter->StartAvatarSetting();
  _presenter->SetLoadingText("自分のトブ準備中");
  const auto isThere = [this] { return _avatarView->IsLoaded(); };
  const auto put = co_await Try(WithTimeout(TIMEOUT, Until(isThere)));
  _presenter->EndAvatarSetting();
  if (put.Error) std::rethrow_exception(put.Error);
}

Task<> FishingOpening::SetUp() {
  _avatarView->SetPosition(ViewConfiguration::CanvasWidth() / 2, -18);
  co_await Seconds(0.1);
  _groundView->SetupBackgroundSkel();
  _groundView->SetupWaterFrontSkel();
  _presenter->UpdateAvatarSortingOrder();
  _avatarView->SetupBuoySkel();
  _groundView->SetupAvatarFrontSkel();
  OnSetUp();
  SetupBackGroundParameter();
  Fish().PreparationFish();
  _presenter->SetLoadingText("準備完了");
  co_await Seconds(0.3);
}

void FishingOpening::SetupBackGroundParameter() {
  YRImage& ruler = _groundView->AreaRulerImage();
  _lines = ShoreLines::Of(ViewConfiguration::CanvasSize, {ruler.Width(), ruler.Height()});
  ruler.SetSize(_lines.RulerSize.x, _lines.RulerSize.y);
  ruler.SetPosition(_lines.RulerPosition);
  _groundView->UpdateScale(_lines.Scale / 2);
  for (YRSkel* const layer :
       {_groundView->BackgroundSkel(), _groundView->WaterFrontSkel(), _groundView->AvatarFrontSkel()}) {
    if (layer) layer->SetPosition(_lines.RulerPosition);
  }
  Fish().SetSwimLine(_lines.SwimLine());
}

Task<> FishingOpening::RunIn() {
  _presenter->EndAreaLoad();
  ShowUI(true);
  _avatarView->Show();
  _avatarView->ShowLine();
  Fish().StartSwimFish();
  _presenter->HideLoading();
  _groundView->StartAnimation();
  const TaskHandle parting = Start(*this, Mist().Open());
  Run(0, _lines.Walkable + 28, Ease::OutQuad);
  co_await parting;
  if (AvatarView* const avatar = _avatarView->Avatar()) {
    avatar->PlayAction("action_joy", false);
    if (avatar->AvatarEffectManager()) avatar->AvatarEffectManager()->SetWait();
  }
  if (Fish().GetSignsLength() == 0) _presenter->ShowErrorToast("期間限定エリアは終了しました");
}

void FishingOpening::Run(int direction, float to, Ease ease) {
  Motion::Cancel(_avatarView->Host());
  Motion::MoveX(_avatarView->Host(), to, 1).With(ease);
  AvatarView* const avatar = _avatarView->Avatar();
  if (!avatar) return;
  avatar->ChangeDirection(direction);
  avatar->PlayAction("run", true);
  if (avatar->AvatarEffectManager()) avatar->AvatarEffectManager()->SetMove();
}

// ---- Closing

Task<> FishingOpening::HideUIMotion(bool isCancel) {
  if (!isCancel) {
    _avatarView->HideLine();  // the line is drawn for an avatar that faces the water
    Run(1, ViewConfiguration::CanvasWidth() / 2, Ease::InQuad);
    co_await Mist().Close();
    HideUI();
    _avatarView->Hide();
    OnHidden();
  }
  co_await Mist().Open(0.64);
}

void FishingOpening::HideUI() {
  ShowUI(false);
  _hud->FishTxt->Hide();
  _hud->TimerDisplay->Hide();
  _hud->TimerText->SetText("");
}

void FishingOpening::ShowUI(bool on) {
  for (BaseUIComponent* const part : std::initializer_list<BaseUIComponent*>{
           _groundView.Get(), _hud->BaitImage.Get(), _hud->ChumImage.Get(), _hud->ShellImage.Get(),
           _hud->CloseButton.Get(), _hud->FaqButton.Get(), _hud->OpenHitListButton.Get(),
           _hud->OpenFishInformationUIButton.Get()}) {
    SetVisible(*part, on);
  }
  SetVisible(*_titleImage, on && _titleImage->ImageComponent().Picture);
}

REGISTER_COMPONENT(FishingOpening);

}  // namespace Halvo
