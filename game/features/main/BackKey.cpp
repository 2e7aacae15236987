#include "game/features/main/BackKey.h"

#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/framework/SceneCanvasManager.h"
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

}  // namespace

bool BackKey::GoBack() {
  const auto buttons = All<YRBaseButton>();
  for (const std::string_view name : NAMES) {
    const auto found = std::ranges::find_if(
        buttons, [&](const YRBaseButton* button) { return button->Host().Name == name && IsInReach(*button); });
    if (found == buttons.end()) continue;
    const auto* const question = (*found)->Host().FindUpwards<YRConfirmWindow>();
    if (question && question->OnBack) question->OnBack();
    else (*found)->OnClick(Pointer());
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
  constexpr std::string_view TOOLS[]{"AreaUI", "GlobalUI"};
  // These may cover the garden without blocking the back key: title and loading screens.
  constexpr std::string_view WITHOUT[]{"Main", "StartUI", "CommonUI"};
  const auto& locks = SceneCanvasManager::Instance();
  if (std::ranges::any_of(TOOLS, [&](auto scene) { return locks.IsLocked(scene); })) return true;
  const auto touched = Ui::GraphicsAt(Screen::Size() / 2);
  if (touched.empty()) return false;
  const std::string& scene = touched.front()->GetScene().Name;
  return std::ranges::find(TOOLS, scene) == std::end(TOOLS) && std::ranges::find(WITHOUT, scene) == std::end(WITHOUT);
}

}  // namespace Halvo
