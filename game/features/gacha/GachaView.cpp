#include "game/features/gacha/GachaView.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Canvas.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void GachaView::Initialize(const std::string& sceneName, GachaTopView::PictureLoader loader) {
  BaseView::Initialize(sceneName);
  const auto pictures = UITextureLoader();
  _currentGachaView->Initialize(pictures, std::move(loader));
  _gachaListView->Initialize(pictures);
  _selectView->Initialize(pictures);
  _resultView->Initialize(pictures);
  _consecutiveResultView->Initialize(pictures);
  _detailView->Initialize(pictures);
  _itemWindow->Initialize(pictures);
  _confirmView->Initialize();
  _retryView->Initialize();
  _lunePartView->Initialize();
  Mirror().Initialize();
  Mirror().OnClickBackButton = [this] {
    _fittingView->Hide();
    _itemWindow->Show();
  };
  Stage().Initialize();
  FollowCanvases();
  HidePanel();
  _closeButton->Hide();
  _closeButton->SetPosition(-40 - ViewConfiguration::SafeAreaRight(), -4);
}

/// Keeps the skeletons between the canvases when these are sorted anew, as on the way home after a lost connection.
void GachaView::FollowCanvases() {
  const auto first = [this] { return SceneCanvasManager::Instance().GetSortingOrder(_sceneName, 0); };
  SceneCanvasManager::Instance().OrderChanged.Subscribe(*this, [this, first, before = first()]() mutable {
    const int now = first();
    if (now == 0) return;  // the scene is closing
    const int moved = now - std::exchange(before, now);
    for (auto* const skel : Host().FindAllInSubtree<YRSkel>()) skel->SetForceSortingOrder(skel->SortingOrder() + moved);
  });
}

void GachaView::UpdateTopData(const GachaTopData& data, const std::string& currentCode) {
  for (auto& gacha : data.List) {
    gacha->TesselCoin = data.TesselCoin;
    gacha->Lune = data.Lune;
  }
  _hasGachaList = true;
  _gachaListView->UpdateData(data.List, currentCode);
  constexpr float BESIDE_THE_LIST = 74;
  _currentGachaView->SetListMode();
  _currentGachaView->SetPosition(BESIDE_THE_LIST, _currentGachaView->Y());
}

void GachaView::UpdateData(const std::shared_ptr<GachaListData>& gacha) {
  if (!_hasGachaList) {
    _currentGachaView->SetSingleMode();
    _currentGachaView->SetPosition(0, _currentGachaView->Y());
  }
  _currentGachaView->UpdateData(*gacha);
  _currencyView->UpdateData(*gacha);
  _detailView->UpdateData(gacha);
}

// ---- Showing and hiding

Task<> GachaView::ShowUIMotion(bool hasPanel) {
  co_await Seconds(0.2);
  co_await Curtain().Close();
  if (hasPanel) ShowTop();
  else Stage().Show();
  co_await Curtain().Open();
}

Task<> GachaView::HideUIMotion() {
  co_await Curtain().Close();
  HidePanel();
  HideResults();
  _closeButton->Hide();
  Stage().Hide();
  co_await Curtain().Open();
}

void GachaView::ShowTop() {
  HideResults();
  ShowPanel();
  Stage().Show();
  Stage().ShowIdle();
}

void GachaView::ShowPanel() {
  _gachaListView->Host().SetActive(_hasGachaList);
  _currentGachaView->Show();
  _currentGachaView->StopUIMotion();
  _currentGachaView->StartUIMotion();
  _currencyView->Show();
  _title->SetActive(true);
  _faqButton->Show();
  _closeButton->Show();
}

void GachaView::HidePanel() {
  _gachaListView->Hide();
  _currentGachaView->Hide();
  _currencyView->Hide();
  _title->SetActive(false);
  _faqButton->Hide();
}

void GachaView::HideResults() {
  Stage().HideSpirit();
  _selectView->Reset();
  _selectView->Hide();
  _resultView->Hide();
  _consecutiveResultView->Reset();
  _consecutiveResultView->Hide();
}

// ---- Windows

void GachaView::ShowDetail(bool isSeekItemList) {
  Motion::Cancel(_detailView->Host());
  _detailView->SetPosition(0, 0);
  _detailView->Show(false);
  _detailView->SetSeekPositon(isSeekItemList);
}

void GachaView::ShowBonusDetailUIMotion() {
  _detailView->Show(true);
  _detailView->SetSeekPositon(false);
  _detailView->SetPosition(0, -(ViewConfiguration::CanvasHeight() + _detailView->Height()) / 2);
  Motion::MoveY(_detailView->Host(), 0, 0.94f).With(MotionParameter::Instance().UIPanelShowEase);
}

void GachaView::HideItemWindow() {
  _detailLockLayer->Hide();
  _fittingView->Hide();
}

void GachaView::TryOn(const BaseItemData& item, const AvatarData& dressed) {
  constexpr float SIZE = 150;
  _itemWindow->Hide();
  _fittingView->Show();
  Mirror().UpdateData(item);
  Mirror().UpdateAvatar(
      dressed, SIZE, SceneCanvasManager::Instance().GetSortingOrder(_sceneName, int(SceneCanvas::Gacha::FrontEffect)));
}

// ---- Draws

Task<> GachaView::ShowDrawingView(Draw draw, bool isConsecutive) {
  _isDecided = false;
  _spiritDir = -1;
  HideResults();
  _closeButton->Hide();
  co_await Stage().Draw(draw, isConsecutive);
  if (!isConsecutive) {
    _selectView->Show();
    _selectView->UpdateData(*draw);
    co_return;
  }
  _consecutiveResultView->Show();
  co_await _consecutiveResultView->ShowItems(draw);
  Stage().PlayJoy(true);
  _consecutiveResultView->TransitionToResult();
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceGachaFix);
  _closeButton->Show();
}

void GachaView::OnChoiceThumbnail(int index) {
  if (_isDecided || std::exchange(_spiritDir, index) == index) return;
  Stage().LookAt(index);
  _selectView->OnChoiceThumbnail(index);
}

bool GachaView::Decide(int index) {
  if (std::exchange(_isDecided, true)) return false;
  _selectView->SetDecided(index, true);
  return true;
}

void GachaView::TakeBackDecision(int index) {
  _isDecided = false;
  _selectView->SetDecided(index, false);
}

Task<> GachaView::ShowChosen(int index, std::shared_ptr<GachaItemData> item, std::shared_ptr<GachaListData> gacha) {
  Stage().PlayJoy(false);
  co_await _selectView->OnTransitionToResult(index);
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceGachaFix);
  _selectView->Hide();
  _resultView->UpdateData(*item, *gacha);
  _resultView->ShowResult();
  _closeButton->Show();
}

REGISTER_COMPONENT(GachaView);

}  // namespace Halvo
