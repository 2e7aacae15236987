#pragma once
#include "game/features/friends/FriendsView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PagedSource.h"

namespace Halvo {

/// Presenter of the friend list: a drawer with friends, helpers, favourites and requests. From a player's card one can
/// visit them, open their profile or answer their request.
class FriendsPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Friends().ToString(); }
  void OnInitialize() override;
  void Close() override;

  void OpenFriends();
  /// Opens the list when its menu button had a badge, and loads the friends again.
  void OpenWithNews();
  void HideUIMotion(bool doMotion, bool doResetSelfMode, bool doCloseScene);
  /// Reloads the current list.
  void UpdateFriendList();

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Page = std::shared_ptr<FriendListData>;

  void SelectTab(const std::string& category);
  void RequestSearchUser(const std::string& word);
  void Load();
  Task<Page> RequestPage(std::string category, int page, int size);
  void OnAction(const Friend& person);
  void RequestEnter(const FriendData& person);
  void ShowProfile(const std::string& code);
  template <class T> Task<> Answer(T command, std::string result = "");

  WeakRef<FriendsView> _view;
  std::string _currentTab, _currentSearchWord, _searchedWord;
  PagedSource<FriendListData> _people{*this, 21};
  ModalOpener _popup;
};

}  // namespace Halvo
