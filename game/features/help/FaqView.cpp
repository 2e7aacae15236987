#include "game/features/help/FaqView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr float GUIDE_X = -243, GUIDE_BESIDE_PAGES = -226, GUIDE_Y = -140, REST = -5;

void FaqView::Initialize(const std::string& sceneName, FaqManualContentView::PictureLoader loader) {
  BaseView::Initialize(sceneName);
  _topView->Initialize();
  _categoryListView->Initialize();
  _manualView->Initialize(std::move(loader));
  _qaView->Initialize();
  _backButton->OnClick([this] { OnClickBackButton(); });
  _closeButton->OnClick([this] { OnClickClose(); });
  Start(*this, LoadGuide());
}

/// Loads the character beside the window. The help works without it.
Task<> FaqView::LoadGuide() {
  const auto loaded = co_await Try(_guide->Initialize("npc", "spine_npc_grandpa", 0, 0, false, true));
  if (loaded.Error) co_return;
  _guide->SetSortingOrder(ProjectScene::Faq(), int(SceneCanvas::Faq::Middle));
  _guide->SetAnimation("waiting_0", true);
}

// ---- Showing and hiding

void FaqView::SlideIn(float guideX, float delay, float guideDelay) {
  constexpr float SECONDS = 0.64f, GUIDE_SECONDS = 1.6f;
  const float below = -ViewConfiguration::CanvasHeight();
  Motion::Cancel(_window->Host());
  Motion::Cancel(_guide->Host());
  _window->SetPosition(0, below);
  _guide->SetPosition(guideX, below);
  _window->Show();
  _guide->Show();
  Motion::MoveY(_window->Host(), ViewConfiguration::SafeAreaBottom() * -0.1f + REST, SECONDS)
      .With(MotionParameter::Instance().UIPanelShowEase)
      .Delay(delay);
  Motion::Move(_guide->Host(), {guideX, GUIDE_Y}, GUIDE_SECONDS).With(Ease::OutBack).Delay(guideDelay);
}

void FaqView::ShowShortcutUIMotion() { SlideIn(GUIDE_BESIDE_PAGES, 0.2f, 0.4f); }

void FaqView::HideUIMotion(bool doMotion) {
  constexpr float SECONDS = 0.4f, DELAY = 0.1f;
  Motion::Cancel(_window->Host());
  Motion::Cancel(_guide->Host());
  if (doMotion) {
    const auto& ease = MotionParameter::Instance().UIAreaListHideYEase;
    Motion::MoveY(_window->Host(), ViewConfiguration::CanvasHeight(), SECONDS).With(ease).Delay(DELAY);
    Motion::Move(_guide->Host(), {GUIDE_BESIDE_PAGES, _window->Height() / 2}, SECONDS).With(ease);
  } else {
    Turn(Page::None, nullptr, "", false);
    _guide->Hide();
    _window->SetPosition(0, -ViewConfiguration::CanvasHeight());
  }
}

// ---- Pages

void FaqView::Turn(Page page, const BaseUIComponent* shown, std::string title, bool hasWayBack) {
  constexpr float LEFT = 20, BESIDE_THE_ARROW = 49;
  _page = page;
  for (BaseUIComponent* one :
       std::initializer_list<BaseUIComponent*>{&*_topView, &*_categoryListView, &*_manualView, &*_qaView}) {
    one->Host().SetActive(one == shown);
  }
  _backButton->Host().SetActive(hasWayBack);
  _titleText->SetText(std::move(title));
  _titleText->SetPosition(page == Page::Top ? LEFT : BESIDE_THE_ARROW, _titleText->Y());
}

void FaqView::ShowTop(bool doMotion) {
  Turn(Page::Top, &*_topView, "ヘルプとサポート", false);
  if (doMotion) return SlideIn(GUIDE_X, 0, 0.2f);
  Motion::Cancel(_window->Host());
  Motion::Cancel(_guide->Host());
  _window->SetPosition(0, REST);
  _guide->SetPosition(GUIDE_X, GUIDE_Y);
  _guide->Show();
}

void FaqView::ShowCategoryList(const std::string& category) {
  _category = category;
  Turn(Page::CategoryList, &*_categoryListView,
       category == FaqConst::CategoryManual ? "基本的な遊び方" : "よくあるご質問", true);
}

void FaqView::ShowContentView(const FaqCategoryData& category, bool isShowBackButton) {
  const bool isManual = _category == FaqConst::CategoryManual;
  const BaseUIComponent& page = isManual ? static_cast<BaseUIComponent&>(*_manualView) : *_qaView;
  Turn(Page::Content, &page, category.Name, isShowBackButton);
  isManual ? _manualView->UpdateContent(category) : _qaView->UpdateContent(category);
}

void FaqView::OnClickBackButton() {
  if (_page != Page::Content) return ShowTop(false);
  _manualView->ResetContent();
  _qaView->ResetContent();
  OnClickReturn(_category);
}

REGISTER_COMPONENT(FaqView);

}  // namespace Halvo
