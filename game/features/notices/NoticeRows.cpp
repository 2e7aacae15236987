#include "game/features/notices/NoticeRows.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

void NoticeRows::Fill(size_t count, std::string content, Maker make) {
  if (std::exchange(_content, content) == content) return;
  _growing.End();
  RemoveAllChildren();
  _scroll->SetViewportSize(_scroll->Width(), 0, true);
  _growing = Start(*this, Grow(count, std::move(make)));
}

Task<> NoticeRows::Grow(size_t count, Maker make) {
  constexpr int A_FRAME = 2;
  const auto isShown = [this] { return Active(); };
  co_await Until(isShown);
  float y = _edge;
  int made = 0;
  for (size_t i = 0; i < count; ++i) {
    const bool isSeen = y < _scroll->Height();
    if (!isSeen && made++ % A_FRAME == 0) co_await NextFrame();
    BaseUIComponent& row = make(i);
    row.AddTo(*this);
    row.SetPosition(0, -y);
    const float step = row.Height() + _gap;
    y += step;
    const float rest = float(count - i - 1) * step;  // they will be about as high
    _scroll->SetViewportSize(_scroll->Width(), y - _gap + rest + _edge);
  }
}

LAYOUT_KIND(NoticeRows);

}  // namespace Halvo
