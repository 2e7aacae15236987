#include "game/features/dressup/CreateListView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

// ---- CreateItemThumbnailButton

void CreateItemThumbnailButton::Initialize() {
  _thumbnail->Initialize();
  _button->OnClick([this] {
    if (_data) OnClickHandler(*_data);
  });
}

void CreateItemThumbnailButton::UpdateData(const Data& item) {
  _data = item;
  Host().Name = item->Category + item->SubCategory + std::to_string(item->Index);
  _thumbnail->SetImage(CreateConfiguration::Picture(*item));
  const Vec2 size = CreateConfiguration::PictureSize(item->Category);
  const Vec2 edge{(Width() - size.x) / 2, (Height() - size.y) / 2};
  _itemImage->SetOffsetMin(edge.x, edge.y).SetOffsetMax(-edge.x, -edge.y);
  UpdateMarks();
}

void CreateItemThumbnailButton::UpdateMarks() {
  if (_data) IsUsed(*_data) ? _thumbnail->Select() : _thumbnail->Unselect();
}

// ---- CreateCircleColorButton

void CreateCircleColorButton::OnWake() {
  YRBaseButton::OnWake();
  _size = Width();
  _outlineSize = _face->X();
}

void CreateCircleColorButton::Resize(float size, float outline) {
  SetSize(size, size);
  _face->SetOffsetMin(outline, outline).SetOffsetMax(-outline, -outline);
}

void CreateCircleColorButton::Select() {
  YRBaseButton::Select();
  SetColor(_selectedOutlineColor);
  Resize(_selectedSize, _selectedOutlineSize);
}

void CreateCircleColorButton::Unselect() {
  YRBaseButton::Unselect();
  SetEnableColor();
  Resize(_size, _outlineSize);
}

// ---- CreateListView

void CreateListView::Initialize() {
  const float beside = ViewConfiguration::SafeAreaRight();
  _tabsView->SetOffsetMax(beside, 0);
  _colorButtonScrollView->SetOffsetMax(beside, _colorButtonScrollView->UIRect().OffsetMax().y);
  _tabsView->Initialize().SetTabList(CreateConfiguration::TabLabelDic);
  _pages.Initialize(*_scrollController, *_thumbnailButtonPrefab, *_dressupItemSeparatorTemplate, Width());
  _pages.Prepare = [this](CreateItemThumbnailButton& button) {
    button.Initialize();
    button.IsUsed = IsUsed;
    button.OnClickHandler = [this](const CreateItemData& item) { OnSelectedItem(item); };
  };
}

void CreateListView::ShowTab(const std::string& tab) {
  _tabsView->UpdateSelectTab(tab);
  const bool hasMany = tab == "make" || tab == "mole";
  _selectableCountLabel->SetText(tab == "make" ? "3つまで選択可能" : "2つまで選択可能");
  hasMany ? _selectableCountLabel->Show() : _selectableCountLabel->Hide();
  auto items = CreateConfiguration::Items(tab);
  std::erase_if(items, [](auto& item) { return !CreateConfiguration::IsDrawn(*item); });
  _pages.Clear();
  _pages.Add(items, int(items.size()), 1);
}

void CreateListView::UpdateColorChip(const std::string& category, int32_t selected) {
  constexpr float FIRST = 14, GAP = 22;
  _colorButtonContainer->RemoveAllChildren();
  _colorButtonsDic.clear();
  float x = FIRST;
  for (const auto& [index, color] : CreateConfiguration::Colors(category)) {
    auto& chip = Clone(*_circleButtonPrefab, &_colorButtonContainer->Host());
    const float width = chip.Width();
    chip.Show();
    chip.SetFaceColor(color);
    chip.SetPosition(x + width / 2, chip.Y());
    chip.OnClick([this, index = index] {
      SelectColor(index);
      OnSelectedColor(index);
    });
    _colorButtonsDic[index] = chip;
    x += width + GAP;
  }
  SelectColor(selected);
  x += ViewConfiguration::SafeAreaRight();  // room at the end, so that the notch doesn't cover the last button
  _colorButtonContainer->SetSize(x, _colorButtonContainer->Height());
  _colorButtonScrollView->SetViewportSize(x, _colorButtonContainer->Height(), true);
}

void CreateListView::SelectColor(int32_t index) {
  for (auto& [other, chip] : _colorButtonsDic) other == index ? chip->Select() : chip->Unselect();
}

REGISTER_COMPONENT(CreateItemThumbnailButton);
REGISTER_COMPONENT(CreateCircleColorButton);
REGISTER_COMPONENT(CreateListView);

}  // namespace Halvo
