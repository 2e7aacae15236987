#pragma once
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Entry of a pull-down list.
class YRPulldownChild : public YRBaseButton {
 public:
  void Select() override;
  void Unselect() override;
};

/// Shows the selected entry, and a list of all entries while it is open.
class YRPulldown : public BaseUIComponent {
 public:
  Callback<void(std::string key)> SelectChild;
  Callback<void()> OnListOpen, OnListClose;  // called when the button, or a touch outside, opens or closes the list

  const std::string& SelectedKay() const { return _selectedKay; }
  int ChildCount() const { return int(_childs.size()); }
  float OpenedHeight() const { return _scrollBackground->Height(); }
  /// `contents`: labels by key. Selects the first entry if `defaultKey` isn't among them.
  virtual void SetContents(const OrderedMap<std::string>& contents, const std::string& defaultKey = {});
  virtual void Select(const std::string& key, bool callSelectedCallback);

  void OnWake() override;
  void OnDisable() override;
  void OnUpdate(float) override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _childTemp, _button, _scrollBackground, _scroll, _scrollContainer, _autoFitScrollHeight);
  }

 protected:
  WeakRef<YRPulldownChild> _childTemp;
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _scrollBackground;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  bool _autoFitScrollHeight = false;
  OrderedMap<WeakRef<YRPulldownChild>> _childs;

 private:
  void Toggle();
  std::string _selectedKay;
};

}  // namespace Halvo
