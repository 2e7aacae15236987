#include "game/features/main/start/StartUIView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using Canvases = SceneCanvas::StartUI;

void StartUIView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _prologueView->Initialize();
  _migration->Initialize();
  _initDownloadView->Initialize();
  _downloadY = _initDownloadView->Y() + ViewConfiguration::SafeAreaBottom();
  _failGameStartView->Initialize();
  for (BaseUIComponent* view : std::initializer_list<BaseUIComponent*>{
           _prologueView.Get(), _gameStartView.Get(), _migration.Get(), _initDownloadView.Get(),
           _failGameStartView.Get(), _accountLinkPopup.Get(), _unInstallAlertPanel.Get(), _lostGardenPanel.Get(),
           _attConfirmView.Get()}) {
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

AvatarCreateView& StartUIView::CreateAvatarCreateView() {
  auto& view = UIComponentFactory::Make<AvatarCreateView>("start/AvatarCreate");
  _avatarCreateView = view;
  AddCanvas(int(Canvases::FrontAvatar), view, false);
  view.Initialize();
  view.Hide();
  return view;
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

SelectAccountLinkView& StartUIView::CreateSelectAccountLinkView() {
  if (_selectAccountLinkView) return *_selectAccountLinkView;
  const Vec2 canvas{ViewConfiguration::CanvasWidth(), ViewConfiguration::CanvasHeight()}, size{382, 296};
  auto& view = UIComponentFactory::Instance().CreateBaseComponent(size.x, size.y).Host().Add<SelectAccountLinkView>();
  view.Host().Name = "SelectAccountLinkView";
  view.Initialize();
  view.SetPosition((canvas.x - size.x) / 2, (size.y - canvas.y) / 2);
  AddCanvas(int(Canvases::Front), view, false);
  _selectAccountLinkView = view;
  return view;
}

void StartUIView::HideSelectAccountLinkView() {
  if (_selectAccountLinkView) _selectAccountLinkView->Hide();
}

TutorialGuidanceView& StartUIView::CreateTutorialGuidanceView() {
  if (_tutorialGuidanceView) return *_tutorialGuidanceView;
  auto& view = UIComponentFactory::Instance().CreateBaseComponent(0, 0).Host().Add<TutorialGuidanceView>();
  view.Host().Name = "TutorialGuidanceView";
  view.Initialize();
  view.SetPosition(ViewConfiguration::CanvasWidth() - view.Width(), 0);
  AddCanvas(int(Canvases::TitleSkel), view, false);
  _tutorialGuidanceView = view;
  return view;
}

void StartUIView::ShowTutorialGuidanceView(std::string text) {
  auto& view = CreateTutorialGuidanceView();
  view.UpdateText(std::move(text));
  view.Show();
}

void StartUIView::HideTutorialGuidanceView() {
  if (_tutorialGuidanceView) _tutorialGuidanceView->Hide();
}

void StartUIView::ShowTouchScreen() {
  if (!_touchScreen) {
    const Vec2 canvas{ViewConfiguration::CanvasWidth(), ViewConfiguration::CanvasHeight()};
    _touchScreen = UIComponentFactory::Instance().CreateButton(canvas.x, canvas.y, 0, 0);
    _touchScreen->OnTappedHandler = {*this, [this](const Pointer& pointer) { TouchScreenEventHandler(pointer); }};
    AddCanvas(int(Canvases::Front), *_touchScreen, false);
  }
  _touchScreen->Show();
}

void StartUIView::HideTouchScreen() {
  if (_touchScreen) _touchScreen->Hide();
}

REGISTER_COMPONENT(StartUIView);

}  // namespace Halvo
