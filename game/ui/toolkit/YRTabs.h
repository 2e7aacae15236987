#pragma once
// Tabs and the strip that contains them.
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Button with a badge, and with a different look and size while it is selected.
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
  /// Ignored while the tab is disabled.
  void OnClick(Callback<void()> action);
  using InteractiveUIComponent::OnClick;
  /// Shows numbers up to 99. For -1 and for larger numbers it shows `label`.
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
  float _selectedRotate = 0;  // rotation of the selected tab in degrees
  WeakRef<YRImage> _notificationIcon;
  WeakRef<YRText> _notificationText;
};

/// Strip of tabs. A tap only notifies the owner, which then calls UpdateSelectTab().
class YRTabsViewController : public BaseUIComponent {
 public:
  std::string CurrentParentTabKey;
  Callback<void(std::string parentKey, std::string childKey)> OnSelectTab;

  YRTabsViewController& Initialize() { return *this; }
  YRTabsViewController& SetWidth(float width);
  virtual YRTabsViewController& SetTabList(const OrderedMap<std::string>& tabTitleDic);
  virtual void UpdateSelectTab(const std::string& parentKey, const std::string& selectedKey = {});
  /// Selects no tab and scrolls to the first ones.
  void ResetCurrentTabKey();
  /// Throws std::out_of_range if there is no such tab.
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
