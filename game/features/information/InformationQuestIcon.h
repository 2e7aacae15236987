#pragma once
#include "game/features/information/InformationIcon.h"
#include "game/protocol/commands/Quests.h"

namespace Halvo {

/// A sign for quests, with a picture of what there is to do. It shows how the player gets on.
class InformationQuestIcon : public InformationIcon {
 public:
  void Proceed();
  /// The mark comes when all that belongs to the step's end has been seen.
  void StepComplete();
  virtual void Complete();

  bool IsShowNoti() const { return _notiImage->IsActive(); }
  /// Something new waits.
  void StandbyNotiImage();
  /// If a step was done.
  void ShowNotiImage();
  void HideNotiImage() override;

  void Enable() override { _iconImage->Show(); }
  void Disable() override { _iconImage->Hide(); }

  void Describe(auto& field) {
    InformationIcon::Describe(field);
    FIELDS(field, _backgroundImage, _iconImage, _notiImage);
  }

 protected:
  /// The one before stays until it is there.
  void ShowPicture(const std::string& code);
  void ShowPicture(SpriteRef picture);

  WeakRef<YRImage> _backgroundImage, _iconImage, _notiImage;

 private:
  void GlitterSoon(const char* sound = nullptr);
  std::string _pictureCode;  // of the one that is there
  bool _isWaitStepUp = false;
};

/// What people on the way ask for.
class InformationSpotQuestIcon final : public InformationQuestIcon {};

/// The story.
class InformationBaseIcon final : public InformationQuestIcon {
 public:
  void Initialize(WeakRef<ITextureLoader> loader) override;
  void SetData(const InformationBaseData* data);
  void Reset();
  void Complete() override;
  void HideClearImage() { _clearImage->Hide(); }
  /// Nothing is to be done until there is a new chapter.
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
