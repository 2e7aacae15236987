#include "game/features/board/BbsActivity.h"

#include <ranges>

#include "engine/render/text/Markup.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/board/BbsText.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- Notifications

void BbsNotificationItem::Initialize(const WeakRef<ITextureLoader>& loader, const Data& data) {
  _id = data->NotificationId;
  const BbsUserData user = data->User ? *data->User : BbsUserData();
  const std::string& type = data->Type;
  const std::string name = EscapeMarkup(user.Name);
  if (type == "delete") {
    _notificationText->SetText("不適切な書き込みのため、あなたの書き込みを削除しました。");
    _userButton->Hide();
  } else if (type == "post") {
    _notificationText->SetText(name + "さんがあなたの掲示板に書き込みをしました。");
  } else if (type == "reply") {
    _notificationText->SetText(name + "さんから返信がきました。");
  } else if (type == "like") {
    const std::string others =
        data->Count > 1 ? StringUtility::join("、他", StringUtility::Digit3Separator(data->Count - 1), "人") : "";
    _notificationText->SetText(
        StringUtility::join(name, "さん", others, "があなたの書き込みに「いいね！」をしました。"));
  }
  if (type == "delete" || type == "post" || type == "reply" || type == "like") {
    SetVisible(*_returnButton, type == "reply");
    SetVisible(*_otherPostButton, type == "post");
    SetVisible(*_selfPostButton, type == "reply" || type == "like");
    if (type != "delete") ShowBbsFace(*_userThumbnail, user.Code, loader);
  }
  _termText->SetText(BbsText::FormatDate(data->CreatedAt));

  _returnButton->OnClick([this, data] { OnTappedReturnButton(data); });
  _otherPostButton->OnClick([this, data] { OnTappedPostButton(data); });
  _selfPostButton->OnClick([this, data] { OnTappedPostButton(data); });
  _userButton->OnClick([this, code = user.Code] { OnTappedUserButton(code); });
}

void BbsNotificationContainer::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _notifications.Initialize(*_scroll, *_scrollContent, *_moreButton,
                            {.Left = 44, .Top = 14, .Gap = 10, .EmptyView = _empty});
  _reloadButton->OnClick([this] {
    MoveToTop();
    OnTappedReloadButton();
  });
  _moreButton->OnClick([this] { OnTappedMoreNotificationButton(); });
  _reloadButton->SetPosition(_reloadButton->X() - ViewConfiguration::SafeAreaRight(), _reloadButton->Y());
}

bool BbsNotificationContainer::AddNotificationData(const BbsNotificationListData& data, BbsPage page) {
  BbsRowStack::Rows items;
  for (const auto& notification : std::views::reverse(data.List)) {
    if (auto* const listed = _notifications.Find(notification->NotificationId)) {
      items.emplace_back(*listed);
      continue;
    }
    auto& item = UIComponentFactory::Make<BbsNotificationItem>("board/Notification");
    item.Initialize(_textureLoader, notification);
    item.OnTappedReturnButton = OnTappedReturnButton;
    item.OnTappedPostButton = OnTappedPostButton;
    item.OnTappedUserButton = OnTappedUserButton;
    items.emplace_back(item);
  }
  return _notifications.AddPage(items, page, data.HasOlder);
}

void BbsNotificationContainer::Show() {
  BaseUIComponent::Show();
  _notifications.LayOut();
}

// ---- Likes

void BbsLikeListItem::Initialize(const WeakRef<ITextureLoader>& loader, const BbsUserData& user) {
  _code = user.Code;
  _nameText->SetText(EscapeMarkup(user.Name));
  ShowBbsFace(*_userThumbnail, user.Code, loader);
}

void BbsLikeList::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr float PAUSE = 1;  // seconds until the next page can be requested
  _textureLoader = std::move(loader);
  _users.Initialize(*_scroll, *_scrollContent, *_moreButton, {.AvoidsSafeArea = false, .EmptyView = _empty});
  _moreButton->OnClick([this] {
    _moreButton->Disable();
    After(*_moreButton, PAUSE, [this] { _moreButton->Enable(); });
    OnTappedMoreButton(_postId);
  });
}

void BbsLikeList::UpdateTotalCount(const std::string& postId, int total) {
  _postId = postId;
  _totalCount->SetText(StringUtility::join("(", StringUtility::Digit3Separator(total), ")"));
}

bool BbsLikeList::AddUserData(const BbsPostLikeListData& data, BbsPage page) {
  BbsRowStack::Rows items;
  for (const auto& like : std::views::reverse(data.Likes)) {
    if (!like->User) continue;
    if (auto* const listed = _users.Find(like->User->Code)) {
      items.emplace_back(*listed);
      continue;
    }
    auto& item = UIComponentFactory::Make<BbsLikeListItem>("board/LikeListItem");
    item.Initialize(_textureLoader, *like->User);
    item.UserButton().OnClick([this, code = like->User->Code] { OnTappedUserButton(code); });
    items.emplace_back(item);
  }
  return _users.AddPage(items, page, data.HasOlder);
}

void BbsLikeList::Reset() {
  _users.Clear();
  _totalCount->SetText("");
  _postId.clear();
}

REGISTER_COMPONENT(BbsNotificationItem);
REGISTER_COMPONENT(BbsNotificationContainer);
REGISTER_COMPONENT(BbsLikeListItem);
REGISTER_COMPONENT(BbsLikeList);

}  // namespace Halvo
