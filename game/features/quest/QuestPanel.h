#pragma once
#include "game/core/records/SharedData.h"
#include "game/core/services/ITextureLoader.h"
#include "game/ui/toolkit/YRTimeBar.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Callbacks of the quest panels. The presenter sets them before the first panel is created.
struct QuestActions {
  Callback<void()> Close;
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedRewardItem;
  Callback<void(const std::string& type, const std::string& code, const std::string& seriesType)>
      OnTappedShortcutButton;
  Callback<void()> OnTappedRewardsListButton, OnTappedFaqButton;
  Callback<void()> OnTappedEventButton, OnTappedArchiveButton, OnTappedArchiveListButton, OnTappedRankingButton;
  Callback<void(int page, bool doMotion)> OnUpdatePresentchanceView;
};

/// Window with quests beside the information icons. A closed panel stays active outside the screen, so that its
/// countdown continues.
class QuestPanel : public YRWindow {
 public:
  QuestActions Actions;

  using YRWindow::Initialize;
  virtual void Initialize(WeakRef<ITextureLoader> loader);
  /// Applies the colours and pictures of a label. Only panels that serve several labels override it.
  virtual void ApplyFormat(const std::string&) {}
  void ShowUIMotion();
  void HideUIMotion();
  /// Hides the hint balloons of the tasks.
  virtual void HideTaskHint() {}

  void Describe(auto& field) {
    YRWindow::Describe(field);
    field("termBar", _termBar, Optional);
    FIELDS(field, _veil);
  }

 protected:
  virtual void OnShow() {}
  virtual void OnHide() {}
  /// Starts the countdown bar. Hides it if `term` is null.
  void ShowTerm(const std::shared_ptr<TermData>& term, Callback<void()> onTimeUp);

  WeakRef<YRTimeBar> _termBar;
  WeakRef<ITextureLoader> _textureLoader;

 private:
  WeakRef<Node> _veil;
};

}  // namespace Halvo
