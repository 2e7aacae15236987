#pragma once
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

/// A bookmark.
class IdeaBookTab final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void SetIdeaBookTab(const std::string& key, const std::string& title);
  void Selected(bool isSelected);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _selectLabel, _unselectLabel);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRText> _selectLabel, _unselectLabel;
  std::string _sprite;
};

/// The bookmarks of a book. The prefab serves as the first one.
class IdeaBookTabsController final : public BaseUIComponent {
 public:
  using Titles = std::vector<std::pair<std::string, std::string>>;  // keys and titles of the tabs

  Callback<void(const std::string& key)> OnSelectTab;
  std::string CurrentParentTabKey;

  void SetTabList(const Titles& titles);
  void UpdateSelectTab(const std::string& key);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _mainTabContainer, _tabPrefab);
  }

 private:
  WeakRef<BaseUIComponent> _mainTabContainer;
  WeakRef<IdeaBookTab> _tabPrefab;
  std::vector<std::pair<std::string, WeakRef<IdeaBookTab>>> _tabs;
};

}  // namespace Halvo
