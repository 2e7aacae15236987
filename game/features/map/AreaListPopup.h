#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/protocol/commands/AreaMap.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Halvo {

class ContentLoader;

/// Window with details of an area, from which the player travels there.
class AreaListPopup final : public BaseUIComponent {
 public:
  YRThickButton& SubmitButton() const { return *_submitButton; }
  YRThickButton& CancelButton() const { return *_cancelButton; }
  void Initialize(WeakRef<ContentLoader> loader);
  void HideUIMotion();
  void UpdateAndShow(const AreaMapInfoData& area, bool isEventLock, const std::string& currentStory);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _labelBack, _labelFront, _labelText, _term, _questNumberImage, _questNumberText, _minizo, _areaImage,
           _areaTitleText, _areaDescriptionText, _areaLockContainer, _areaLockText, _submitButton, _cancelButton,
           _endDescriptionText);
    FIELDS(field, _base, _event, _archive);
  }

 private:
  /// Pictures for one type of area.
  struct Kind {
    SpriteRef Minizou, LabelFront, LabelBack;
    void Describe(auto& field) { FIELDS(field, Minizou, LabelFront, LabelBack); }
  };
  void UpdateData(const AreaMapInfoData& area, bool isEventLock, const std::string& currentStory);
  void ShowLabel(const Kind* kind, std::string text = {});
  void ShowProgress(const AreaMapInfoQuestData* quest, const TermData* term, bool isEventLock);
  void ShowEnd(std::string text);
  void ShowLock(const AreaMapInfoData& area);
  Task<> LoadPicture(std::string code);
  GraphicGroup& CanvasGroup() const { return *Host().Get<GraphicGroup>(); }

  WeakRef<YRImage> _labelBack, _labelFront, _questNumberImage, _minizo, _areaImage;
  WeakRef<YRText> _labelText, _questNumberText, _areaTitleText, _areaDescriptionText, _areaLockText,
      _endDescriptionText;
  WeakRef<YRTimeBar> _term;
  WeakRef<BaseUIComponent> _areaLockContainer;
  WeakRef<YRThickButton> _submitButton, _cancelButton;
  Kind _base, _event, _archive;
  WeakRef<ContentLoader> _contentLoader;
  ScopedSubscription _loading;
};

}  // namespace Halvo
