#include "game/features/stylebook/StyleBookConfirmView.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/features/stylebook/StyleBookItemView.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

std::string StyleBookConfirmView::GetDefaultTitle() {
  const Time::Parts today = Time::Split(DateTimeUtility::JSTNow());
  return StringUtility::Stuff0(today.Month, 2) + "." + StringUtility::Stuff0(today.Day, 2);
}

TextureRef StyleBookConfirmView::Picture() const {
  const SpriteRef& shown = _avatarThumbnail->ImageComponent().Picture;
  return _avatarThumbnail->IsActive() && shown ? shown->Source : nullptr;
}

void StyleBookConfirmView::UpdateData(Type type, std::shared_ptr<const CoordinateItemData> slot) {
  struct Look {
    const char *Message, *Submit;
  };
  constexpr Look LOOKS[]{{"この見ためを保存しますか？", "保存する"},
                         {"この見ためを削除しますか？", "削除する"},
                         {"", "追加する"},
                         {"この見ために変更しました", "見ために戻る"},
                         {"見ため帳をとじます", "見ために戻る"}};
  const bool isLeaving = type == Type::Applied || type == Type::Close, isBuying = type == Type::AddSlot;
  _data = std::move(slot);
  _descriptionText->SetText(LOOKS[size_t(type)].Message);
  _submitButton->SetText(LOOKS[size_t(type)].Submit);
  _submitButton->Enable();
  _submitButton->IsDismissButton = type == Type::Applied;  // this button leads back to the mirror, as the back key does
  SetVisible(*_avatarThumbnailContainer, !isBuying && _data);
  SetVisible(*_notAppliedAvatarText, !isBuying && !_data);
  SetVisible(*_addSlotContainer, isBuying);
  SetVisible(*_gemBar, isBuying);
  SetVisible(*_cancelButton, !isLeaving);
  SetVisible(*_closeButton, type == Type::Close);
  SetVisible(*_allCloseButton, isLeaving);
  OfferGems();
  if (isBuying) return ShowPrice();
  if (!_data) return;
  const std::string player = StyleBookItemView::PlayerOf(*_data);
  if (type == Type::Save) {
    _titleText->SetText(GetDefaultTitle());
    _submitButton->Disable();  // disabled until the picture has been made
    return ShowPicture(URLConfiguration::GetUserThumbnailURL(player, "left"), [this] { _submitButton->Enable(); });
  }
  _titleText->SupportRichText(false).SetText(_data->Title);
  ShowPicture(URLConfiguration::GetUserStyleBookThumbnailURL(std::to_string(_data->Order), player), {});
}

void StyleBookConfirmView::ShowPicture(std::string url, Callback<void()> shown) {
  constexpr float SCALE = 0.3f;  // the avatar fills the photo
  _avatarThumbnail->Hide();
  Pictures::Show(*_avatarThumbnail, {std::move(url)}, _textureLoader, [this, shown = std::move(shown)] {
    const Vec2 pixels = _avatarThumbnail->ImageComponent().Picture->Pixels.Size();
    _avatarThumbnail->SetSize(pixels.x * SCALE, pixels.y * SCALE);
    _avatarThumbnail->Show();
    shown();
  });
}

// ---- gems

void StyleBookConfirmView::ShowPrice() {
  constexpr float ICON = 20;
  if (_data->TesselCoin <= 0) return;
  _priceText->SetText(StringUtility::Digit3Separator(_data->TesselCoin) + "<size=10> ジェム</size>");
  _priceText->SetPosition((_priceContainer->Width() - _priceText->TextPreferredWidth() + ICON) / 2, _priceText->Y());
}

void StyleBookConfirmView::UpdateGem(const UserInformationTesselCoinData& gems) {
  _gems = gems.Balance;
  _gemBar->SetValueTextMessage(StringUtility::Digit3Separator(_gems));
  OfferGems();
}

void StyleBookConfirmView::OfferGems() {
  const bool isShort = _data && _data->IsLocked && _gems < _data->TesselCoin;
  SetVisible(*_buyGemButton, isShort);
  SetVisible(*_submitButton, !isShort);
}

void StyleBookConfirmView::EnableAppliedButtons(bool isEnabled) {
  for (YRBaseButton* const button : std::initializer_list<YRBaseButton*>{_allCloseButton.Get(), _submitButton.Get()}) {
    isEnabled ? button->Enable() : button->Disable();
  }
}

REGISTER_COMPONENT(StyleBookConfirmView);

}  // namespace Halvo
