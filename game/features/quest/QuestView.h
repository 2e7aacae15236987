#pragma once
#include "game/features/quest/QuestClearDecorationView.h"
#include "game/features/quest/QuestRewardsListView.h"
#include "game/features/quest/QuestWindow.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// Holds the panels by label. A panel is created when the first data for it arrives.
class QuestView final : public BaseView {
 public:
  QuestActions Actions;  // copied into each panel when it is created

  QuestRewardsListView& RewardsList() const { return *_questRewardsListView; }
  QuestClearDecorationView& ClearDecoration() const { return *_questClearDecorationView; }
  WeakRef<ITextureLoader> Loader() const { return UITextureLoader(); }

  void Initialize(const std::string& sceneName) override;
  /// Returns the window of a series, and creates it if it is missing.
  QuestWindow& CreateWindow(const std::string& label);
  /// Registers a panel that is part of the scene's layout. RemoveWindow() only hides such panels.
  void SetPanel(const std::string& label, QuestPanel& panel);
  void RemoveWindow(std::string_view label);

  /// Returns null if there is no panel for the label.
  QuestPanel* Panel(std::string_view label) const;
  /// Returns the panel as the window of a series, or null if it shows something else.
  QuestWindow* Window(std::string_view label) const { return dynamic_cast<QuestWindow*>(Panel(label)); }
  /// Returns the panels that share bookmarks: event, past event, list of past events and ranking.
  std::vector<QuestTabPanel*> EventWindows() const;

  const std::string& CurrentType() const { return _currentType; }
  /// Sets the label of the panel that was opened last. It stays set after the panel has closed.
  void SetCurrentType(std::string label) { _currentType = std::move(label); }
  void SetTabNew(std::string_view key, bool isShown);
  void HideTaskHint();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _questRewardsListView, _questClearDecorationView);
    field("window", _questWindowTemplate);
  }

 private:
  struct Entry {
    WeakRef<QuestPanel> Panel;
    bool IsOwn = false;  // whether the panel is part of the scene's layout, and so never destroyed
  };

  WeakRef<QuestRewardsListView> _questRewardsListView;
  WeakRef<QuestClearDecorationView> _questClearDecorationView;
  std::shared_ptr<Template> _questWindowTemplate;
  std::map<std::string, Entry, std::less<>> _windowDic;
  std::string _currentType;
};

}  // namespace Halvo
