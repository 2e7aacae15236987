#include "game/features/hud/MenuBadges.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {
namespace {

enum class Menu { None, Main, Garden };

/// Returns the menu in which a received item can be found.
Menu MenuOf(const BaseItemData& item) {
  const auto isOneOf = [](std::string_view word, std::initializer_list<std::string_view> words) {
    return std::ranges::find(words, word) != words.end();
  };
  if (isOneOf(item.Type, {"lune", "skinset"})) return Menu::Main;
  if (isOneOf(item.Type, {"pcfarmanimal", "design"})) return Menu::Garden;
  if (!isOneOf(item.Type, {"cloth", "faceparts", "item", "itemset", "furniture"})) return Menu::None;
  const std::string_view category = std::string_view(item.Code).substr(0, item.Code.find('_'));
  if (isOneOf(category, {"furniture", "soil"})) return Menu::Garden;
  return isOneOf(category, {"cloth", "faceparts", "instant"}) ? Menu::Main : Menu::None;
}

}  // namespace

void MenuBadges::Publish(MethodTable& methods) {
  methods.Add("RequestNotificationCheck", *this, &MenuBadges::RequestNotificationCheck);
  methods.Add("IsCheckedNotification", [this] { return _isCheckedNotification || _hasFailed; });
  methods.Add("RequestNotificationUpdate", *this, &MenuBadges::RequestNotificationUpdate);
}

void MenuBadges::Close() {
  _check.End();
  _update.End();
  _newItems.clear();
  _seen.clear();
}

// ---- Throttling

void MenuBadges::RequestSpacer::Send(Owner& owner, Callback<void()> send) {
  using namespace std::chrono;
  constexpr milliseconds GAP(300);
  _deferred.Cancel();
  const auto sendNow = [this, send] {
    _last = VeskClock::UtcNow();
    send();
  };
  // Not negative, even if the clock was set back.
  const Ticks since = _last ? std::max(VeskClock::UtcNow() - *_last, Ticks(0)) : Ticks::max();
  if (since >= GAP + milliseconds(1)) return sendNow();
  const auto left = GAP - floor<milliseconds>(since);
  _deferred = After(owner, duration<double>(left).count(), sendNow);
}

// ---- Checking for news

void MenuBadges::RequestNotificationCheck(bool forced, const DataList<BaseItemData>& items) {
  if (Main().IsTutorial() || (!forced && _isCheckedNotification)) return;
  _newItems.insert(_newItems.end(), items.begin(), items.end());
  _hasFailed = false;
  _check.Send(*this, [this] {
    Send(NotificationCheckCommand(), {*this, [this](auto& reply) { ReceiveNotificationCheck(reply); }},
         {*this, [this](const VeskClientException& error) {
            _hasFailed = true;  // unblocks callers that wait for the first check
            RequestError(error, Main()).Report();
          }});
  });
}

void MenuBadges::ReceiveNotificationCheck(const std::shared_ptr<NotificationCheckData>& reply) {
  const auto items = std::exchange(_newItems, {});
  bool hasMenu = reply->Menu != nullptr, hasGarden = reply->GardenMenu != nullptr;
  if (items.empty()) _isCheckedMenuNotification = _isCheckedGardenMenuNotification = false;
  for (auto& item : items) {
    const Menu menu = item ? MenuOf(*item) : Menu::None;
    if (menu == Menu::Main) _isCheckedMenuNotification = false, hasMenu = true;
    if (menu == Menu::Garden) _isCheckedGardenMenuNotification = false, hasGarden = true;
    if (menu != Menu::Main || item->Type != "lune") continue;
    _hasNewLune = true;
    if (!reply->Menu) reply->Menu = std::make_shared<NotificationMenuData>();
    auto& gacha = reply->Menu->Gacha;
    if (gacha) continue;
    gacha = std::make_shared<NotificationBadgeData>();
    gacha->BadgeType = "new";
  }

  if (reply->TesselCoinShop && !reply->TesselCoinShop->Text.empty()) SetGemBarNotification(reply->TesselCoinShop->Text);
  if (hasMenu && !std::exchange(_isCheckedMenuNotification, true)) {
    _mainMenu->ShowNotification(MenuItem::Menu, "new");
    _notifications = reply->Menu;
  }
  if (hasGarden && !std::exchange(_isCheckedGardenMenuNotification, true)) {
    Pipe(ProjectScene::AreaUI(), "OnNotificationCheck", reply->GardenMenu);
  }
  if (reply->Fishing) Pipe(ProjectScene::AreaUI(), "OnNotificationCheckFishing", reply->Fishing);
  Pipe(ProjectScene::InformationUI(), "OnNotificationCheck", reply->InformationUI);
  _isCheckedNotification = true;
}

void MenuBadges::UpdateNotification(bool isShow) {
  if (_notifications) {
    const NotificationMenuData& menu = *_notifications;
    const auto show = [&](MenuItem item, bool isNew, std::string_view badgeType = "new") {
      if (!isShow) _mainMenu->HideNotification(item);
      else if (isNew) _mainMenu->ShowNotification(item, badgeType);
    };
    const auto showBadge = [&](MenuItem item, const std::shared_ptr<NotificationBadgeData>& badge) {
      show(item, badge != nullptr, badge ? std::string_view(badge->BadgeType) : "");
    };
    showBadge(MenuItem::Map, menu.Area);
    show(MenuItem::Friends, menu.Friend);
    show(MenuItem::Skinset, menu.Skinset);
    show(MenuItem::Appearance, menu.Body);
    showBadge(MenuItem::Shop, menu.Shop);
    showBadge(MenuItem::Gacha, menu.Gacha);
    show(MenuItem::Pocket, menu.Item);
  }
  if (isShow) _mainMenu->ShowTargetNotification();
  else _mainMenu->HideTargetNotification();
}

void MenuBadges::Clear(MenuItem item) {
  _mainMenu->HideNotification(item);
  if (!_notifications) return;
  switch (item) {
    case MenuItem::Map: _notifications->Area = nullptr; break;
    case MenuItem::Friends: _notifications->Friend = false; break;
    case MenuItem::Appearance: _notifications->Body = false; break;
    case MenuItem::Skinset: _notifications->Skinset = false; break;
    case MenuItem::Shop: _notifications->Shop = nullptr; break;
    case MenuItem::Gacha: _notifications->Gacha = nullptr; break;
    case MenuItem::Pocket: _notifications->Item = false; break;
    default: break;  // has no badge
  }
}

// ---- Marking news as seen, one request at a time

void MenuBadges::RequestNotificationUpdate(std::shared_ptr<NotificationBadgeData> data) {
  if (Main().IsTutorial()) return;
  if (data) _seen.push_back(std::move(data));
  if (!_seen.empty()) _update.Send(*this, [this] { SendNotificationUpdate(); });
}

void MenuBadges::SendNotificationUpdate() {
  const auto data = _seen.front();
  _seen.pop_front();
  Send(NotificationUpdateCommand{.Type = data->Type, .Code = data->Code},
       {*this, [this](auto&) { RequestNotificationUpdate(nullptr); }});
}

REGISTER_COMPONENT(MenuBadges);

}  // namespace Halvo
