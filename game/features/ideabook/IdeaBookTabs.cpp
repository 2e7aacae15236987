#include "game/features/ideabook/IdeaBookTabs.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void IdeaBookTab::SetIdeaBookTab(const std::string& key, const std::string& title) {
  _sprite = "shop/bookmark-" + (key == "history" || key == "recommend" ? key : "recipe");
  _selectLabel->SetText(title);
  _unselectLabel->SetText(title);
}

void IdeaBookTab::Selected(bool isSelected) {
  constexpr float LOW = 26, HIGH = 32;
  _button->SetImage(Resources::Get<Sprite>(isSelected ? _sprite + "-on" : _sprite));
  SetSize(Width(), isSelected ? HIGH : LOW);
  isSelected ? _selectLabel->Show() : _selectLabel->Hide();
  isSelected ? _unselectLabel->Hide() : _unselectLabel->Show();
}

void IdeaBookTabsController::SetTabList(const Titles& titles) {
  constexpr float GAP = 2;
  float x = 0;
  for (auto& [key, title] : titles) {
    IdeaBookTab& tab = Clone(*_tabPrefab, &_mainTabContainer->Host());
    tab.SetIdeaBookTab(key, title);
    tab.SetPosition(x, tab.Y());
    tab.Show();
    tab.Button().OnClick([this, key = key] {
      if (key == CurrentParentTabKey) return;
      UpdateSelectTab("");  // no tab is selected until the recipes come
      OnSelectTab(key);
    });
    x += tab.Width() + GAP;
    _tabs.emplace_back(key, tab);
  }
}

void IdeaBookTabsController::UpdateSelectTab(const std::string& key) {
  CurrentParentTabKey = key;
  for (auto& [tabKey, tab] : _tabs) tab->Selected(tabKey == key);
}

REGISTER_COMPONENT(IdeaBookTab);
REGISTER_COMPONENT(IdeaBookTabsController);

}  // namespace Halvo
