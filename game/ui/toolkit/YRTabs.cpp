#include "game/ui/toolkit/YRTabs.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

// ---- single tab

YRTab& YRTab::Initialize() {
  _button->Initialize();
  if (!_enabledBaseImage) {
    _enabledBaseImage = _button->BaseImage->ImageComponent().Picture;
    _enabledBaseColor = _button->BaseImage->Color();
    _enabledFontColor = _button->BaseLabel->TextColor();
    _unselectedSize = {Width(), Height()};
  }
  HideNotificationIcon();
  Unselect();
  return *this;
}

void YRTab::Apply(const SpriteRef& image, Colour base, Colour font) {
  if (image) _button->BaseImage->SetImage(image);
  _button->SetColor(base.Rgb()).SetFontColor(font.Rgb());
}

void YRTab::Enable() {
  _button->Enable();
  Apply(_enabledBaseImage, _enabledBaseColor, _enabledFontColor);
}

void YRTab::Disable() {
  _button->Disable();
  Apply(_disableBaseImage, _disabledBaseColor, _disabledFontColor);
}

void YRTab::Select() {
  _button->Select();
  Apply(_selectedBaseImage, _selectedBaseColor, _selectedFontColor);
  SetSize(_selectedSize.x > 0 ? _selectedSize.x : Width(), _selectedSize.y);
  Host().SetRotation(_selectedRotate);
}

void YRTab::Unselect() {
  _button->Unselect();
  SetSize(_unselectedSize.x, _unselectedSize.y);
  Host().SetRotation(0);
  Enable();
}

void YRTab::SetTitleOutline(uint32_t color, float distanceX, float distanceY) {
  _button->BaseLabel->SetOutline(color, distanceX, distanceY);
}

void YRTab::OnClick(Callback<void()> action) {
  if (Enabled()) _button->OnClick(std::move(action));
  else SoundManager::Instance().PlaySe("DisableTap");
}

void YRTab::ShowNotificationIcon(int num, std::string label) {
  if (!_notificationIcon) return;
  _notificationText->SetText(num != -1 && num < 100 ? std::to_string(num) : std::move(label));
  _notificationIcon->Show();
}

void YRTab::HideNotificationIcon() {
  if (!_notificationIcon) return;
  _notificationIcon->Hide();
  _notificationText->SetText("");
}

// ---- strip of tabs

YRTabsViewController& YRTabsViewController::SetWidth(float width) {
  constexpr float HEIGHT = 30;
  SetSize(width, HEIGHT);
  return *this;
}

void YRTabsViewController::UpdatePaddings() {
  _leftPaddingTotal = _leftPadding + (_isSafeAreaLeft ? ViewConfiguration::SafeAreaLeft() : 0);
  _rightPaddingTotal = _rightPadding + (_isSafeAreaRight ? ViewConfiguration::SafeAreaRight() : 0);
}

void YRTabsViewController::UpdateScrollArea(float width) {
  _mainTabContainer->SetSize(width, _mainTabContainer->Height());
  _tabContainer->SetSize(width, _mainTabContainer->Height());
  _scroll->SetViewportSize(_tabContainer->Width(), _tabContainer->Height(), true);
  const bool isLonger = width > Width();
  // Without scrolling, marks above the tabs must not be clipped.
  isLonger ? _scroll->EnableViewPortMask() : _scroll->DisableViewPortMask();
  _scroll->SetDirection(isLonger ? "horizontal" : "none");
}

YRTabsViewController& YRTabsViewController::SetTabList(const OrderedMap<std::string>& tabTitleDic) {
  _tabPrefab->AddTo(*this);  // keeps the template when the tabs are destroyed
  _tabPrefab->Hide();
  _mainTabContainer->RemoveAllChildren();
  _tabsDic.clear();
  UpdatePaddings();
  float x = _leftPaddingTotal;
  for (auto& [key, title] : tabTitleDic) {
    const bool first = _tabsDic.empty();
    if (first) _tabPrefab->AddTo(*_mainTabContainer);
    YRTab& tab = first ? *_tabPrefab : Clone(*_tabPrefab, &_mainTabContainer->Host());
    tab.Initialize();
    tab.SetTitle(title);
    tab.SetPosition(x, tab.Y());
    tab.OnClick({*this, [this, key] { Tapped(key); }});
    tab.Show();
    x += tab.Width() + _tabSpacingX;
    _tabsDic[key] = tab;
  }
  UpdateScrollArea(x + _rightPaddingTotal);
  return *this;
}

void YRTabsViewController::Tapped(const std::string& key) {
  if (key == CurrentParentTabKey) return;
  OnSelectTab(key, "");
}

void YRTabsViewController::UpdateSelectTab(const std::string& parentKey, const std::string&) {
  CurrentParentTabKey = parentKey;
  for (auto& [key, tab] : _tabsDic) tab->Selected(key == parentKey);
  if (const auto* const chosen = _tabsDic.Find(parentKey)) BringIntoView(**chosen);
}

void YRTabsViewController::BringIntoView(const YRTab& tab) {
  constexpr float PART_OF_THE_NEXT = 20, SECONDS = 0.2f;
  const float range = _scroll->ViewportWidth() - _scroll->Width();
  if (range <= 0) return;
  const float now = _scroll->ContentHorizontalMoveDistance();
  const float max = tab.X() - _leftPaddingTotal - PART_OF_THE_NEXT;
  const float min = tab.X() + tab.Width() + _rightPaddingTotal + PART_OF_THE_NEXT - _scroll->Width();
  const float to = std::clamp(std::min(std::max(now, min), max), 0.f, range);
  if (to != now) _scroll->SetHorizontalScrollPosition(to / range, true, SECONDS, Ease::OutCubic);
}

void YRTabsViewController::ResetCurrentTabKey() {
  CurrentParentTabKey.clear();
  for (auto& [key, tab] : _tabsDic) tab->Unselect();
  _scroll->SetHorizontalScrollPosition(0);
}

YRTab& YRTabsViewController::GetTab(std::string_view key) const {
  if (const auto* tab = _tabsDic.Find(key)) return **tab;
  throw std::out_of_range("unknown tab " + std::string(key));
}

REGISTER_COMPONENT(YRTab);
REGISTER_COMPONENT(YRTabsViewController);

}  // namespace Halvo
