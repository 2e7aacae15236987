#include "game/features/designs/AreaDesignPopupWindow.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/TextureUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/features/designs/AreaDesignUtility.h"

namespace Halvo {

void AreaDesignPopupWindow::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _backButton->OnClick([this] { OnBackButton(); });
}

void AreaDesignPopupWindow::SetGardenPicture(const TextureRef& garden) {
  const int width = int(_designThumbnail->Width()), height = int(_designThumbnail->Height());
  _garden = garden ? TextureUtility::ClipTexture(garden, width, height, false) : nullptr;
  if (_garden)
    _garden->EnsureUploaded(Texture::MAX_MINIFICATION);  // uploads the picture now at the size in which it is shown, so
                                                         // that opening the window takes no time
}

// ---- Shared parts

void AreaDesignPopupWindow::SetComplete(std::string message, Action ok) {
  Pictures::Cancel(*_designThumbnail);
  _designThumbnailBackground->Hide();
  _cancelButton->Hide();
  _backButton->Hide();
  _okButton->SetText("OK").SetPosition((Width() - _okButton->Width()) / 2, _okButton->Y());
  _okButton->OnClick(std::move(ok));
  _okButton->IsDismissButton = true;
  _title->SetText(std::move(message)).SetAlignment(TextAnchor::Middle);
  _attention->SetText("");
}

void AreaDesignPopupWindow::SetQuestion(std::string question, std::string okText, Action ok, std::string cancelText,
                                        Action cancel) {
  SetComplete(std::move(question), std::move(ok));
  _title->SetAlignment(TextAnchor::Upper);
  _okButton->SetText(std::move(okText)).SetPosition(_okButtonDefaultPos, _okButton->Y());
  _okButton->IsDismissButton = false;
  _cancelButton->SetText(std::move(cancelText)).OnClick(std::move(cancel));
  _cancelButton->Show();
}

void AreaDesignPopupWindow::SetAttention(std::string text, TextAnchor alignment, int fontSize) {
  _attention->SetText(std::move(text)).SetAlignment(alignment).SetFontSize(fontSize);
}

void AreaDesignPopupWindow::ShowGarden() {
  if (_garden) _designThumbnail->SetImage(_garden).SetColor(0xFFFFFF);
  const auto today = Time::Split(DateTimeUtility::JSTNow());
  _designTitle->SetText(StringUtility::join(today.Year, ".", today.Month, ".", today.Day));
  _designThumbnailLabel->SetText("現在のお庭");
  _designThumbnailBackground->Show();
}

// ---- Messages and questions

void AreaDesignPopupWindow::SetSaveComplete(Action ok, bool isLast) {
  SetComplete("お庭を保存しました", std::move(ok));
  _okButton->IsDismissButton = isLast;
}

void AreaDesignPopupWindow::SetFillSlot(Action ok) {
  SetComplete(
      StringUtility::ColorTag(YRColor::PinkFF7C79, StringUtility::SizeTag(12,
                                                                          "保存できるお庭データの数がいっぱいです\n"
                                                                          "不要なお庭データを削除してください。")),
      std::move(ok));
}

void AreaDesignPopupWindow::SetItemsConfirmBeforeReplace(Action ok, Action cancel, const DesignNoticeData& notice) {
  SetQuestion("このまま変更してよろしいですか？", "OK", std::move(ok), "キャンセル", std::move(cancel));
  std::string attention;
  for (const auto& [isSet, text] :
       {std::pair(notice.IsMissingFurniture, "※不足しているアイテムがあるため、\n所持アイテムのみを反映します。"),
        {notice.RemovePlant, "※植物の数が多いため、\n植えた時間が早いもの順になくなります。"},
        {notice.RemoveSoil, "※畑の数が多いため、\n超過分は倉庫に戻ります。"}}) {
    if (isSet) attention += std::string("\n\n") + text;
  }
  SetAttention(std::move(attention), TextAnchor::Middle, 10);
}

void AreaDesignPopupWindow::SetSaveConfirm(TitledAction save, Action noSave) {
  const auto saveTitled = [this, save = std::move(save)] { save(_designTitle->Text()); };
  SetQuestion("現在のお庭データを保存しますか？", "保存", saveTitled, "保存しない", std::move(noSave));
  SetAttention("", TextAnchor::Lower, 8);
  ShowGarden();
}

void AreaDesignPopupWindow::SetSaveConfirmBeforeReplace(TitledAction save, Action noSave) {
  SetSaveConfirm(std::move(save), std::move(noSave));
  SetAttention("※保存せずに終了した場合、\n現在のお庭データには戻せません。", TextAnchor::Lower, 8);
  _backButton->Show();
}

void AreaDesignPopupWindow::SetRemoveConfirm(Action ok, Action cancel, const std::string& storageCode,
                                             const std::string& userCode, std::string title) {
  SetQuestion("こちらのお庭データを削除しますか？", "削除する", std::move(ok), "やめる", std::move(cancel));
  _designTitle->SetText(std::move(title));
  _designThumbnailLabel->SetText("");
  _designThumbnailBackground->Show();
  if (storageCode.empty() || userCode.empty()) return;
  AreaDesignUtility::ShowPicture(
      *_designThumbnail, {URLConfiguration::GetUserAreaDesignThumbnailURL(storageCode, userCode)}, _textureLoader);
}

REGISTER_COMPONENT(AreaDesignPopupWindow);

}  // namespace Halvo
