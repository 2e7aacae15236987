#pragma once
// Settings for how much the game draws: everything, as little as possible, or the player's own choice.
#include "game/core/services/LocalPreferences.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// One of the six switches, with a hint that can be unfolded.
class ConfortSettingItem final : public BaseUIComponent {
 public:
  YRPulldown& PullDown() const { return *_pulldown; }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _hintButton, _pulldown);
    field("hintContainer", _hintContainer, Optional);
  }

 private:
  WeakRef<YRBaseButton> _hintButton;
  WeakRef<BaseUIComponent> _hintContainer;
  WeakRef<YRPulldown> _pulldown;
};

/// Page for the player's own choice. Stores the values and reports them to the owner, which applies them.
class ConfortSettingView final : public BaseUIComponent {
 public:
  Callback<void(bool)> OnChangeLowImageQualitySetting, OnChangeLowMemorySetting, OnChangeLowAvatarQualitySetting,
      OnChangeStopEffectSetting, OnChangeHideOtherUserSetting, OnChangeHideOtherAnimalSetting;

  void Initialize();
  /// Lets the switches change the settings in use. `updateResolution` is called after
  /// LowMemoryMode was set, `updateOtherUsers` after HideOtherUser.
  void ConnectSettings(Callback<void()> updateResolution, Callback<void()> updateOtherUsers);
  /// Sets all six switches. Returns false if `mode` was selected already.
  bool SelectMode(const std::string& mode, bool isSaving);
  /// Shows the stored values and reports all of them again.
  void UpdateData();
  static bool ConvertStringStateToBool(std::string_view value) { return value != "0"; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _lowImageQuality, _lowMemory, _lowAvatarQuality, _stopEffect,
           _hideOtherUser, _hideOtherAnimal);
  }

 private:
  struct Switch {
    ConfortSettingItem& Item;
    const PreferenceKey<bool>& Kept;
    const Callback<void(bool)>& OnChange;
    const char *Off, *On;
  };
  std::array<Switch, 6> Switches() const;

  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<ConfortSettingItem> _lowImageQuality, _lowMemory, _lowAvatarQuality, _stopEffect, _hideOtherUser,
      _hideOtherAnimal;
};

/// Confirms the chosen mode and lists its values.
class ConfortSettingCompleteWindow final : public BaseUIComponent {
 public:
  YRThickButton& CustomButton() const { return *_customButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  void UpdateText();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _completeText, _imageQualityText, _memoryText, _avatarQualityText, _effectText, _otherUserText,
           _otherAnimalText, _customButton, _closeButton);
  }

 private:
  WeakRef<YRText> _completeText, _imageQualityText, _memoryText, _avatarQualityText, _effectText, _otherUserText,
      _otherAnimalText;
  WeakRef<YRThickButton> _customButton, _closeButton;
};

}  // namespace Halvo
