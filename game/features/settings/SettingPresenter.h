#pragma once
#include "game/features/settings/SettingView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Presenter of the settings: sound, graphics, privacy, notifications, histories, moving to another device, and help.
class SettingPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Setting"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- Methods for other scenes
  /// Opens the settings at this page, or at the first one if the page can't be opened from outside.
  void Open(SettingType page);
  void HideUIMotion(bool doMotion);

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  static constexpr auto MIDDLE = SceneCanvas::Setting::Middle;  // canvas between the pages and the confirmations

  void ConnectTop();
  void ConnectConfort();
  void ConnectPages();
  void ConnectBlockList();
  void ConnectInquiry();
  void Back();
  void CloseScene() { Main().CloseScene(ProjectScene::Setting()); }

  // ---- Sound and graphics
  void ControlBgm(bool isMute);
  void ControlSe(bool isMute);
  void ChooseConfort(const char* mode, bool isSaving);
  void ShowConfortSetting();

  // ---- Pages with data from the server. They open when the reply arrives; a newer request replaces an older one.
  void OpenPage(SettingType page);
  /// Shows a page at once and cancels one that is loading.
  void ShowPage(SettingType page);
  Task<> Fill(SettingType page);
  Task<> FillNotifications();
  /// Saves a change. If the server refuses it, the page shows the server's state again.
  template <class T> void Save(SettingType page, T command);
  template <class T> Task<> SaveOrRevert(SettingType page, T command);
  void SwitchNotification(const std::string& key, bool enable);
  std::string TopicId() const { return "land-" + Main().GetSelfAvatarData()->Code; }
  Task<> Unblock(std::string code);
  Task<> OpenMailer();
  void ClearCache();

  // ---- Moving to another device
  void ConnectMigration();
  void StartMigration();
  void ShowMigrationWayView();
  void UpdateAccountLinkButton();
  void ShowMigration();
  void HideMigration();
  void LinkZamu();
  Task<> ExcuteAccountLinkPrepare(bool overwrite);
  Task<> ExcuteAccountLinkMigration();

  // ---- Hidden test of the store links, for one developer
  void OnSoundTapped(bool isBgm);
  void ControlReview();

  WeakRef<SettingView> _view;
  std::string _zovivuriId;
  int _tappedSounds = 0;
  ScopedSubscription _request, _saveRequest;
  ModalOpener _question;  // confirmation above the page, one at a time
};

}  // namespace Halvo
