#include "game/features/quest/QuestView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SceneCanvas.h"

namespace Halvo {

void QuestView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _questClearDecorationView->Initialize();
  _questRewardsListView->Initialize(UITextureLoader());
}

QuestWindow& QuestView::CreateWindow(const std::string& label) {
  if (auto* const known = Window(label)) return *known;
  auto& window = *_questWindowTemplate->Clone().Get<QuestWindow>();
  window.Host().Name = label;
  SetPanel(label, window);
  _windowDic[label].IsOwn = false;
  AddCanvas(int(SceneCanvas::Quest::Base), window, true);
  return window;
}

void QuestView::SetPanel(const std::string& label, QuestPanel& panel) {
  if (Panel(label)) return;
  _windowDic[label] = {panel, true};
  panel.Actions = Actions;
  panel.Initialize(UITextureLoader());
  panel.ApplyFormat(label);
  panel.HideUIMotion();
}

void QuestView::RemoveWindow(std::string_view label) {
  const auto found = _windowDic.find(label);
  if (found == _windowDic.end()) return;
  const Entry entry = found->second;
  if (entry.IsOwn) return entry.Panel->HideUIMotion();
  _windowDic.erase(found);
  if (entry.Panel) entry.Panel->Host().Destroy();
}

QuestPanel* QuestView::Panel(std::string_view label) const {
  const auto found = _windowDic.find(label);
  return found == _windowDic.end() ? nullptr : found->second.Panel.Get();
}

std::vector<QuestTabPanel*> QuestView::EventWindows() const {
  std::vector<QuestTabPanel*> windows;
  for (const char* const label :
       {QuestLabel::Event, QuestLabel::Archive, QuestLabel::ArchiveList, QuestLabel::Ranking}) {
    if (auto* const window = dynamic_cast<QuestTabPanel*>(Panel(label))) windows.push_back(window);
  }
  return windows;
}

void QuestView::SetTabNew(std::string_view key, bool isShown) {
  for (auto* const window : EventWindows()) window->SetTabNew(key, isShown);
}

void QuestView::HideTaskHint() {
  for (auto& [label, entry] : _windowDic) {
    if (entry.Panel) entry.Panel->HideTaskHint();
  }
}

REGISTER_COMPONENT(QuestView);

}  // namespace Halvo
