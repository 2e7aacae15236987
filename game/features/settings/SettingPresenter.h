#pragma once
#include "game/features/settings/SettingView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// The player's options: sound, comfort, who may do what, messages, histories, the way to another phone, and help.
class SettingPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Setting"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- what others call
  /// Some pages can be opened from elsewhere; for all others the first one is shown.
  void Open(SettingType page);
  void HideUIMotion(bool doMotion);

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  static constexpr auto MIDDLE = SceneCanvas::Setting::Middle;  // between the pages and the questions

  void ConnectTop();
  void ConnectConfort();
  void ConnectPages();
  void ConnectBlockList();
  void ConnectInquiry();
  void Back();
  void CloseScene() { Main().CloseScene(ProjectScene::Setting()); }

  // ---- sound and comfort
  void ControlBgm(bool isMute);
  void ControlSe(bool isMute);
  void ChooseConfort(const char* mode, bool isSaving);
  void ShowConfortSetting();
  void ControlLowMemory(bool isLow);
  void ControlHideOtherUserSetting(bool isHidden);

  // ---- pages that the server fills. They open when their answer is there; the one asked for last counts
  void OpenPage(SettingType page);
  /// At once, instead of one that is on its way.
  void ShowPage(SettingType page);
  Task<> Fill(SettingType page);
  Task<> FillNotifications();
  /// What is refused goes back to what the server has.
  template <class T> void Save(SettingType page, T command);
  template <class T> Task<> SaveOrGoBack(SettingType page, T command);
  void SwitchNotification(const std::string& key, bool enable);
  std::string TopicId() const { return "land-" + Main().GetSelfAvatarData()->Code; }
  Task<> Unblock(std::string code);
  Task<> OpenMailer();
  void ClearCache();

  // ---- taking the garden along
  void ConnectMigration();
  void StartMigration();
  void ShowMigrationWayView();
  void UpdateAccountLinkButton();
  void ShowMigration();
  void HideMigration();
  void LinkZamu();
  Task<> ExcuteAccountLinkPrepare(bool overwrite);
  Task<> ExcuteAccountLinkMigration();

  // ---- a test of the ways to the store, for one developer
  void OnSoundTapped(bool isBgm);
  void ControlReview();

  WeakRef<SettingView> _view;
  std::string _zovivuriId;
  int _tappedSounds = 0;
  ScopedSubscription _request, _saving;
  ModalOpener _question;  // over the page, one at a time
};

}  // namespace Halvo
