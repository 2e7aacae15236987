#include "game/ui/windows/ConfortSetting.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

using Local = LocalPreferences;

constexpr const char *USUAL = "標準", *SAVING = "省エネ", *SEEN = "表示", *HIDDEN = "非表示";

void ConfortSettingItem::OnWake() {
  BaseUIComponent::OnWake();
  _hintButton->OnClick([this] {
    if (_hintContainer) _hintContainer->IsActive() ? _hintContainer->Hide() : _hintContainer->Show();
  });
}

std::array<ConfortSettingView::Switch, 6> ConfortSettingView::Switches() const {
  return {{
      {*_lowImageQuality, Local::CustomLowImageQuality, OnChangeLowImageQualitySetting, USUAL, SAVING},
      {*_lowMemory, Local::CustomLowMemoryMode, OnChangeLowMemorySetting, USUAL, SAVING},
      {*_lowAvatarQuality, Local::CustomLowAvatarQuality, OnChangeLowAvatarQualitySetting, USUAL, SAVING},
      {*_stopEffect, Local::CustomStopEffect, OnChangeStopEffectSetting, SEEN, HIDDEN},
      {*_hideOtherUser, Local::CustomHideOtherUser, OnChangeHideOtherUserSetting, SEEN, HIDDEN},
      {*_hideOtherAnimal, Local::CustomHideOtherAnimal, OnChangeHideOtherAnimalSetting, SEEN, HIDDEN},
  }};
}

void ConfortSettingView::Initialize() {
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height());
  for (const Switch& one : Switches()) {
    YRPulldown& pulldown = one.Item.PullDown();
    pulldown.SetContents({{"0", one.Off}, {"1", one.On}});
    pulldown.SelectChild = [&kept = one.Kept, &change = one.OnChange](const std::string& key) {
      const bool isOn = ConvertStringStateToBool(key);
      kept.Set(isOn);
      change(isOn);
    };
  }
}

void ConfortSettingView::ConnectSettings(Callback<void()> updateResolution, Callback<void()> updateOtherUsers) {
  const auto set = [](const PreferenceKey<bool>& flag, Callback<void()> update = {}) {
    return [&flag, update = std::move(update)](bool isOn) {
      flag.Set(isOn);
      update();
    };
  };
  OnChangeLowImageQualitySetting = set(Local::LowImageQuality);
  OnChangeLowMemorySetting = set(Local::LowMemoryMode, std::move(updateResolution));
  OnChangeLowAvatarQualitySetting = set(Local::LowAvatarQuality);
  OnChangeStopEffectSetting = set(Local::StopEffect);
  OnChangeHideOtherUserSetting = set(Local::HideOtherUser, std::move(updateOtherUsers));
  OnChangeHideOtherAnimalSetting = set(Local::HideOtherAnimal);
}

bool ConfortSettingView::SelectMode(const std::string& mode, bool isSaving) {
  if (Local::ConfortSetting.Get() == mode) return false;
  Local::ConfortSetting.Set(mode);
  for (const Switch& one : Switches()) one.OnChange(isSaving);
  return true;
}

void ConfortSettingView::UpdateData() {
  for (const Switch& one : Switches()) one.Item.PullDown().Select(one.Kept.Get() ? "1" : "0", true);
}

void ConfortSettingCompleteWindow::UpdateText() {
  const std::string mode = Local::ConfortSetting.Get();
  const char* const name = mode == "standard"        ? "標準モード"
                           : mode == "energy_saving" ? "省エネモード"
                           : mode == "custom"        ? "カスタムモード"
                                                     : "";
  _completeText->SetText(StringUtility::join("【<color=#FF7C79>", name, "</color>に切り替えました】"));
  const auto show = [](YRText& text, const PreferenceKey<bool>& flag, const char* off, const char* on) {
    text.SetText(flag.Get() ? on : off);
  };
  show(*_imageQualityText, Local::LowImageQuality, USUAL, SAVING);
  show(*_memoryText, Local::LowMemoryMode, USUAL, SAVING);
  show(*_avatarQualityText, Local::LowAvatarQuality, USUAL, SAVING);
  show(*_effectText, Local::StopEffect, SEEN, HIDDEN);
  show(*_otherUserText, Local::HideOtherUser, SEEN, HIDDEN);
  show(*_otherAnimalText, Local::HideOtherAnimal, SEEN, HIDDEN);
}

REGISTER_COMPONENT(ConfortSettingItem);
REGISTER_COMPONENT(ConfortSettingView);
REGISTER_COMPONENT(ConfortSettingCompleteWindow);

}  // namespace Halvo
