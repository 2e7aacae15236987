#pragma once
#include "engine/ui/Slider.h"
#include "game/features/overlay/TipsView.h"
#include "game/ui/toolkit/YRSkel.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Loading screen: a running animal, a text that says what is being done, and tips. A click shows the next tip. While
/// the game starts there is a help button instead of the animal.
class YRLoading final : public InteractiveUIComponent {
 public:
  YRThickButton& InquiryButton() const { return *_inquiryButton; }
  Halvo::TipsView& TipsView() const { return *_tipsView; }

  void SetAppAwakeMode() { _isAppAwakeMode = true; }
  void SetNormalMode() { _isAppAwakeMode = false; }
  void SetAnimal(std::string_view key, int scale, int posX, int posY, bool flipX);
  void StartAnimation(TipsType tipsType, bool doMotion, float alpha);
  void StartHideAnimation(bool doMotion);
  void StopAnimal() { _skel->ClearTrack(0); }

  void SetWorkingText(std::string text) { _workingText->SetText(std::move(text)); }
  void SetupDownloadState();
  void UpdateDownloadState(std::string text) { _downloadText->SetText(std::move(text)); }
  void HideDownloadState();

  /// Hides the animal while a window is open, because it would be drawn above the window.
  void ShowResourceDownloadWindow();
  void HideResourceDownloadWindow();

  /// Activates the screen, which stays invisible until StartAnimation().
  void Show() override;
  void Hide() override;
  void OnWake() override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _background, _skel, _downloadText, _attentionText, _workingText, _inquiryButton, _tipsView);
  }

 private:
  void PlaceTexts(TipsType tipsType);

  WeakRef<Image> _background;
  WeakRef<YRSkel> _skel;
  WeakRef<YRText> _downloadText, _attentionText, _workingText;
  WeakRef<YRThickButton> _inquiryButton;
  WeakRef<Halvo::TipsView> _tipsView;
  bool _isAppAwakeMode = false;
};

}  // namespace Halvo
