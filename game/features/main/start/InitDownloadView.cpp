#include "game/features/main/start/InitDownloadView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void InitDownloadView::Initialize() {
  _progressImage->SetSize(0, 0);
  _icon->SetPosition(0, 0);
  UpdateProgressText({});
}

void InitDownloadView::SetExtendDownload() {
  _progressFrame->SetImage(_extendProgressFrame).SetColor(0xFFFFFF);
  _progressText->SetYRColor(YRColor::Brown99784C).UnsetOutline();
}

void InitDownloadView::UpdateProgress(float progress) {
  const float length = float(_maxProgressBarSize) * std::clamp(progress, 0.f, 1.f);
  _progressImage->SetSize(length, 10);
  _icon->SetPosition(length, 0);
}

REGISTER_COMPONENT(InitDownloadView);

}  // namespace Halvo
