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

/// A list of words to choose from. It closes once one is chosen.
class BehaviorEditSelectorView final : public BaseUIComponent {
 public:
  using Handler = Callback<void(std::string code, std::string label)>;

  Callback<void()> HideAction;  // whenever it closes

  YRBaseButton& CloseButton() const { return *_closeButton; }
  void Initialize();
  /// What has no label is not offered.
  void SetItemData(const CinemaToolConstant::Dictionary& labels, Handler onSelected);
  /// Marks what is chosen now.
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
  OrderedMap<WeakRef<BehaviorEditSelectorItem>> _dic;  // by code
};

}  // namespace Halvo
