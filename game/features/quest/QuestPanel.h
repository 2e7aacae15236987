#pragma once
#include "game/core/records/SharedData.h"
#include "game/core/services/ITextureLoader.h"
#include "game/ui/toolkit/YRTimeBar.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// What players touch on the panels. Whoever steers the scene sets it before the first panel is made.
struct QuestActions {
  Callback<void()> Close;
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedRewardItem;
  Callback<void(const std::string& type, const std::string& code, const std::string& seriesType)>
      OnTappedShortcutButton;
  Callback<void()> OnTappedRewardsListButton, OnTappedFaqButton;
  Callback<void()> OnTappedEventButton, OnTappedArchiveButton, OnTappedArchiveListButton, OnTappedRankingButton;
  Callback<void(int page, bool doMotion)> OnUpdatePresentchanceView;
};

/// A window of quests beside the signs. While it is closed it waits out of sight, and its time goes on.
class QuestPanel : public YRWindow {
 public:
  QuestActions Actions;

  using YRWindow::Initialize;
  virtual void Initialize(WeakRef<ITextureLoader> loader);
  /// Its looks, for those that serve more than one label.
  virtual void ApplyFormat(const std::string&) {}
  void ShowUIMotion();
  void HideUIMotion();
  /// The hints of its tasks.
  virtual void HideTaskHint() {}

  void Describe(auto& field) {
    YRWindow::Describe(field);
    field("termBar", _termBar, Optional);
    FIELDS(field, _veil);
  }

 protected:
  virtual void OnShow() {}
  virtual void OnHide() {}
  /// Without a term the bar is hidden.
  void ShowTerm(const std::shared_ptr<TermData>& term, Callback<void()> onTimeUp);

  WeakRef<YRTimeBar> _termBar;
  WeakRef<ITextureLoader> _textureLoader;

 private:
  WeakRef<Node> _veil;
};

}  // namespace Halvo
