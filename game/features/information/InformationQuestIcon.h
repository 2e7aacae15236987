#pragma once
#include "game/features/information/InformationIcon.h"
#include "game/protocol/commands/Quests.h"

namespace Halvo {

/// Icon for quests, with a picture of the current task.
class InformationQuestIcon : public InformationIcon {
 public:
  void Proceed();
  /// Called when a step is done. The badge appears later, with ShowNotiImage().
  void StepComplete();
  virtual void Complete();

  bool IsShowNoti() const { return _notiImage->IsActive(); }
  /// Shows the badge for something new.
  void StandbyNotiImage();
  /// Shows the badge if a step was done since the last call.
  void ShowNotiImage();
  void HideNotiImage() override;

  void Enable() override { _iconImage->Show(); }
  void Disable() override { _iconImage->Hide(); }

  void Describe(auto& field) {
    InformationIcon::Describe(field);
    FIELDS(field, _backgroundImage, _iconImage, _notiImage);
  }

 protected:
  /// Loads a picture. The old one stays until then.
  void ShowPicture(const std::string& code);
  void ShowPicture(SpriteRef picture);

  WeakRef<YRImage> _backgroundImage, _iconImage, _notiImage;

 private:
  void PlaySparkles(const char* sound = nullptr);
  std::string _pictureCode;  // code of the picture that is shown
  bool _isWaitStepUp = false;
};

/// Icon of the favours that people in other places ask for.
class InformationSpotQuestIcon final : public InformationQuestIcon {};

/// Icon of the story.
class InformationBaseIcon final : public InformationQuestIcon {
 public:
  void Initialize(WeakRef<ITextureLoader> loader) override;
  void SetData(const InformationBaseData* data);
  void Reset();
  void Complete() override;
  void HideClearImage() { _clearImage->Hide(); }
  /// Returns whether the story has no further chapter yet.
  bool HasEnded() const { return _noBaseIcon->IsActive(); }

  void Describe(auto& field) {
    InformationQuestIcon::Describe(field);
    FIELDS(field, _clearImage, _noBaseIcon);
  }

 private:
  WeakRef<YRImage> _clearImage, _noBaseIcon;
  std::string _iconCode;
};

}  // namespace Halvo
