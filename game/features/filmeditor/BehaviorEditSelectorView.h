#pragma once
#include "engine/scene/Layout.h"
#include "game/features/filmeditor/CinemaToolConstant.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

class BehaviorEditSelectorItem final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(std::string label) { _button->SetText(std::move(label)); }
  void Select();
  void Unselect();
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button);
  }

 private:
  WeakRef<YRBaseButton> _button;
};

/// List of values to choose from. Closes when one is chosen.
class BehaviorEditSelectorView final : public BaseUIComponent {
 public:
  using Handler = Callback<void(std::string code, std::string label)>;

  Callback<void()> HideAction;  // called whenever the list closes

  YRBaseButton& CloseButton() const { return *_closeButton; }
  void Initialize();
  /// Sets the values. Those without a label are left out.
  void SetItemData(const CinemaToolConstant::Dictionary& labels, Handler onSelected);
  /// Highlights the current value.
  void UpdateData(const std::string& currentKey);
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _scroll, _container);
    field("item", _behaviorEditSelectorItemTemplate);
  }

 private:
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _container;
  std::shared_ptr<Template> _behaviorEditSelectorItemTemplate;
  OrderedMap<WeakRef<BehaviorEditSelectorItem>> _dic;  // items by code
};

}  // namespace Halvo
