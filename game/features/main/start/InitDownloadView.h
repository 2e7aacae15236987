#pragma once
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Progress of a download, as a turnip that rolls along a bar.
class InitDownloadView final : public BaseUIComponent {
 public:
  void Initialize();
  /// Shows the bar on its own background, for downloads outside the prologue.
  void SetExtendDownload();
  void UpdateProgress(float progress);
  void UpdateProgressText(std::string text) { _progressText->SetText(std::move(text)); }
  void Complete() { UpdateProgressText("ダウンロード完了！"); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _icon, _progressBar, _progressImage, _progressText, _progressFrame, _maxProgressBarSize,
           _extendProgressFrame);
  }

 private:
  WeakRef<YRImage> _icon, _progressBar, _progressImage, _progressFrame;
  WeakRef<YRText> _progressText;
  int _maxProgressBarSize = 154;
  SpriteRef _extendProgressFrame;
};

}  // namespace Halvo
