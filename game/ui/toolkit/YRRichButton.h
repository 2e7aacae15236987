#pragma once
#include "game/ui/toolkit/Styles.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// Button with skeletal animations in front of and behind its picture, which play when it is pressed, tapped, shown and
/// hidden, and while it waits. A suffix of their names selects the animations for its two states.
class YRRichButton final : public YRBaseButton {
 public:
  std::string ToggleNowEventName, ToggleNextEventName;  // suffixes for the current state and for the state after a tap

  YRRichButton& Initialize(const Halvo::ImageButtonStyle& style);
  /// Destroys the previous skeleton. Null removes it.
  void SetFrontSkel(YRSkel* skel) { Replace(_front, skel); }
  void SetBackSkel(YRSkel* skel) { Replace(_back, skel); }
  YRSkel* FrontSkel() const { return _front.Skel.Get(); }
  YRSkel* BackSkel() const { return _back.Skel.Get(); }
  void PlayAnimation(std::string_view key, bool toWaitAnimation);
  /// While `val` is true, touches start no animations.
  void SetCancelPlayMotionMode(bool val) { _isCancelPlayMotion = val; }
  bool IsCancelPlayMotionMode() const { return _isCancelPlayMotion; }
  /// Show() and Hide() only play animations.
  void Show() override { PlayAnimation("show", true); }
  void Hide() override { PlayAnimation("hide", false); }
  void HideImage() { BaseImage->Hide(); }
  void SetImageColor(uint32_t color, float alpha = 1) { BaseImage->SetColor(color, alpha); }
  void Lock() override { Disable(); }
  void Unlock() override { Enable(); }

  void OnDown(const Pointer& pointer) override;
  void OnEnter(const Pointer& pointer) override;
  void OnExit(const Pointer& pointer) override;
  void OnClick(const Pointer& pointer) override {
    if (Enabled()) YRBaseButton::OnClick(pointer);  // a disabled button would play a sound
  }
  using YRBaseButton::OnClick;
  using YRBaseButton::OnDown;
  using YRBaseButton::OnEnter;
  using YRBaseButton::OnExit;

 private:
  struct Side {
    WeakRef<YRSkel> Skel;
    std::vector<std::string> WaitingList;
  };
  void PrepareTap() override;
  void Replace(Side& side, YRSkel* skel);
  void PlayMotion(const std::string& key, bool toWaitAnimation);

  Side _front, _back;
  bool _isEnter = false, _isCancelPlayMotion = false;
};

}  // namespace Halvo
