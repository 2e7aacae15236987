#include "game/features/friends/FriendsView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;
using Tab = FriendsConst;

void FriendsView::Initialize(const std::string& sceneName) {
  constexpr float CARDS_HEIGHT = 128;
  BaseView::Initialize(sceneName);
  _tabsView->SetTabList({{std::string(Tab::Friends), "庭とも"},
                         {std::string(Tab::Help), "お手伝い"},
                         {std::string(Tab::Recommend), "おすすめ"},
                         {std::string(Tab::Favorite), "お気に入り"},
                         {std::string(Tab::Receive), "届いた申請"},
                         {std::string(Tab::Request), "送った申請"}});
  _tabsView->OnSelectTab = [this](const std::string& key, const std::string&) { OnSelectCategoryTab(key); };
  _searchButton->OnClick([this] { OnSelectCategoryTab(std::string(Tab::Search)); });
  for (auto* button :
       std::initializer_list<YRBaseButton*>{_searchButton.Get(), _hintButton.Get(), _closeButton.Get()}) {
    button->SetPosition(button->X() - View::SafeAreaRight(), button->Y());
  }
  _searchBackground->Initialize();
  _searchBackground->OnSearch = [this](const std::string& word) {
    if (!word.empty()) RequestSearchUser(word);
  };

  _peopleScroll->Initialize(View::CanvasWidth(), CARDS_HEIGHT)
      .DisableScrollMask();  // portraits are taller than the list
  _people.Fill = [this](FriendView& card, const Friend& person) { Fill(card, person); };
  _people.OnTouch = [this](const Friend& person) { OnClickUserThumbnail(person); };
  _people.OnNearEnd = [this] { OnNearEnd(); };

  _popupWindow->Initialize(UITextureLoader(), *_userThumbnail);
  SceneCanvasManager::Instance().OrderChanged.Subscribe(*this, [this] {
    for (auto* card : _peopleScroll->Host().FindAllInSubtree<FriendView>()) card->UpdateLayer();
    _popupWindow->UpdateLayer();
  });
  Slide(HiddenY(), 0, {}, {});
  SetTouchBlocked(*_container, true);
}

// ---- Opening and closing

/// Returns the y at which the drawer is out of sight, including the search field and badges above its edge.
float FriendsView::HiddenY() const {
  constexpr float OVER_EDGE = 56;
  return -_container->Height() - OVER_EDGE - View::SafeAreaBottom();
}

void FriendsView::Slide(float y, float seconds, Easing easing, Callback<void()> done) {
  for (auto* part : std::initializer_list<BaseUIComponent*>{_container.Get(), _peopleScroll.Get()}) {
    Motion::Cancel(part->Host());
    if (seconds > 0) Motion::MoveY(part->Host(), y, seconds).With(easing).OnEnd(std::exchange(done, {}));
    else part->SetPosition(part->X(), y);
  }
}

void FriendsView::ShowUIMotion(Callback<void()> shown) {
  SetTouchBlocked(*_container, false);
  SetTouchBlocked(*_peopleScroll, false);
  Slide(View::SafeAreaBottom() * 0.5f, 0.32f, Ease::OutCubic, std::move(shown));
}

void FriendsView::HideUIMotion() {
  SetTouchBlocked(*_container, true);
  SetTouchBlocked(*_peopleScroll, true);
  Slide(HiddenY(), 0.3f, Ease::InCubic, {});
}

// ---- Tabs

void FriendsView::SetCategory(const std::string& category) {
  const bool isSearch = category == Tab::Search;
  _category = category;
  _tabsView->UpdateSelectTab(category);
  isSearch ? _searchButton->Select() : _searchButton->Unselect();
  isSearch ? _searchBackground->Show() : _searchBackground->Hide();
  _people.Initialize(*_peopleScroll,
                     category == Tab::Receive   ? "friends/CardReceive"
                     : category == Tab::Request ? "friends/CardRequest"
                                                : "friends/Card",
                     {.Gap = {2, 0}, .Left = View::SafeAreaLeft() + 4, .Right = View::SafeAreaRight() + 4});
  _people.Clear();
  if (isSearch) _peopleScroll->ShowEmpty();
}

void FriendsView::SetNotification(const FriendNotificationData& counts) {
  for (const auto& [category, count] :
       {std::pair(Tab::Friends, counts.Approved), {Tab::Help, counts.Helped}, {Tab::Receive, counts.Receive}}) {
    if (count > 0) _tabsView->GetTab(category).ShowNotificationIcon(count, "");
  }
}

void FriendsView::HideNotification(std::string_view category) {
  if (category == Tab::Friends || category == Tab::Help || category == Tab::Receive) {
    _tabsView->GetTab(category).HideNotificationIcon();
  }
}

// ---- Cards

void FriendsView::Add(const FriendListData& page) {
  const int before = std::max(0, page.Page - 1) * page.Size;
  _people.Add(page.List, page.Page, page.Size, std::max(page.Total, before + int(page.List.size())));
}

void FriendsView::Fill(FriendView& card, const Friend& person) {
  using Kind = FriendView::Kind;
  if (!card.OnClickAction) card.Initialize(UITextureLoader());
  card.OnClickAction = [this, person] { OnClickAction(person); };
  const bool isRequest = _category == Tab::Receive || _category == Tab::Request;
  card.UpdateUserData(*person,
                      isRequest                ? Kind::Request
                      : _category == Tab::Help ? Kind::Helper
                                               : Kind::Person,
                      IsSelf(person->Code));
}

void FriendsView::UpdateHelpIcon(const std::string& userCode, int helpLeft) {
  for (auto& person : _people.Things()) {
    if (!person || person->Code != userCode) continue;
    person->Left = helpLeft;
    if (FriendView* const card = _people.CellOf(person)) card->UpdateHelpIcon(helpLeft);
  }
}

REGISTER_COMPONENT(FriendsView);

}  // namespace Halvo
