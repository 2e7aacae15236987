#include "game/ui/toolkit/YRPulldown.h"

#include "engine/render/Window.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GraphicGroup.h"
#include "engine/ui/Ui.h"

namespace Halvo {

void YRPulldownChild::Select() {
  YRBaseButton::Select();
  SetColor(0xFFFFFF, 1).SetFontColor(0xFFFFFF);
}

void YRPulldownChild::Unselect() {
  YRBaseButton::Unselect();
  SetColor(0xFFFFFF, 0).SetFontColor(ToUInt(YRColor::Brown99784C));
}

static constexpr float EDGES = 6, LOWER_EDGE = 3;  // edges of the panel around the entries

void YRPulldown::OnWake() {
  BaseUIComponent::OnWake();
  _button->OnTappedHandler = [this] { Toggle(); };
  auto style = std::make_shared<VerticalLayoutStyle>();
  style->Width = _autoFitScrollHeight ? Width() - EDGES : _childTemp->Width();
  _scrollContainer->Initialize(std::move(style));
}

/// Returns the panel's position relative to the button's top. The panel lies below the button, or above it if there is
/// room only there, on the screen and in the scroll view around it.
static float PanelTop(const Node& node, float height) {
  const Affine place = node.GetWorldTransform().World;
  float low = Ui::FromScreen(node, {}).y, high = Ui::FromScreen(node, Screen::Size()).y;
  for (const ClipRegion* seen = Mask::ClipRegionFor(node); seen; seen = seen->Outer) {
    low = std::max(low, place.InverseTransform(seen->World(seen->Area.Min())).y);
    high = std::min(high, place.InverseTransform(seen->World(seen->Area.Max())).y);
  }
  const Box button = node.RectangleOrNull()->Area();
  const float list = height - button.h;
  return button.y - list < low && button.Max().y + list <= high ? height - LOWER_EDGE : 0;
}

void YRPulldown::Toggle() {
  const bool open = _scrollBackground->IsActive();
  if (!open) _scrollBackground->SetPosition(_scrollBackground->X(), PanelTop(Host(), _scrollBackground->Height()));
  _scrollBackground->Host().Get<Canvas>()->InheritSorting();
  open ? _scrollBackground->Hide() : _scrollBackground->Show();
  (open ? OnListClose : OnListOpen)();
}

/// Closes the list, so that it is closed when its window opens again.
void YRPulldown::OnDisable() {
  if (_scrollBackground) _scrollBackground->Hide();
}

void YRPulldown::OnUpdate(float) {
  if (_scrollBackground->IsActive() && Ui::IsTouchedOutside(Host())) Toggle();
}

void YRPulldown::SetContents(const OrderedMap<std::string>& contents, const std::string& defaultKey) {
  _childs.clear();
  _scrollContainer->ResetAll();
  _selectedKay = contents.Has(defaultKey) || contents.empty() ? defaultKey : contents.begin()->first;
  for (auto& [key, label] : contents) {
    auto& child = Clone(*_childTemp);
    if (_autoFitScrollHeight) child.SetSize(Width() - EDGES, child.Height());
    child.SetText(label);
    child.OnClick({*this, [this, key] { Select(key, true); }});
    child.Show();
    _scrollContainer->Add(child);
    _childs[key] = child;
    if (key == _selectedKay) {
      _button->SetText(label);
      child.Select();
    } else {
      child.Unselect();
    }
  }
  _scrollContainer->Refresh();
  if (_autoFitScrollHeight) {
    _scrollBackground->SetForceAnchor({0, 1}, {0, 1});
    _scrollBackground->SetForcePivot({0, 1});
    _scrollBackground->SetSize(Width(), _scrollContainer->Height() + Height() + LOWER_EDGE);
  }
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

void YRPulldown::Select(const std::string& key, bool callSelectedCallback) {
  _selectedKay = key;
  if (callSelectedCallback) SelectChild(key);
  std::string label;
  for (auto& [one, child] : _childs) {
    if (one == key) {
      child->Select();
      label = child->BaseLabel->Text();
    } else {
      child->Unselect();
    }
  }
  _button->SetText(std::move(label));
  _scrollBackground->Hide();
}

REGISTER_COMPONENT(YRPulldownChild);
REGISTER_COMPONENT(YRPulldown);

}  // namespace Halvo
