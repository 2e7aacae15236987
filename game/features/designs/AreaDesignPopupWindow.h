#pragma once
#include "game/protocol/commands/Designs.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Window that shows all messages and questions of this scene, one at a time. Each Set method below replaces the whole
/// content.
class AreaDesignPopupWindow final : public BaseUIComponent {
 public:
  using Action = Callback<void()>;
  using TitledAction = Callback<void(std::string title)>;

  Action OnBackButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Sets the picture of the present garden for SetSaveConfirm().
  void SetGardenPicture(const TextureRef& garden);
  /// `isLast`: nothing follows, so the back key may press the button.
  void SetSaveComplete(Action ok, bool isLast);
  void SetRemoveComplete(Action ok) { SetComplete("お庭データを削除しました", std::move(ok)); }
  void SetFillSlot(Action ok);
  void SetItemsConfirmBeforeReplace(Action ok, Action cancel, const DesignNoticeData& notice);
  /// Shows the garden's picture with today's date, which `save` receives as the title.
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
  TextureRef _garden;  // picture of the garden, cropped to the thumbnail's shape
};

}  // namespace Halvo
