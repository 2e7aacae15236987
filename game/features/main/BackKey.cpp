#include "game/features/main/BackKey.h"

#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {
namespace {

/// In layouts these buttons have the same names everywhere. A page is left before its window is closed.
constexpr std::string_view NAMES[]{"back", "backButton", "close", "closeButton", "cancelButton", "endButton"};

/// Whether a finger would press it, and not what lies over it.
bool IsInReach(const YRBaseButton& button) {
  const Vec2 place = Ui::ToScreen(button.Host(), button.UIRect().Area().Centre());
  if (!Box{0, 0, Screen::Size().x, Screen::Size().y}.Has(place)) return false;  // put away beside the screen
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
  constexpr std::string_view WITHOUT[]{"Main", "StartUI", "CommonUI"};  // the title, and what tells that the game loads
  const auto& locks = SceneCanvasManager::Instance();
  if (std::ranges::any_of(TOOLS, [&](auto scene) { return locks.IsLocked(scene); })) return true;
  const auto touched = Ui::GraphicsAt(Screen::Size() / 2);
  if (touched.empty()) return false;
  const std::string& scene = touched.front()->GetScene().Name;
  return std::ranges::find(TOOLS, scene) == std::end(TOOLS) && std::ranges::find(WITHOUT, scene) == std::end(WITHOUT);
}

}  // namespace Halvo
