#include "game/features/notices/NoticeRows.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void NoticeRows::MoveToTop() { _scroll->SetViewportSize(_scroll->ViewportWidth(), _scroll->ViewportHeight(), true); }

void NoticeRows::Fill(std::vector<std::string> contents, Maker make) {
  if (std::exchange(_contents, contents) == contents) return;
  _growing.Cancel();
  auto before = std::exchange(_rows, {});
  std::vector<Row> rows;
  for (const std::string& content : contents) {
    auto same = before.extract(content);
    rows.push_back(same ? same.mapped() : Row());
    if (same) _rows.insert(std::move(same));
  }
  for (auto& [content, row] : before) RemoveChild(*row);
  if (_rows.empty()) _scroll->SetViewportSize(_scroll->Width(), 0);
  _growing = Start(*this, CreateRows(std::move(rows), std::move(make)));
}

Task<> NoticeRows::CreateRows(std::vector<Row> rows, Maker make) {
  constexpr int A_FRAME = 2;
  const auto isShown = [this] { return Active(); };
  co_await Until(isShown);
  float y = _edge;
  int made = 0;
  for (size_t i = 0; i < rows.size(); ++i) {
    if (!rows[i]) {
      const bool isSeen = y < _scroll->Height();
      if (!isSeen && made++ % A_FRAME == 0) co_await NextFrame();
      rows[i] = make(i);
      rows[i]->AddTo(*this);
      _rows.emplace(_contents[i], rows[i]);
    }
    rows[i]->SetPosition(0, -y);
    const float step = rows[i]->Height() + _gap;
    y += step;
    const float rest = float(rows.size() - i - 1) * step;  // estimate for the rows that don't exist yet
    _scroll->SetViewportSize(_scroll->Width(), y - _gap + rest + _edge);
  }
}

REGISTER_COMPONENT(NoticeRows);

}  // namespace Halvo
