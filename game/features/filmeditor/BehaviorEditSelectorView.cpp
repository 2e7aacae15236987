#include "game/features/filmeditor/BehaviorEditSelectorView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void BehaviorEditSelectorItem::Select() {
  _button->Select();
  _button->SetColor(0xFFEEEE);
}

void BehaviorEditSelectorItem::Unselect() {
  _button->Unselect();
  _button->SetColor(0xFFFFFF);
}

void BehaviorEditSelectorView::Initialize() { _scroll->SetContent(*_container); }

void BehaviorEditSelectorView::SetItemData(const CinemaToolConstant::Dictionary& labels, Handler onSelected) {
  static constexpr float WIDTH = 150, MAX_HEIGHT = 165, EDGES = 20;
  _container->ResetAll();
  _dic.clear();
  for (const auto& [code, label] : labels) {
    if (label.empty()) continue;
    auto& item = *_behaviorEditSelectorItemTemplate->Clone().Get<BehaviorEditSelectorItem>();
    item.UpdateData(label);
    item.Button().OnClick([this, onSelected, code, label] {
      onSelected(code, label);
      Hide();
    });
    _dic[code] = item;
    _container->AddLeft(item);
  }
  _container->Refresh();
  SetSize(WIDTH, std::min(_container->Height() + EDGES, MAX_HEIGHT));
  _scroll->SetViewportSize(_container->Width(), _container->Height(), true);
}

void BehaviorEditSelectorView::UpdateData(const std::string& currentKey) {
  for (auto& [code, item] : _dic) code == currentKey ? item->Select() : item->Unselect();
}

void BehaviorEditSelectorView::Hide() {
  HideAction();
  BaseUIComponent::Hide();
}

REGISTER_COMPONENT(BehaviorEditSelectorItem);
REGISTER_COMPONENT(BehaviorEditSelectorView);

}  // namespace Halvo
