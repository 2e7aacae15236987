#include "game/features/notices/AppriseView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/windows/YRWebView.h"

namespace Halvo {

using View = ViewConfiguration;

void AppriseView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  const WeakRef<ITextureLoader> loader = UITextureLoader();
  _window->Initialize();
  _window->OnCloseAction = [this] { OnClose(); };
  _informationView->Initialize(loader);
  _informationView->OnAction = [this](const NoticeAction& action) { OnAction(action); };
  _loginBonusView->Initialize(loader);
  _loginBonusView->OnLinkClick = [this](const std::string& url) { OpenLink(url); };
  _giftView->Initialize(loader);
  _forceStepButton->TakesDoubleClicks = true;  // _pause sets the pace
  _forceStepButton->OnClick([this] {
    if (!_pause.Active()) NextStep();
  });
  InsertPage(0, std::string(INFORMATION), *_informationView, "お知らせ");
  InsertPage(1, std::string(LOGIN_BONUS), *_loginBonusView, "ボーナス");
  InsertPage(2, std::string(GIFT), *_giftView, "ギフト");
  PlaceTabs();
  HidePanel();
}

// ---- Pages

void AppriseView::InsertPage(size_t place, std::string key, BaseUIComponent& view, std::string title) {
  auto& tab = UIComponentFactory::Make<YRTab>("notice/Tab");
  tab.AddTo(*_window);
  tab.Initialize();
  tab.SetTitle(std::move(title));
  tab.OnClick({*this, [this, key] { ChangePage(key); }});
  view.Hide();
  _pages.insert(_pages.begin() + std::ptrdiff_t(place), {std::move(key), view, tab});
}

void AppriseView::PlaceTabs() {
  constexpr Vec2 FIRST{39.5f, -24.5f};
  constexpr float HEIGHT = 44;
  for (size_t i = 0; i < _pages.size(); ++i) {
    _pages[i].Tab->SetPosition(FIRST.x, FIRST.y - HEIGHT * float(i));
    _pages[i].Tab->Host().ToFront();  // the tab's badge overlaps the tab above
  }
  _window->CloseButton->Host().ToFront();
}

AppriseView::Page* AppriseView::Find(std::string_view key) {
  const auto page = std::ranges::find(_pages, key, &Page::Key);
  return page == _pages.end() ? nullptr : &*page;
}

void AppriseView::UpdateTabNotification(std::string_view page, int count) {
  YRTab& tab = *Find(page)->Tab;
  count < 1 ? tab.HideNotificationIcon() : tab.ShowNotificationIcon(count, "");
}

void AppriseView::ChangePage(const std::string& key) {
  constexpr double REST = 0.4;
  Page* const chosen = Find(key);
  if (!chosen) return ChangePage(std::string(GIFT));  // the chosen pickup no longer exists
  _pageKey = key;
  if (_isGuiding) _seen.push_back(key);
  OnChangePage(key);
  for (const Page& page : _pages) {
    page.Tab->Selected(&page == chosen);
    page.View->Host().SetActive(&page == chosen);
  }
  if (key != GIFT) chosen->Tab->HideNotificationIcon();
  _forceStepButton->SetText(_isWithPresents && key == GIFT ? "受け取る" : "次へ");
  _pause = After(*this, REST, [] {});
  if (key != LOGIN_BONUS) return;
  const auto codes = _loginBonusView->Codes();
  _loginBonusView->ChangeView(codes.empty() ? "Base" : codes.front());
}

/// Creates up to three pages for pickups. Existing pages are reused, so that an open one stays open.
void AppriseView::SetupPickupView(const AnnounceLpListData& data) {
  constexpr size_t FIRST = 2, MAX = 3;
  const size_t count = std::min(data.List.size(), MAX);
  while (_pages.size() > FIRST + count + 1) {
    const Page& last = _pages[_pages.size() - 2];
    last.View->Host().Destroy();
    last.Tab->Host().Destroy();
    _pages.erase(_pages.end() - 2);
  }
  for (size_t i = 0; i < count; ++i) {
    if (_pages.size() <= FIRST + i + 1) {
      auto& view = UIComponentFactory::Make<ApprisePickupView>("notice/Pickup");
      view.AddTo(*_window);
      view.SetPosition(78, -5);
      view.OnAction = {*this, [this](const NoticeAction& action) { OnAction(action); }};
      InsertPage(FIRST + i, std::string(PICKUP) + std::to_string(i), view, "PICKUP");
    }
    auto& view = *_pages[FIRST + i].View->Host().Get<ApprisePickupView>();
    view.SetData(*data.List[i], UITextureLoader());
    view.SetShopButtonVisible(!_isGuiding);
  }
  PlaceTabs();
  if (!_pageKey.empty() && !Find(_pageKey)) ChangePage(_pageKey);
}

void AppriseView::UpdateNotification(const InformationNewsData& news, bool isFirstAccess) {
  UpdateTabNotification(INFORMATION, news.Announce ? news.Announce->Notification : 0);
  if (news.Announce) _informationView->SetData(news.Announce);
  const int gifts = news.Gift ? news.Gift->Notification : 0;
  UpdateTabNotification(GIFT, gifts);
  _hasGift = gifts > 0;
  if (_hasGift) _giftView->SetData(news.Gift);
  // Opening a page marks its news as seen, which removes them from `news`. So take the rest out first.
  const auto pickup = news.Pickup;
  const auto bonus = news.Loginbonus;
  if (pickup) {
    SetupPickupView(*pickup);
    for (const Page& page : _pages) {
      if (page.Key.starts_with(PICKUP)) UpdateTabNotification(page.Key, 1);
    }
  }
  if (!bonus) return;
  SetupLoginBonusView(*bonus, isFirstAccess);
  _totalLoginBonusView->UpdateData(bonus->Cumulative);
}

void AppriseView::SetupLoginBonusView(const LoginBonusGetData& data, bool isFirstAccess) {
  _loginBonusView->SetData(data, isFirstAccess);
  if (_pageKey == LOGIN_BONUS && !_isGuiding) ChangePage(_pageKey);
}

void AppriseView::OpenLink(const std::string& url) {
  if (url.empty()) return;
  auto& page = UIComponentFactory::Make<YRWebView>("ui/WebView");
  AddCanvas(int(SceneCanvas::Apprise::Front), page, false);
  page.ShowPage(url);
}

// ---- Guided tour

void AppriseView::SetGuide(bool isOn) {
  _isGuiding = isOn;
  _firstAccessMask->Host().SetActive(isOn);
  _forceStepButton->Host().SetActive(isOn);
  _veil->SetActive(!isOn);  // the screen lock already dims the area
  isOn ? _window->HideCloseButton() : _window->ShowCloseButton();
  for (const Page& page : _pages) {
    if (auto* const pickup = page.View->Host().Get<ApprisePickupView>()) pickup->SetShopButtonVisible(!isOn);
  }
}

/// Starts the guided tour: bonuses, pickups, presents if there are any, and the announcements.
void AppriseView::StartGuide(bool isWithPresents) {
  _isWithPresents = isWithPresents;
  _seen.clear();
  _steps.clear();
  _loginBonusView->Reset();
  for (const std::string& code : _loginBonusView->Codes()) _steps.push_back({std::string(LOGIN_BONUS), code});
  for (const Page& page : _pages) {
    if (page.Key.starts_with(PICKUP) || (page.Key == GIFT && _hasGift)) _steps.push_back({page.Key, ""});
  }
  _steps.push_back({std::string(INFORMATION), ""});
  SetGuide(true);
  NextStep();
}

void AppriseView::NextStep() {
  constexpr double UNTIL_SHOWN = 0.45;
  if (_isWithPresents && _pageKey == GIFT) OnReceiveAll();
  const bool isFirst = _seen.empty();
  const auto isSeen = [this](const Step& step) {
    return step.Bonus.empty() ? std::ranges::find(_seen, step.Page) != _seen.end()
                              : _loginBonusView->IsChecked(step.Bonus);
  };
  const auto next = std::ranges::find_if_not(_steps, isSeen);
  if (next == _steps.end()) {
    SetGuide(false);
    return OnClose();
  }
  const Step step = *next;
  _steps.erase(_steps.begin(), next + 1);
  ChangePage(step.Page);
  if (!step.Bonus.empty()) _loginBonusView->ChangeView(step.Bonus, isFirst ? UNTIL_SHOWN : 0);
  if (isFirst) return;
  const float scale = View::EffectCanvasScale;
  const int order = SceneCanvasManager::Instance().GetSortingOrder(_sceneName, int(SceneCanvas::Apprise::Base));
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::FrontUI, order,
                                   &_forceStepButton->Host(),
                                   {_forceStepButton->Width() / 2, _forceStepButton->Height() / -2, 0}, {scale, scale});
}

void AppriseView::SkipGuide() {
  _steps.clear();
  _isWithPresents = false;
  NextStep();
}

// ---- Showing and hiding

/// Returns the position of the window: beside the icons if there is room, and centred during the guided tour.
Vec2 AppriseView::GetWindowMiddlePos() const {
  const float left = View::SafeAreaLeft() + 117, width = _window->Width();
  float x = (View::CanvasWidth() - width) / 2;
  if (!_isGuiding && x < left && View::CanvasWidth() > left + width) x = left;
  return {x - View::SafeAreaLeft(), (_window->Height() - View::CanvasHeight()) / 2 - 3 - View::SafeAreaBottom() * 0.1f};
}

void AppriseView::PlaceOverPanel(BaseUIComponent& window) const {
  window.SetPosition(GetWindowMiddlePos() + Vec2{_window->Width(), -_window->Height()} / 2);
}

void AppriseView::ShowUIMotion(bool doMotion) {
  _informationView->MoveToTop();
  _giftView->MoveToTop();
  const Vec2 place = GetWindowMiddlePos();
  Motion::Cancel(_window->Host());
  _window->Show();
  _window->SetPosition(place.x, doMotion ? -View::CanvasHeight() : place.y);
  if (!_isGuiding) ChangePage(_pageKey.empty() ? std::string(INFORMATION) : _pageKey);
  if (!doMotion) return;
  Motion::MoveY(_window->Host(), place.y, 0.64f).With(MotionParameter::Instance().UIPanelShowBackEase);
}

void AppriseView::HidePanel() {
  Motion::Cancel(_window->Host());
  _window->Hide();
  _isWithPresents = false;
  SetGuide(false);
}

REGISTER_COMPONENT(AppriseView);

}  // namespace Halvo
