#pragma once
// Tabs, and the strip that they stand in.
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// A button with a look and a size of its own while it is selected, and a badge.
class YRTab : public InteractiveUIComponent {
 public:
  YRTab& Initialize();
  void Enable() override;
  void Disable() override;
  virtual bool IsSelected() const { return _button->IsSelected(); }
  virtual void SetTitle(std::string title) { _button->SetText(std::move(title)); }
  virtual void SetTitleSize(float width, float height) { _button->BaseLabel->SetSize(width, height); }
  void SetTitleFontSize(int size) { _button->SetFontSize(size); }
  void SetTitleOutline(uint32_t color, float distanceX, float distanceY);
  void UnsetTitleOutline() { _button->BaseLabel->UnsetOutline(); }
  virtual void Select();
  virtual void Unselect();
  void Selected(bool flag) { flag ? Select() : Unselect(); }
  /// A disabled tab doesn't take it.
  void OnClick(Callback<void()> action);
  using InteractiveUIComponent::OnClick;
  /// Up to 99; -1 and more show the label.
  void ShowNotificationIcon(int num, std::string label);
  void HideNotificationIcon();

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _button);
    field("selectedBaseImage", _selectedBaseImage, Optional);
    field("disableBaseImage", _disableBaseImage, Optional);
    field("enabledBaseImage", _enabledBaseImage, Optional);
    FIELDS(field, _selectedBaseColor, _disabledBaseColor, _enabledBaseColor, _selectedFontColor, _disabledFontColor,
           _enabledFontColor, _selectedSize, _unselectedSize, _selectedRotate);
    field("notificationIcon", _notificationIcon, Optional);
    field("notificationText", _notificationText, Optional);
  }

 protected:
  WeakRef<YRBaseButton> _button;

 private:
  void Apply(const SpriteRef& image, Colour base, Colour font);

  SpriteRef _selectedBaseImage, _disableBaseImage, _enabledBaseImage;
  Colour _selectedBaseColor, _disabledBaseColor, _enabledBaseColor, _selectedFontColor, _disabledFontColor,
      _enabledFontColor;
  Vec2 _selectedSize, _unselectedSize;
  float _selectedRotate = 0;  // degrees
  WeakRef<YRImage> _notificationIcon;
  WeakRef<YRText> _notificationText;
};

/// A strip of tabs. A tap only tells the owner, who answers with UpdateSelectTab().
class YRTabsViewController : public BaseUIComponent {
 public:
  std::string CurrentParentTabKey;
  Callback<void(std::string parentKey, std::string childKey)> OnSelectTab;

  YRTabsViewController& Initialize() { return *this; }
  YRTabsViewController& SetWidth(float width);
  virtual YRTabsViewController& SetTabList(const OrderedMap<std::string>& tabTitleDic);
  virtual void UpdateSelectTab(const std::string& parentKey, const std::string& selectedKey = {});
  /// None is chosen, and the first ones are seen.
  void ResetCurrentTabKey();
  /// Throws if there is none.
  YRTab& GetTab(std::string_view key) const;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _tabPrefab, _background, _scroll, _tabContainer, _mainTabContainer, _leftPadding, _rightPadding,
           _isSafeAreaLeft, _isSafeAreaRight, _tabSpacingX);
  }

 protected:
  void Tapped(const std::string& key);
  void UpdatePaddings();
  void UpdateScrollArea(float width);
  void BringIntoView(const YRTab& tab);

  WeakRef<YRTab> _tabPrefab;
  WeakRef<YRImage> _background;
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _tabContainer, _mainTabContainer;
  OrderedMap<WeakRef<YRTab>> _tabsDic;
  float _leftPadding = 4, _rightPadding = 4, _leftPaddingTotal = 0, _rightPaddingTotal = 0;
  bool _isSafeAreaLeft = false, _isSafeAreaRight = false;
  float _tabSpacingX = 3;
};

}  // namespace Halvo
