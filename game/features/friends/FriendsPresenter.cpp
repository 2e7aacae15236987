#include "game/features/friends/FriendsPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {
namespace {

using Tab = FriendsConst;

/// Converts a list that arrives whole into a single page.
std::shared_ptr<FriendListData> Whole(DataList<FriendData> people) {
  const auto page = std::make_shared<FriendListData>();
  page->Page = page->Maxpage = 1;
  page->Size = page->Total = int32_t(people.size());
  page->List = std::move(people);
  return page;
}

std::shared_ptr<FriendListData> Whole(const FriendRequestListData& requests) {
  DataList<FriendData> people;
  for (auto& request : requests.List) {
    const auto person = std::make_shared<FriendData>();
    person->Code = request->Code;
    person->Name = request->Name;
    person->Skinset = request->Skinset;
    person->AreaCode = request->AreaCode;
    person->Badges = request->Badges;
    people.push_back(person);
  }
  return Whole(std::move(people));
}

std::shared_ptr<FriendListData> Helpers(const HelpListData& helpers) {
  const auto page = std::make_shared<FriendListData>();
  page->Page = helpers.Page;
  page->Maxpage = helpers.Maxpage;
  page->Size = helpers.Size;
  page->Total = helpers.Total;
  for (auto& helper : helpers.List) {
    const auto person = std::make_shared<FriendData>();
    person->Code = helper->Code;
    person->Name = helper->Name;
    person->Skinset = helper->Skinset;
    person->IsFriend = helper->IsFriend;
    person->IsAllowLand = helper->IsAllowLand;
    person->IsBlocking = helper->IsBlocking;
    person->IsBlocked = helper->IsBlocked;
    person->Left = helper->Left;
    person->Count = helper->Count;
    person->HelpTime = helper->Time;
    person->Badges = helper->Badges;
    page->List.push_back(person);
  }
  return page;
}

}  // namespace

void FriendsPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenFriends", *this, &FriendsPresenter::OpenFriends);
  methods.Add("OpenWithNews", *this, &FriendsPresenter::OpenWithNews);
  methods.Add("HideUIMotion", *this, &FriendsPresenter::HideUIMotion);
  methods.Add("UpdateFriendList", *this, &FriendsPresenter::UpdateFriendList);
  methods.Add("AskAnew", *this, &FriendsPresenter::UpdateFriendList);  // the reply to a change may have been lost
  methods.Add("UpdateHelpFriend", [this](const std::string& code, int left) { _view->UpdateHelpIcon(code, left); });
  methods.Add("OnEndShowFriendsList", [this](bool) { HideUIMotion(false, true, false); });
  methods.Add("CloseFriendsScene", [this] { Main().CloseScene(ProjectScene::Friends()); });
}

void FriendsPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->OnSelectCategoryTab = [this](const std::string& category) { SelectTab(category); };
  _view->RequestSearchUser = [this](const std::string& word) { RequestSearchUser(word); };
  _view->OnClickUserThumbnail = [this](const Friend& person) { ShowProfile(person->Code); };
  _view->OnClickAction = [this](const Friend& person) { OnAction(person); };
  _view->OnNearEnd = [this] { _people.More(); };
  _view->CloseButton().OnClick([this] { HideUIMotion(false, true, false); });
  _view->IsSelf = [this](const std::string& code) {
    const auto self = Main().GetSelfAvatarData();
    return self && self->Code == code;
  };
  _people.OnPage = [this](const Page& page) {
    if (page->Notification) _view->SetNotification(*page->Notification);
    _view->Add(*page);
  };
  Hints::Connect(_view->HintButton(), Main(), "menu_friend1", SceneCanvas::Friends::PopupFrontSkel);

  FriendsPopupWindow& popup = _view->PopupWindow();
  popup.OnClickClose = [this] { _popup.Close(); };
  popup.OnClickAccept = [this](const std::string& code) {
    Start(*this, Answer(FriendApproveCommand{.Code = code}, "庭ともに なりました"));
  };
  popup.OnClickReject = [this](const std::string& code) {
    Start(*this, Answer(FriendReceiveCancelCommand{.Code = code}));
  };
  popup.OnClickCancelRequest = [this](const std::string& code) {
    Start(*this, Answer(FriendRequestCancelCommand{.Code = code}));
  };
}

/// Hides the drawer first, because the garden stays in friend-list mode until it is notified.
void FriendsPresenter::Close() {
  HideUIMotion(false, true, false);
  BasePresenter::Close();
}

// ---- Opening and closing

void FriendsPresenter::OpenFriends() {
  _isOpen = true;
  _view->ShowUIMotion([this] {
    if (_currentTab.empty()) SelectTab(std::string(Tab::Friends));
    else _people.Refresh();  // the list and the people's plants may have changed meanwhile
  });
}

/// Opens the first list, whose reply also has the tabs' badges.
void FriendsPresenter::OpenWithNews() {
  if (!_currentTab.empty() && _currentTab != Tab::Friends) {
    _view->Clear();
    _currentTab.clear();
  }
  OpenFriends();
}

/// Ends the area's friend-list mode. The area then calls this again, which does nothing.
void FriendsPresenter::HideUIMotion(bool, bool doResetSelfMode, bool) {
  if (!std::exchange(_isOpen, false)) return;
  _popup.Close();
  Pipe(ProjectScene::AreaUI(), "OnEndFriendListMode", doResetSelfMode);
  _view->HideUIMotion();
}

// ---- Lists

void FriendsPresenter::SelectTab(const std::string& category) {
  if (category == _currentTab) return;
  _view->HideNotification(_currentTab);
  _view->HideNotification(category);
  _currentTab = category;
  _searchedWord.clear();  // the results of the search are no longer listed
  _view->SetCategory(category);
  category == Tab::Search ? _people.Reset() : Load();
}

void FriendsPresenter::RequestSearchUser(const std::string& word) {
  _currentSearchWord = word;
  if (word != _searchedWord) Load();
}

void FriendsPresenter::Load() {
  _people.Open([this, category = _currentTab](int page, int size) { return RequestPage(category, page, size); });
}

void FriendsPresenter::UpdateFriendList() {
  _view->HideNotification(_currentTab);
  _people.Refresh();
}

Task<FriendsPresenter::Page> FriendsPresenter::RequestPage(std::string category, int page, int size) {
  if (category == Tab::Help) co_return Helpers(*co_await Send(HelpListCommand{.Size = size, .Page = page}));
  if (category == Tab::Favorite) co_return co_await Send(FavoriteListCommand{.Size = size, .Page = page});
  if (category == Tab::Recommend) co_return Whole((co_await Send(RecommendListCommand()))->List);
  if (category == Tab::Receive) co_return Whole(*co_await Send(FriendReceiveListCommand()));
  if (category == Tab::Request) co_return Whole(*co_await Send(FriendRequestListCommand()));
  if (category == Tab::Friends) co_return co_await Send(FriendListCommand{.Size = size, .Page = page});
  const std::string word = _currentSearchWord;
  const auto found = co_await Send(FriendSearchCommand{.Query = word, .Page = 1});
  _searchedWord = word;
  co_return Whole(found->List);
}

// ---- Actions of the cards

void FriendsPresenter::OnAction(const Friend& person) {
  if (_currentTab == Tab::Receive) _view->PopupWindow().ShowRequestCheck(*person);
  else if (_currentTab == Tab::Request) _view->PopupWindow().ShowCancelRequest(*person);
  else return RequestEnter(*person);
  _popup.Open(_view->PopupWindow(), SceneCanvas::Friends::BaseFront);
}

/// Reloads the list after refusals, too: the other player may have withdrawn or answered the request.
template <class T> Task<> FriendsPresenter::Answer(T command, std::string result) {
  const auto end = [this](bool isListed) {
    _popup.Close();
    if (isListed && (_currentTab == Tab::Receive || _currentTab == Tab::Request)) UpdateFriendList();
  };
  try {
    co_await Send(std::move(command));
  } catch (const RequestError& e) {
    end(!e.IsOutcomeUnknown());  // after a lost connection the list is reloaded anyway
    throw;
  }
  end(true);
  if (!result.empty()) Pipe(ProjectScene::CommonUI(), "ShowToast", std::move(result));
}

void FriendsPresenter::RequestEnter(const FriendData& person) {
  HideUIMotion(false, true, false);
  const bool isHome = person.AreaCode.empty();
  Main().RequestAreaEnter(isHome ? person.Code : person.AreaCode, isHome);
}

void FriendsPresenter::ShowProfile(const std::string& code) {
  if (code.empty() || code.starts_with("npc")) return;
  _people.Reorder();  // the player may remove a favourite there, which moves the people of later pages forward
  const auto setStatus = [this](AreaAvatarStatus status) {
    Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", status);
  };
  setStatus(AreaAvatarStatus::OtherUI);
  OpenBehindLoading({ProjectScene::Profile(), "Open", {code}}, TipsType::Profile,
                    {*this, [setStatus] { setStatus(AreaAvatarStatus::Normal); }});
}

REGISTER_COMPONENT(FriendsPresenter);

}  // namespace Halvo
