#pragma once
#include "game/features/information/InformationQuestIcon.h"

namespace Halvo {

/// Icon of the current event or its ranking. Between events it shows a past event that the player has reopened
/// ("archive"), or leads to the list of past events ("archiveList").
class InformationEventIcon final : public InformationQuestIcon {
 public:
  void Initialize(WeakRef<ITextureLoader> loader) override;
  /// Sets the data. The icon changes with the next call of `ChangeQuestType`.
  void SetData(std::shared_ptr<InformationEventData> event, std::shared_ptr<InformationArchiveData> archive);
  /// `type`: "event", "ranking", "archive" or "archiveList".
  void ChangeQuestType(std::string type);
  /// Shows a gift box if the player's current step gives extra rewards.
  void UpdatePresentChance();
  void Complete() override;

  void Describe(auto& field) {
    InformationQuestIcon::Describe(field);
    FIELDS(field, _ribbonImage, _labelImage, _clearImage, _endImage, _noEventIcon, _presentBoxImage, _previousBox,
           _firstComeBox, _eventLabelSprite, _archiveLabelSprite, _archiveIconSprite, _rankingStatusDisplay,
           _rankingStatusTxt);
  }

 private:
  void ShowEvent();
  void ShowRanking();
  void ShowArchive();
  void ShowArchiveList();
  /// Shows or hides the parts of the icon. `hasPicture` is false if there is no quest to show.
  void ShowParts(bool hasPicture, bool isNext = false, bool isOver = false);
  void ShowStatus(const char* text);
  void ShowPresentBox(const std::string& type, bool doMotion);
  bool IsEventShown() const { return _showType == "event" || _showType == "ranking"; }

  WeakRef<YRImage> _ribbonImage, _labelImage, _clearImage, _endImage, _noEventIcon, _presentBoxImage,
      _rankingStatusDisplay;
  WeakRef<YRText> _rankingStatusTxt;
  SpriteRef _previousBox, _firstComeBox, _eventLabelSprite, _archiveLabelSprite, _archiveIconSprite;
  std::shared_ptr<InformationEventData> _eventData;
  std::shared_ptr<InformationArchiveData> _archiveData;
  std::string _showType = "event";
  bool _isShowPresentBox = false;
};

}  // namespace Halvo
