#pragma once
#include "game/features/quest/QuestClearDecorationView.h"
#include "game/features/quest/QuestRewardsListView.h"
#include "game/features/quest/QuestWindow.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// The panels by their labels. Each is there from the moment that there is something to show.
class QuestView final : public BaseView {
 public:
  QuestActions Actions;  // for panels that are made from now on

  QuestRewardsListView& RewardsList() const { return *_questRewardsListView; }
  QuestClearDecorationView& ClearDecoration() const { return *_questClearDecorationView; }
  WeakRef<ITextureLoader> Loader() const { return UITextureLoader(); }

  void Initialize(const std::string& sceneName) override;
  /// One that is there already stays.
  QuestWindow& CreateWindow(const std::string& label);
  /// One of the scene's own. It is never destroyed, only put aside.
  void SetPanel(const std::string& label, QuestPanel& panel);
  void RemoveWindow(std::string_view label);

  /// Null if there is none.
  QuestPanel* Panel(std::string_view label) const;
  /// With steps.
  QuestWindow* Window(std::string_view label) const { return dynamic_cast<QuestWindow*>(Panel(label)); }
  /// Those of the event, its ranking, and past ones, which share their bookmarks.
  std::vector<QuestTabPanel*> EventWindows() const;

  const std::string& CurrentType() const { return _currentType; }
  /// Which panel is shown. It stays the last one after that has closed.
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
    bool IsOwn = false;  // the scene's
  };

  WeakRef<QuestRewardsListView> _questRewardsListView;
  WeakRef<QuestClearDecorationView> _questClearDecorationView;
  std::shared_ptr<Template> _questWindowTemplate;
  std::map<std::string, Entry, std::less<>> _windowDic;
  std::string _currentType;
};

}  // namespace Halvo
