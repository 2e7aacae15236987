#include "game/features/help/FaqPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

static constexpr int BASE = int(SceneCanvas::Faq::Base);
static constexpr float DIM = 0.5f;

void FaqPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &FaqPresenter::Open);
  methods.Add("OpenManualPage", *this, &FaqPresenter::OpenManualPage);
  methods.Add("OpenQAPage", *this, &FaqPresenter::OpenQAPage);
}

void FaqPresenter::OnInitialize() {
  _view->Initialize(SceneName(), [this](std::string name) -> Task<SpriteRef> {
    if (!ContentLoader()) co_return nullptr;
    co_return co_await ContentLoader()->LoadFaqSprite(name);
  });
  const auto open = [this](const std::string& type) { _reading = Start(*this, ShowChapters(type)); };
  _view->Top().OnClickCategory = open;
  _view->OnClickReturn = open;
  _view->OnClickClose = [this] { OnClickClose(); };
  _view->HideUIMotion(false);
}

// ---- Opening

void FaqPresenter::Open() {
  constexpr float SECONDS = 0.4f, DELAY = 0.24f;
  if (_isOpen || _opening.Active()) return;
  _isOpen = true;
  LockLocalFadeScreen(BASE, SECONDS, 0, DIM, DELAY);
  _view->ShowTop(true);
  HideLoading();  // the settings have closed behind the loading screen
}

void FaqPresenter::OpenManualPage(const std::string& code, float delay) {
  if (_isOpen || _opening.Active()) return;
  _opening = Start(*this, OpenPage(FaqConst::CategoryManual, code, Backdrop::Falls, delay));
}

void FaqPresenter::OpenQAPage(const std::string& code, bool isFadeScreen, float delay) {
  if (_isOpen || _opening.Active()) return;
  const Backdrop curtain = isFadeScreen ? Backdrop::Falls : Backdrop::None;
  _opening = Start(*this, OpenPage(FaqConst::CategoryQA, code, curtain, delay));
}

Task<> FaqPresenter::OpenPage(std::string type, std::string code, Backdrop curtain, float delay) {
  constexpr float SECONDS = 0.44f;
  _openContentCode = code;
  if (curtain == Backdrop::Falls) {
    const Engine::AsyncResult<> fallen;
    LockLocalFadeScreen(BASE, SECONDS, 0, DIM, delay, fallen);
    co_await fallen;
  } else {
    LockLocalScreen(BASE);
  }
  auto list = co_await Try(Load(type));
  if (!list) {  // the chapters couldn't be loaded
    HideUIMotion(true);
    Main().CloseScene(ProjectScene::Faq());
    list.Take();
  }
  _isOpen = true;
  ShowCategoryList(type, **list);
  const auto& chapters = (*list)->List;
  const auto chapter = std::ranges::find(chapters, code, [](auto& one) { return one->Code; });
  if (chapter != chapters.end()) _view->ShowContentView(**chapter, false);
  _view->ShowShortcutUIMotion();
}

// ---- Reading

Task<> FaqPresenter::ShowChapters(std::string type) {
  const List list = co_await Load(type);
  ShowCategoryList(type, *list);
}

Task<FaqPresenter::List> FaqPresenter::Load(std::string type) {
  List& known = _lists[type];
  if (!known) known = co_await Send(FaqListCommand{.Type = type});
  co_return known;
}

void FaqPresenter::ShowCategoryList(const std::string& type, const FaqListData& list) {
  _view->CategoryList().ScrollContainer().ResetAll();
  for (auto& category : list.List) {
    _view->CategoryList().AddCategoryButton(*category).OnClick(
        [this, category = category] { _view->ShowContentView(*category, true); });
  }
  _view->CategoryList().Refresh(true);
  _view->ShowCategoryList(type);
}

// ---- Closing

void FaqPresenter::OnClickClose() {
  constexpr double SECONDS = 0.7;
  _reading.Cancel();
  _leaving = ScreenLock(SceneCanvas::Faq::Middle);
  HideUIMotion(true);
  After(*this, SECONDS, [this] { Main().CloseScene(ProjectScene::Faq()); });
}

void FaqPresenter::HideUIMotion(bool doMotion) {
  UnlockLocalFadeScreen(BASE, !doMotion);
  _view->HideUIMotion(doMotion);
  _isOpen = false;
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
  const std::string code = std::exchange(_openContentCode, {});
  if (code == "memorialevent" && !LocalPreferences::IsVerifiedFirstArchive.Get()) {
    Pipe(ProjectScene::Quest(), "OpenFirstArchiveAttentionView");
  }
}

REGISTER_COMPONENT(FaqPresenter);

}  // namespace Halvo
