#pragma once
#include "game/features/information/InformationQuestIcon.h"

namespace Halvo {

/// The event that runs, or its ranking. Between events it is one of before that the player has opened again
/// ("archive"), or leads to the list of those ("archiveList").
class InformationEventIcon final : public InformationQuestIcon {
 public:
  void Initialize(WeakRef<ITextureLoader> loader) override;
  /// What it shows changes with the next `ChangeQuestType`.
  void SetData(std::shared_ptr<InformationEventData> event, std::shared_ptr<InformationArchiveData> archive);
  /// "event", "ranking", "archive" or "archiveList".
  void ChangeQuestType(std::string type);
  /// A gift box tells that the step at which the player is holds more than usual.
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
  /// With a plate and a picture, or as a sign with nothing behind it.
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
