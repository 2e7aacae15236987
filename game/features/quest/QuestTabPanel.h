#pragma once
#include "game/features/quest/QuestPanel.h"
#include "game/features/quest/QuestStepIconView.h"
#include "game/features/quest/RankingButton.h"

namespace Halvo {

/// Panel with bookmarks that lead to the event, its ranking and the past events.
class QuestTabPanel : public QuestPanel {
 public:
  void Initialize(WeakRef<ITextureLoader> loader) override;
  void ApplyFormat(const std::string& label) override;

  void InitializeTab(bool hasEvent, bool hasRanking);
  void SetTabNew(std::string_view key, bool isShown);
  void ShowRankingButtonEffect(bool isSelect, bool isEffect) { _rankingButton->PlaySelectEffect(isSelect, isEffect); }
  void ShowRankingStartBalloon() { ShowBalloon("はじまったよ！"); }
  void ShowGroupRequiredPointBalloon(int requiredPoint);
  void HideRankingStartBalloon() { _rankingStartBalloon->Hide(); }

  void Describe(auto& field) {
    QuestPanel::Describe(field);
    FIELDS(field, _background, _eventButton, _archiveButton, _archiveListButton, _rankingButton, _rankingStartBalloon,
           _rankingStartBalloonText);
  }

 protected:
  const std::string& Label() const { return _label; }
  YRImage& Background() const { return *_background; }

 private:
  void ChangeButtonMode();
  void ShowBalloon(std::string text);

  WeakRef<YRImage> _background, _rankingStartBalloon;
  WeakRef<YRText> _rankingStartBalloonText;
  WeakRef<QuestTypeSelectButton> _eventButton, _archiveButton;
  WeakRef<YRThickButton> _archiveListButton;
  WeakRef<RankingButton> _rankingButton;
  std::string _label;
  bool _isUseEventTab = false, _isUseRankingTab = false;
};

}  // namespace Halvo
