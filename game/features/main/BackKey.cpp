#include "game/features/main/BackKey.h"

#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/GardenSight.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {
namespace {

/// Names of the buttons that leave or close something, in the order in which the back key looks for them: it leaves a
/// page before it closes the window.
constexpr std::string_view NAMES[]{"back", "backButton", "close", "closeButton", "cancelButton", "endButton"};

/// Returns whether a finger could press the button: visible, enabled and not covered.
bool IsInReach(const YRBaseButton& button) {
  const Vec2 place = Ui::ToScreen(button.Host(), button.UIRect().Area().Centre());
  if (!Box{0, 0, Screen::Size().x, Screen::Size().y}.Has(place)) return false;  // hidden beside the screen
  const auto touched = Ui::GraphicsAt(place);
  const Node* node = touched.empty() ? nullptr : touched.front();
  while (node && node != &button.Host()) node = node->Parent();
  return node && button.Enabled();
}

template <class T> std::vector<T*> All() {
  std::vector<T*> all;
  for (auto& scene : World::AllScenes()) {
    for (T* button : scene->Top().FindAllInSubtree<T>(false)) all.push_back(button);
  }
  return all;
}

/// Scenes in which the back key may lose something publish "AskBeforeBack", which returns whether it has opened a
/// question.
bool AsksFirst(const YRBaseButton& button) {
  for (auto* const presenter : button.Host().GetScene().Top().FindAllInSubtree<BasePresenter>(false)) {
    const auto* const ask = presenter->Published().Find("AskBeforeBack");
    if (ask && (*ask)({}).Or(false)) return true;
  }
  return false;
}

bool IsSystem(std::string_view scene) {
  constexpr std::string_view SYSTEM[]{"Main", "StartUI", "CommonUI"};
  return std::ranges::find(SYSTEM, scene) != std::end(SYSTEM);
}

}  // namespace

bool BackKey::GoBack() {
  const auto buttons = All<YRBaseButton>();
  for (const std::string_view name : NAMES) {
    const auto found = std::ranges::find_if(
        buttons, [&](const YRBaseButton* button) { return button->Host().Name == name && IsInReach(*button); });
    if (found == buttons.end()) continue;
    const auto* const question = (*found)->Host().FindUpwards<YRConfirmWindow>();
    if (question && question->OnBack) question->OnBack();
    else if (question || !AsksFirst(**found)) (*found)->OnClick(Pointer());
    return true;
  }
  for (YRThickButton* const button : All<YRThickButton>()) {
    if (!button->IsDismissButton || !IsInReach(*button)) continue;
    button->OnClick(Pointer());
    return true;
  }
  return false;
}

bool BackKey::IsGardenCovered() {
  const std::string_view cover = GardenSight::Cover();
  return !cover.empty() && !IsSystem(cover);
}

bool BackKey::IsSystemInFront() { return IsSystem(GardenSight::Cover()); }

}  // namespace Halvo
