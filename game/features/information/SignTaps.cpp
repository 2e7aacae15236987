#include "game/features/information/SignTaps.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/GardenPanels.h"

namespace Halvo {
namespace {

std::optional<InformationIconKind> SignOf(std::string_view key) {
  const auto names = EnumNames(InformationIconKind());
  const auto name = std::ranges::find(names, key);
  if (name == names.end()) return std::nullopt;
  return InformationIconKind(name - names.begin());
}

template <class T> bool CanShow(const std::shared_ptr<T>& quests) {
  return quests && !quests->Disabled && !quests->List.empty();
}

}  // namespace

void SignTaps::Publish(MethodTable& methods) {
  const auto with = [this](auto call) {
    return [this, call](const std::string& key) {
      if (const auto sign = SignOf(key)) call(*sign);
    };
  };
  methods.Add("OnTapped", with([this](InformationIconKind sign) { OnTapped(sign); }));
  methods.Add("HideAllLockBalloon", *this, &SignTaps::HideAllLockBalloon);
  methods.Add("ChangeSelectIcon", *this, &SignTaps::ChangeSelectIcon);
}

void SignTaps::Bind() {
  for (const InformationIconKind sign : INFORMATION_ICON_KINDS) {
    InformationIcon& icon = List().Icon(sign);
    icon.OnTappedHandler = [this, sign] { OnTapped(sign); };
    icon.OnDownHandler = icon.OnEnterHandler = [this, sign] { OnTouched(sign, true); };
    icon.OnExitHandler = [this, sign] { OnTouched(sign, false); };
  }
}

void SignTaps::OnTouched(InformationIconKind sign, bool isEnter) {
  InformationIcon& icon = List().Icon(sign);
  if (std::exchange(icon.IsEnter, isEnter) == isEnter) return;
  isEnter ? icon.OnDownMotion() : icon.OnUpMotion();
}

void SignTaps::OnTapped(InformationIconKind sign) {
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceTap);
  if (Model().IsQuestMotion) return;
  if (sign == InformationIconKind::Event) MarkNoticeSeen(sign, &NotificationInformationUIData::Event);
  if (sign == InformationIconKind::Base) MarkNoticeSeen(sign, &NotificationInformationUIData::Base);
  if (sign == InformationIconKind::Spot) MarkNoticeSeen(sign, &NotificationInformationUIData::Spot);
  const bool isClosedEvent = sign == InformationIconKind::Event && (Model().IsEventLock() || Model().Event()->Disabled);
  if (isClosedEvent || (sign != InformationIconKind::Event && List().Icon(sign).IsLocked())) return ExplainLock(sign);
  switch (sign) {
    case InformationIconKind::News:
      Pipe(ProjectScene::Area(), "SetInformationMode");
      OpenBehindLoading(ProjectScene::Apprise(), "ShowPanel", false);
      break;
    case InformationIconKind::Event: OpenQuestWindow(); break;
    case InformationIconKind::Base:
      if (!OpenBase()) return;
      break;
    case InformationIconKind::Spot:
      Pipe(ProjectScene::Area(), "SetInformationMode");
      PipeWakeIfNotRunning(ProjectScene::Quest(), "OpenSpotPanel");
      break;
    case InformationIconKind::Bbs: OpenBbs(); break;
    case InformationIconKind::Abundance:
      Pipe(ProjectScene::Area(), "SetInformationMode");
      Pipe(ProjectScene::Abundance(), "OpenAbundance");
      break;
  }
  Release(sign);
}

// ---- Opening screens

bool SignTaps::OpenBase() {
  const auto& story = Model().Base();
  InformationBaseIcon& icon = List().BaseIcon();
  List().DropBaseIconArrow();
  if (!CanShow(story)) {
    icon.HideClearImage();
    icon.HideNotiImage();
    icon.HideJustWaitBalloon(true);
    ClosePanels();
    return false;
  }
  if (story->IsCleared) {
    if (auto* const balloon = icon.JustWaitBalloon()) balloon->ShowNow();
    ClosePanels();
  } else {
    Pipe(ProjectScene::Area(), "SetInformationMode");
    PipeWakeIfNotRunning(ProjectScene::Quest(), "OpenBasePanel");
  }
  return true;
}

void SignTaps::OpenQuestWindow() {
  const std::string open = Ask(ProjectScene::Quest(), "CurrentType", std::string());
  const std::string& type = Model().EventIconType;
  const char* const panel = type == "event"         ? "OpenEventPanel"
                            : type == "archive"     ? (Model().Archive() ? "OpenArchivePanel" : "OpenArchiveListPanel")
                            : type == "archiveList" ? "OpenArchiveListPanel"
                            : type == "ranking"     ? "OpenRankingPanel"
                                                    : nullptr;
  const bool isNoneOpen = open.empty() || open == "base" || open == "spot";
  if (isNoneOpen && panel) {
    Pipe(ProjectScene::Area(), "SetInformationMode");
    return Pipe(ProjectScene::Quest(), std::string(panel));
  }
  List().EventIcon().HideNotiImage();
  List().EventIcon().HideJustWaitBalloon(true);
  ClosePanels();
}

void SignTaps::OpenBbs() {
  InformationBbsIcon& icon = List().BbsIcon();
  Pipe(ProjectScene::Area(), "SetInformationMode");
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::OtherUI);
  OpenBehindLoading(ProjectScene::Bbs(), "ToggleSelfBbs", icon.NotificationCount());
  icon.ResetNotificationCount();
}

// ---- Helpers

void SignTaps::MarkNoticeSeen(InformationIconKind sign,
                              std::shared_ptr<NotificationBadgeData> NotificationInformationUIData::*notice) {
  List().DropNotificationBalloon(sign);
  const auto& notices = Model().NotificationData;
  if (!notices || !((*notices).*notice)) return;
  Pipe(ProjectScene::GlobalUI(), "RequestNotificationUpdate", std::exchange((*notices).*notice, nullptr));
}

void SignTaps::Release(InformationIconKind sign) {
  InformationIcon& icon = List().Icon(sign);
  if (!icon.IsEnter) return;
  Pipe(ProjectScene::GlobalUI(), "CloseMenu", 0.0f);
  Pipe(ProjectScene::AreaUI(), "CloseGardeningMenu", 0.0f);
  OnTouched(sign, false);
  const auto& news = Model().NewsData;
  const bool hasPresents = sign == InformationIconKind::News && !(news && news->Gift && news->Gift->Notification < 1);
  if (!hasPresents) icon.HideNotiImage();
  icon.PlayEffectInColumn(EffectType::CommonGlitterbutton);
}

void SignTaps::ExplainLock(InformationIconKind sign) {
  InformationIcon& icon = List().Icon(sign);
  if (sign == InformationIconKind::Event) {
    icon.HideNotiImage();
    icon.HideJustWaitBalloon(true);
  }
  HideAllLockBalloon(true);
  List().ShowLockBalloon(sign);
  if (icon.IsEnter) icon.PlayEffectInColumn(EffectType::CommonGlitterbutton);
  ClosePanels();
}

void SignTaps::ClosePanels() { CloseGardenPanels(Main(), true, true); }

void SignTaps::HideAllLockBalloon(bool isSelf) {
  List().HideAllLockBalloon();
  if (!isSelf) return;
  Pipe(ProjectScene::AreaUI(), "HideAllLockBalloon", false);
  Pipe(ProjectScene::GlobalUI(), "HideLockInfoBalloon", false);
}

void SignTaps::ChangeSelectIcon(const std::string& key, bool isSelect, bool isEffect) {
  const auto& event = Model().Event();
  if (key == "event" && (Model().IsEventLock() || event->Disabled || event->Status.empty())) return;
  if (key == "archive" && !CanShow(Model().Archive())) return;
  if (key == "base" && !CanShow(Model().Base())) return;
  const bool isEvent = key == "archive" || key == "archiveList" || key == "ranking";
  const auto sign = isEvent ? InformationIconKind::Event : SignOf(key);
  if (sign) List().Icon(*sign).SetSelect(isSelect, isEffect && sign == InformationIconKind::News);
}

REGISTER_COMPONENT(SignTaps);

}  // namespace Halvo
