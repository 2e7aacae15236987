#include "game/features/main/start/StartUIView.h"

#include "engine/scene/Kinds.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using Canvases = SceneCanvas::StartUI;

void StartUIView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _prologueView->Initialize();
  _avatarCreateView->Initialize();
  _migration->Initialize();
  _initDownloadView->Initialize();
  _downloadY = _initDownloadView->Y() + ViewConfiguration::SafeAreaBottom();
  _failGameStartView->Initialize();
  for (BaseUIComponent* view : std::initializer_list<BaseUIComponent*>{
           _prologueView.Get(), _gameStartView.Get(), _avatarCreateView.Get(), _migration.Get(), _initDownloadView.Get(),
           _failGameStartView.Get(), _accountLinkPopup.Get(), _unInstallAlertPanel.Get(), _attConfirmView.Get()}) {
    view->Hide();
  }
}

TitleView& StartUIView::CreateTitleView() {
  if (_startView) return *_startView;
  auto& title = UIComponentFactory::Make<TitleView>("start/Title");
  _startView = title;
  AddCanvas(int(Canvases::Title), title, false);
  AddCanvas(int(Canvases::TitleFront), title.Content(), true);
  title.Initialize();
  return title;
}

void StartUIView::DestroyTitleView() {
  if (_startView) _startView->Host().Destroy();
}

void StartUIView::ShowInitDownload() {
  _initDownloadView->SetPosition(_initDownloadView->X(), _downloadY);
  _initDownloadView->Show();
}

void StartUIView::PlayPrologue() {
  constexpr float FOOT = 20;
  _initDownloadView->SetPosition(_initDownloadView->X(), FOOT);
  _prologueView->Play();
  _prologueView->Show();
}

LAYOUT_KIND(StartUIView);

}  // namespace Halvo
