#pragma once
#include "game/protocol/commands/Designs.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// The one window of the scene for what it has to say and to ask. Each call below sets all of it.
class AreaDesignPopupWindow final : public BaseUIComponent {
 public:
  using Action = Callback<void()>;
  using TitledAction = Callback<void(std::string title)>;

  Action OnBackButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// What there is to save.
  void SetGardenPicture(const TextureRef& garden);
  /// If it isn't the last word, another garden is laid out after it.
  void SetSaveComplete(Action ok, bool isLast);
  void SetRemoveComplete(Action ok) { SetComplete("お庭データを削除しました", std::move(ok)); }
  void SetFillSlot(Action ok);
  void SetItemsConfirmBeforeReplace(Action ok, Action cancel, const DesignNoticeData& notice);
  /// The garden's picture with today's date, which becomes the title.
  void SetSaveConfirm(TitledAction save, Action noSave);
  void SetSaveConfirmBeforeReplace(TitledAction save, Action noSave);
  void SetRemoveConfirm(Action ok, Action cancel, const std::string& storageCode, const std::string& userCode,
                        std::string title);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title, _attention, _okButton, _cancelButton, _backButton, _designThumbnailBackground,
           _designThumbnail, _designTitle, _designThumbnailLabel, _okButtonDefaultPos);
  }

 private:
  void SetComplete(std::string message, Action ok);
  void SetQuestion(std::string question, std::string okText, Action ok, std::string cancelText, Action cancel);
  void SetAttention(std::string text, TextAnchor alignment, int fontSize);
  void ShowGarden();

  WeakRef<YRText> _title, _attention;
  WeakRef<YRThickButton> _okButton, _cancelButton, _backButton;
  WeakRef<YRImage> _designThumbnailBackground, _designThumbnail;
  WeakRef<YRText> _designTitle, _designThumbnailLabel;
  float _okButtonDefaultPos = 177;
  WeakRef<ITextureLoader> _textureLoader;
  TextureRef _garden;  // in the shape of the thumbnail
};

}  // namespace Halvo
