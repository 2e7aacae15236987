#include "game/features/stylebook/StyleBookView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;

void StyleBookView::Initialize(const std::string& sceneName) {
  constexpr float EDGE = 27, GAP = 22;
  BaseView::Initialize(sceneName);
  _confirmView->Initialize(UITextureLoader());
  _styleBookItemListView->Initialize(UITextureLoader());
  _scroll->SetSize(View::SafeAreaWidth(), _scroll->Height());
  _scrollContainer->SetPadding({.Left = EDGE, .Right = EDGE, .Paddings = {GAP}});
  HideUIMotion(false);
}

void StyleBookView::UpdateCoordinateList(const DataList<CoordinateItemData>& slots) {
  const auto isKnown = [this](const Slot& slot) { return _itemDic.Has(slot->Code); };
  if (slots.size() == _itemDic.size() && std::ranges::all_of(slots, isKnown)) {
    for (const Slot& slot : slots) UpdateCoordinateItem(slot);  // keeps the title that the player is writing
    return;
  }
  _scrollContainer->ResetAll();
  _itemDic.clear();
  for (const Slot& slot : slots) {
    auto& card = Clone(*_styleBookItemViewTemplate);
    card.Initialize(UITextureLoader());
    card.Show();
    card.OnUpdateTitle = [this](const Slot& changed, const std::string& title) { OnUpdateTitle(changed, title); };
    card.SelectButton().OnClick([this, &card] { OnTap(card.Data()); });
    card.InformationButton().OnClick([this, &card] { OnTappedInformationButton(card.Data()); });
    _scrollContainer->Add(card);
    _itemDic[slot->Code] = card;
    UpdateCoordinateItem(slot);
  }
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

void StyleBookView::OnTap(const Slot& slot) {
  if (slot->IsLocked) return OnTappedAddSlotButton(slot);
  if (slot->IsClear) return OnTappedSetAvatarButton(slot);
  SelectItem(slot);
  OnTappedAvatarButton(slot);
}

void StyleBookView::UpdateCoordinateItem(const Slot& slot) {
  if (const auto* const card = _itemDic.Find(slot->Code)) (*card)->UpdateData(slot);
  const bool hasLooks = std::ranges::any_of(_itemDic, [](const auto& entry) {
    const Slot& one = entry.second->Data();
    return one && !one->IsLocked && !one->IsClear;
  });
  _titleText->SetText(hasLooks ? "きせかえるトブを選択しましょう！" : "トブを保存しましょう！");
}

void StyleBookView::UpdateCoordinateItemThumbnail(const Slot& slot, const TextureRef& picture) {
  if (const auto* const card = _itemDic.Find(slot->Code)) (*card)->ShowPicture(picture);
}

void StyleBookView::SelectItem(const Slot& slot) {
  for (auto& [code, card] : _itemDic) card->Select(slot && code == slot->Code);
}

// ---- Opening and closing

void StyleBookView::ShowUIMotion() {
  constexpr float SECONDS = 1;
  HideUIMotion(false);
  SetTouchBlocked(*_background, false);
  Motion::MoveY(_background->Host(), 0, SECONDS).With(MotionParameter::Instance().UIAreaDesignShowYEase);
}

void StyleBookView::HideUIMotion(bool doMotion, Callback<void()> completed) {
  Motion::Cancel(_background->Host());
  SetTouchBlocked(*_background, true);
  const float height = View::CanvasHeight(), inset = View::SafeAreaBottom();
  if (doMotion) {
    Motion::MoveY(_background->Host(), -1.2f * height - inset, 0.46f)
        .With(MotionParameter::Instance().UIAreaDesignShowYEase)
        .BindTo(*this)
        .OnEnd(std::move(completed));
    return;
  }
  _background->SetPosition(0, -1.4f * height - inset);
  completed();
}

REGISTER_COMPONENT(StyleBookView);

}  // namespace Halvo
