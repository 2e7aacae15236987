#include "game/features/quest/QuestTabPanel.h"

#include "game/core/services/StringUtility.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

void QuestTabPanel::Initialize(WeakRef<ITextureLoader> loader) {
  QuestPanel::Initialize(std::move(loader));
  _archiveListButton->OnClick([this] { Actions.OnTappedArchiveListButton(); });
  _rankingButton->Initialize();
  _rankingStartBalloon->Host().ToFront();
}

void QuestTabPanel::ApplyFormat(const std::string& label) {
  _label = label;
  const bool isEvent = label == QuestLabel::Event || label == QuestLabel::ArchiveList;
  _background->SetImage(QuestSprite(isEvent                        ? "quest-window-event"
                                    : label == QuestLabel::Archive ? "quest-window-mini"
                                    : label == QuestLabel::Ranking ? "quest-window-ranking"
                                                                   : "quest-window-base"));
  ChangeButtonMode();
}

void QuestTabPanel::InitializeTab(bool hasEvent, bool hasRanking) {
  _isUseEventTab = hasEvent;
  _isUseRankingTab = hasRanking;
  ChangeButtonMode();
}

/// Shows the bookmarks that lead somewhere. The panel's own bookmark has no action.
void QuestTabPanel::ChangeButtonMode() {
  const bool isEvent = _label == QuestLabel::Event, isArchive = _label == QuestLabel::Archive,
             isArchiveList = _label == QuestLabel::ArchiveList, isRanking = _label == QuestLabel::Ranking;
  const bool hasTabs = isEvent || isArchive || isArchiveList || isRanking;
  SetVisible(*_eventButton, hasTabs);
  SetVisible(*_archiveButton, isArchive || isArchiveList || (hasTabs && Actions.OnTappedArchiveButton));
  SetVisible(*_rankingButton, isRanking || (hasTabs && _isUseRankingTab && Actions.OnTappedRankingButton));
  if (!hasTabs) return;
  const auto openOther = [this](bool isOwn, Callback<void()> QuestActions::*action) {
    return isOwn ? Callback<void()>() : Callback<void()>([this, action] { (Actions.*action)(); });
  };
  _eventButton->OnClick(openOther(isEvent, &QuestActions::OnTappedEventButton));
  _archiveButton->OnClick(openOther(isArchive, &QuestActions::OnTappedArchiveButton));
  _rankingButton->OnClick(openOther(isRanking, &QuestActions::OnTappedRankingButton));
  if (!isEvent) _isUseEventTab ? _eventButton->Enable() : _eventButton->Disable();
  if (isEvent || (isRanking && _isUseEventTab)) _eventButton->Select();
  isArchive || isArchiveList ? _archiveButton->Select() : _archiveButton->Unselect();
  isRanking ? _rankingButton->Select() : _rankingButton->Unselect();
  if (isArchive && Actions.OnTappedArchiveListButton) _archiveListButton->Show();
}

void QuestTabPanel::SetTabNew(std::string_view key, bool isShown) {
  auto* const tab = key == QuestLabel::Event     ? _eventButton.Get()
                    : key == QuestLabel::Archive ? _archiveButton.Get()
                                                 : nullptr;
  if (tab) isShown ? tab->ShowNewIcon() : tab->HideNewIcon();
}

void QuestTabPanel::ShowGroupRequiredPointBalloon(int requiredPoint) {
  ShowBalloon(StringUtility::join("あと", std::max(0, requiredPoint), "ptでグループランキング参加"));
}

void QuestTabPanel::ShowBalloon(std::string text) {
  _rankingStartBalloonText->SetText(std::move(text));
  _rankingStartBalloonText->SetSize(_rankingStartBalloonText->TextPreferredWidth() + 2,
                                    _rankingStartBalloonText->Height());
  _rankingStartBalloon->SetSize(_rankingStartBalloonText->Width() + 41, _rankingStartBalloon->Height());
  _rankingStartBalloon->Show();
}

}  // namespace Halvo
