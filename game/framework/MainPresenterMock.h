#pragma once
#include "game/framework/BasePresenter.h"
#include "game/framework/MultiSceneManager.h"
#include "game/protocol/BindingCommand.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

/// A root presenter for scenes that run without the rest of the game: it opens and closes others, carries calls, and
/// holds what a test or `--call` gives it. Requests go to Answer; without one they are never answered.
class MainPresenterMock : public BasePresenter, public IMainPresenter {
 public:
  static inline Callback<void(const std::shared_ptr<ServerRequestCommand>&)> Answer;

  std::shared_ptr<UserStatusData> UserStatus = std::make_shared<UserStatusData>();
  std::shared_ptr<StaminaData> UserStamina = std::make_shared<StaminaData>();
  std::shared_ptr<AvatarData> UserAvatar = std::make_shared<AvatarData>();
  std::shared_ptr<AreaEnterData> Area;
  bool SelfArea = true, Tutorial = false, New = false;
  std::vector<std::string> Entered;  // the areas that were asked for

  std::string SceneName() const override { return "Main"; }
  void OnInitialize() override {}

  // ---- IMainPresenter
  Halvo::ContentLoader* ContentLoader() override { return nullptr; }
  void OnLowMemory() override {}
  bool IsExecutingMemCachePurge() const override { return false; }

  void OnStartPresenter(Ref<IPresenter> presenter) override;
  void PipeScene(PipeCommand command, bool force) override { _scenes.Pipe(std::move(command), force); }
  Argument ReciprocateScene(const PipeCommand& command) override { return _scenes.Reciprocate(command); }
  void OpenScene(const ProjectScene& scene, bool toggle) override { _scenes.Open(scene.ToString(), toggle); }
  void CloseScene(const ProjectScene& scene) override;
  bool IsLoadedScene(const ProjectScene& scene) const override { return _scenes.IsLoaded(scene.ToString()); }

  void OpenClient() override {}
  void ExecuteCommand(std::shared_ptr<ServerRequestCommand> command) override {
    if (Answer) Answer(command);
  }
  void Receive(const std::string&, const Json&) override {}
  void Receive(const std::shared_ptr<ServerRequestCommand>&, const std::shared_ptr<IResponse>&) override {}

  std::shared_ptr<UserStatusData> GetUserStatus() const override { return UserStatus; }
  std::shared_ptr<StaminaData> GetUserStamina() const override { return UserStamina; }
  std::shared_ptr<AvatarData> GetSelfAvatarData() const override { return UserAvatar; }
  void SetSelfAvatarData(std::shared_ptr<AvatarData> data, bool isForce) override;
  std::string GetZovivuriId() const override { return UserAvatar->ZovivuriId; }
  void Binding(BindingCommand command) override;
  void Unbinding(const std::string& key) override;
  /// Tells those who asked for the values with this id.
  void Tell(std::string_view id, const std::shared_ptr<IBindableData>& data);
  void OnEndDropItem(const std::vector<std::shared_ptr<DropData>>&) override {}
  int GiftCount() const override { return _giftCount; }
  void SetGiftCount(int count) override { _giftCount = count; }
  void RequestFrontSetting(const std::vector<std::string>&) override {}

  void RequestAreaEnter(const std::string& code, bool) override { Entered.push_back(code); }
  void RequestSelfAreaEnter() override { Entered.push_back("self"); }
  std::shared_ptr<AreaEnterData> GetAreaEnterData() const override { return Area; }
  std::string AreaName() const override { return Area && Area->Area ? Area->Area->Name : ""; }
  bool IsSelfArea() const override { return SelfArea; }
  bool IsUserArea() const override { return true; }

  bool IsTutorial() const override { return Tutorial; }
  bool IsNew() const override { return New; }
  void SetNewFlag(bool isNew) override { New = isNew; }
  bool IsShowedInformationTutorial() const override { return _showedTutorial; }
  void SetShowedInformationTutorial(bool isShowed) override { _showedTutorial = isShowed; }
  bool IsShowedInformationArrow() const override { return _showedArrow; }
  void SetShowedInformationArrow(bool isShowed) override { _showedArrow = isShowed; }
  void SuperShortcut() override {}
  void ClearSuperShortcut() override { _shortcut = _questShortcut = {}; }
  bool HasShortcut() const override { return !_shortcut.empty(); }
  bool HasQuestTaskShortcut() const override { return !_questShortcut.empty(); }
  void SetShortcut(const std::string& type) override { _shortcut = type; }
  void SetQuestTaskShortcut(const std::string&, const std::string&, const std::string& code) override {
    _questShortcut = code;
  }

 private:
  MultiSceneManager _scenes;
  std::vector<BindingCommand> _bindings;
  std::string _shortcut, _questShortcut;
  int _giftCount = 0;
  bool _showedTutorial = false, _showedArrow = false;
};

}  // namespace Halvo
