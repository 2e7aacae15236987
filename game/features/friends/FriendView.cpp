#include "game/features/friends/FriendView.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/FadingBalloon.h"

namespace Halvo {

void FriendActionButton::PrepareTap() { TapSound = "Decide"; }

void FriendActionButton::OnClick(const Pointer& pointer) {
  YRThickButton::OnClick(pointer);
  if (!Enabled()) OnTappedHandler(pointer);
}

void FriendView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr int SIZE = 100;
  _textureLoader = std::move(loader);
  _userThumbnail->Initialize(SIZE);
  _userName->SupportRichText(false);
  UpdateLayer();
}

void FriendView::OnClick(Callback<void()> action) {
  _userThumbnail->OnTappedHandler = [action = std::move(action)] { action(); };
}

void FriendView::UpdateLayer() {
  _canvas->SortingLayer = SortingLayerDefine::BaseUI;
  _canvas->Order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::Friends().ToString(),
                                                                  int(SceneCanvas::Friends::BaseFront));
  _frame.UpdateLayer();
}

void FriendView::UpdateUserData(const FriendData& data, Kind kind, bool isSelf) {
  constexpr size_t MAX_NAME_LENGTH = 7;
  constexpr std::string_view FIRST_FRIEND = "npc_merle";
  _userThumbnail->LoadSharedThumbnail(data.Code, _textureLoader);
  _frame.SetSkinset(*_userThumbnail, data.Skinset);
  _userName->SetText(StringUtility::ApplyEllipsis(data.Name, MAX_NAME_LENGTH, "…"));
  SetVisible(*_receivedHelpContainer, data.Count != 0);
  _receivedHelpCount->SetText(std::to_string(data.Count));
  UpdateHelpIcon(data.Left);
  const int level = data.Point() && data.Point()->Garden ? data.Point()->Garden->Level : 0;
  SetVisible(*_exLevel, level > 0);
  _levelText->SetText(std::to_string(level));
  SetVisible(*_helpTime, kind == Kind::Helper);
  if (kind == Kind::Helper) UpdateHelpTime(data.HelpTime);
  UpdateBadge(data.Badges);
  UpdateOnlineStatus(data.IsAllowOnline, data.IsOnline);

  const bool canAct = kind == Kind::Request || (data.IsAllowLand && !data.IsBlocking && !data.IsBlocked);
  SetVisible(*_actionButton, !isSelf);
  canAct ? _actionButton->Enable() : _actionButton->Disable();
  _actionButton->OnClick(
      [this, canAct] { canAct ? OnClickAction() : FadingBalloon(*_balloonImage, *_balloonText).Show(_balloonHides); });
  if (kind == Kind::Request) return;
  _tag->SetImage(Resources::Get<Sprite>(data.Code == FIRST_FRIEND ? "social/friend-npc" : "social/friend-tag"));
}

void FriendView::UpdateHelpIcon(int helpLeft) {
  float width = 0;
  for (auto* icon : _helpContainer->Host().FindAllInSubtree<YRImage>()) {
    SetVisible(*icon, helpLeft-- > 0);
    if (icon->IsActive()) width = icon->X() + icon->Width();
  }
  _helpContainer->SetSize(width, _helpContainer->Height());
}

void FriendView::UpdateHelpTime(double time) {
  const auto date = Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(time));
  _helpTime->SetText(StringUtility::join(Format::D2(date.Month), "/", Format::D2(date.Day), "  ", Format::D2(date.Hour),
                                         ":", Format::D2(date.Minute)));
}

void FriendView::UpdateBadge(const std::vector<std::string>& badges) {
  const std::string badge = badges.empty() ? "" : badges.front();
  SetVisible(*_badge, !badge.empty());
  if (badge == "official" || badge == "operating") _badge->SetImage(Resources::Get<Sprite>("social/crest-" + badge));
}

void FriendView::UpdateOnlineStatus(bool isAllowOnline, bool isOnline) {
  SetVisible(*_onlineStatus, isAllowOnline);
  _onlineStatusImage->SetColor(isOnline ? 0xC1FC4A : 0xFFFFFF);
  _onlineStatusOutlineImage->SetColor(isOnline ? 0x60DF67 : 0xDDDDDD);
}

REGISTER_COMPONENT(FriendActionButton);
REGISTER_COMPONENT(FriendView);

}  // namespace Halvo
