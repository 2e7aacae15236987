#include "game/features/garden/MultipleTimeView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

void MultipleTimeView::Initialize(WeakRef<ITextureLoader> textureLoader) {
  _textureLoader = std::move(textureLoader);
  _titleText->MeshTextCharacterSpacing(-1);
}

void MultipleTimeView::UpdateData(Event data) {
  _needsShow = true;
  _targetCode = data->Code;
  _titleText->SetText(StringUtility::join(data->Effect, "倍<size=12>タイム中</size>"));
  _itemThumbnail->LoadItem(data->Code, _textureLoader);
  _endTime = VeskClock::At(data->Term ? data->Term->End : 0);
  UpdateCountDown();
  OnTappedHandler = [this, data] {
    if (ShowDetail) ShowDetail(data);
  };
}

void MultipleTimeView::UpdateCountDown() {
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(VeskClock::TimeSpanFromNow(_endTime)).count();
  if (left <= 0) {
    _tick.Cancel();
    _termText->SetText("終了しました");
    return;
  }
  _termText->SetText(left >= 600 ? "あと" + DateUtility::formatDisitColon(int(left)) : "もうすぐ終了");
  _tick = After(*this, 1, [this] { UpdateCountDown(); });
}

REGISTER_COMPONENT(MultipleTimeView);

}  // namespace Halvo
