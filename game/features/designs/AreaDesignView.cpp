#include "game/features/designs/AreaDesignView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/features/designs/AreaDesignUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;

void AreaDesignTabView::Select(bool records) {
  RecordsTab->Selected(records);
  BluePrintTab->Selected(!records);
}

// ---- Buying a slot

void AreaDesignAddSlotView::UpdateData(const AreaDesignData& design) {
  _storageCode = design.StorageCode;
  _price = design.TesselCoin;
  _gemText->SetText(StringUtility::Digit3Separator(design.TesselCoin) + "<size=10> ジェム</size>");
}

void AreaDesignAddSlotView::UpdateGemBalance(int balance) {
  if (!_price) return;
  const bool isEnough = balance >= *_price;
  SetVisible(*SubmitButton, isEnough);
  SetVisible(*GemPurchaseButton, !isEnough);
  SetVisible(*_gemShortLabel, !isEnough);
}

void AreaDesignView::ShowAddSlotView() {
  _areaDesignAddSlotView->Show();
  _areaDesignCurrencyView->Show();
}

void AreaDesignView::HideAddSlotView() {
  _areaDesignAddSlotView->Hide();
  _areaDesignCurrencyView->Hide();
}

void AreaDesignView::UpdateUserCoin(int gems) {
  _areaDesignCurrencyView->GemBar->SetValueTextMessage(StringUtility::Digit3Separator(gems));
  _areaDesignAddSlotView->UpdateGemBalance(gems);
}

void AreaDesignView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _itemListButton->OnClick([this] { RequestItemList(_type, _code); });
  _decideButton->OnClick([this] { DecideAreaDesign(_type, _code); });
  _removeButton->OnClick([this] { RemoveAreaDesign(_storageCode, _areaTitle->Text()); });
  _areaDesignListView->Initialize(UITextureLoader());
  _areaDesignItemListView->Initialize(UITextureLoader());
  _areaDesignPopup->Initialize(UITextureLoader());
  HideAddSlotView();
  _footer->SetPosition(_footer->X(), -View::SafeAreaBottom());
  for (auto& tab : {_areaDesignTabView->RecordsTab, _areaDesignTabView->BluePrintTab}) tab->Initialize();
  _areaDesignTabView->Select(true);
  _container->Hide();
  HideUIMotion(false);
}

void AreaDesignView::ShowUIMotion() {
  const auto& motion = MotionParameter::Instance();
  Node& book = _background->Host();
  HideUIMotion(false);
  SetTouchBlocked(*_background, false);
  Motion::Turn(book, 0, motion.UIAreaDesignShowDuration).With(motion.UIAreaDesignShowRotEase);
  Motion::MoveX(book, -_notePadding.x, motion.UIAreaDesignShowDuration).With(motion.UIAreaDesignShowXEase);
  Motion::MoveY(book, _notePadding.y, motion.UIAreaDesignShowDuration).With(motion.UIAreaDesignShowYEase);
}

void AreaDesignView::HideUIMotion(bool doMotion) {
  Node& book = _background->Host();
  Motion::Cancel(book);
  SetTouchBlocked(*_background, true);
  if (doMotion) {
    const float below = _notePadding.y - View::CanvasHeight() * 1.2f - View::SafeAreaBottom();
    Motion::MoveY(book, below, 0.46f).With(MotionParameter::Instance().UIAreaDesignShowYEase);
    return;
  }
  _background->SetPosition(View::CanvasWidth() * 0.16f, -View::CanvasHeight() * 1.4f - View::SafeAreaBottom());
  book.SetRotation(5);
}

// ---- The selected design

void AreaDesignView::Reset() {
  Pictures::Cancel(*_areaImage);
  _type.clear();
  _code.clear();
  _storageCode.clear();
  _areaTitle->SetText("");
  _areaImage->Hide();
  _areaImagelockContainer->Hide();
  _areaImageContainer->Show();
  _decideButton->Disable();
  _removeButton->Hide();
  _container->Hide();
}

void AreaDesignView::OnSelectAreaDesign(const std::string& type, const AreaDesignData& design,
                                        const std::string& userCode) {
  Reset();
  _container->Show();
  _type = type;
  _code = design.Code;
  _storageCode = design.StorageCode;
  _areaTitle->SetText(design.Title);
  const bool isUser = type == "user";
  const std::string url = isUser ? URLConfiguration::GetUserAreaDesignThumbnailURL(_storageCode, userCode)
                                 : URLConfiguration::GetOfficialDesignThumbnailURL(_code);
  AreaDesignUtility::ShowPicture(*_areaImage, {url}, UITextureLoader(), [this] { _areaImage->Show(); });
  design.IsLocked ? _decideButton->Disable() : _decideButton->Enable();
  SetVisible(*_removeButton, isUser && !design.IsLocked);
  SetVisible(*_itemListButton, !design.IsLocked);
  SetVisible(*_areaImagelockContainer, design.IsLocked);
}

void AreaDesignView::ShowPreviewArea() {
  _areaImageContainer->Show();
  _decideButton->Show();
  SetVisible(*_removeButton, _type == "user");
  _titleBackground->Show();
  _itemListButton->Show();
}

void AreaDesignView::HidePreviewArea() {
  for (BaseUIComponent* part :
       std::initializer_list<BaseUIComponent*>{_areaImageContainer.Get(), _decideButton.Get(), _removeButton.Get(),
                                               _titleBackground.Get(), _itemListButton.Get()}) {
    part->Hide();
  }
}

REGISTER_COMPONENT(AreaDesignTabView);
REGISTER_COMPONENT(AreaDesignAddSlotView);
REGISTER_COMPONENT(AreaDesignCurrencyView);
REGISTER_COMPONENT(AreaDesignView);

}  // namespace Halvo
