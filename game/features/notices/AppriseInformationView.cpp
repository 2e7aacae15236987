#include "game/features/notices/AppriseInformationView.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {
namespace {

Time::Parts InJapan(double milliseconds) {
  return Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(milliseconds));
}

std::string DayText(double milliseconds) {
  if (milliseconds <= 0) return "";
  const auto day = InJapan(milliseconds);
  return StringUtility::join(day.Year, "/", Format::D2(day.Month), "/", Format::D2(day.Day));
}

struct Icon {
  const char* Type;
  Vec2 Size;
};
constexpr Icon ICONS[]{{"note", {10, 12}}, {"abundance", {12, 12}}, {"new", {17, 7}},    {"bug", {12, 12}},
                       {"shop", {12, 12}}, {"important", {12, 12}}, {"gacha", {12, 12}}, {"event", {12, 10}}};

/// Returns the label of the button for this action, or an empty text for links and unknown types.
std::string ActionLabel(const AnnounceItemButtonsData& button) {
  if (button.Type == "gacha") return "ガチャへ";
  if (button.Type == "shop") return button.AreaCode.empty() ? "zizeのお店へ" : "zovのお店へ";
  if (button.Type == "tesselCoinShop") return "ジェムSHOPへ";
  if (button.Type == "crossPromotion") return button.Disabled ? "エントリー済み" : "エントリーする！";
  return "";
}

}  // namespace

std::string TermText(const TermData* term) {
  const std::string start = term ? DayText(term->Start) : "", end = term ? DayText(term->End) : "";
  return start.empty() && end.empty() ? "" : StringUtility::join("期間：", start, " 〜 ", end);
}

// ---- Rows

void AppriseBanner::SetData(const AnnounceItemData& item, WeakRef<ITextureLoader> loader) {
  Pictures::Show(*_picture, {URLConfiguration::GetInformationImageURL(item.BannerUrl, "banner")}, loader);
}

void AppriseInformationLink::SetData(const AnnounceItemData& item) {
  constexpr float COLUMN = 35, COLUMN_WIDTH = 27;  // position and width of the icons' column
  const auto day = InJapan(item.Date);
  _dateText->SetText(Format::D2(day.Month) + "/" + Format::D2(day.Day));
  _articleText->SetText(item.Title);
  SetUnread(item.IsNew);
  const auto* icon = std::ranges::find(ICONS, item.IconType, &Icon::Type);
  if (icon == std::end(ICONS)) icon = ICONS;
  _iconImage->SetImage(Resources::Get<Sprite>(StringUtility::join("social/notice-", icon->Type)));
  _iconImage->SetSize(icon->Size.x, icon->Size.y);
  _iconImage->SetPosition((COLUMN_WIDTH - icon->Size.x) / 2 + COLUMN, _iconImage->Y());
}

// ---- List

void AppriseInformationView::SetData(std::shared_ptr<AnnounceListData> data) {
  DataList<AnnounceItemData> all = data->Banners;
  const size_t banners = all.size();
  all.insert(all.end(), data->List.begin(), data->List.end());
  _rows->Fill(all, [this, all, banners](size_t i) -> BaseUIComponent& {
    return i < banners ? MakeBanner(all[i]) : MakeLink(all[i]);
  });
}

BaseUIComponent& AppriseInformationView::MakeBanner(const std::shared_ptr<AnnounceItemData>& item) {
  auto& banner = UIComponentFactory::Make<AppriseBanner>("notice/Banner");
  banner.SetData(*item, _textureLoader);
  if (!item->Buttons.empty()) banner.Button().OnClick({*this, [this, item] { OnAction(item->Buttons[0]); }});
  return banner;
}

BaseUIComponent& AppriseInformationView::MakeLink(const std::shared_ptr<AnnounceItemData>& item) {
  auto& link = UIComponentFactory::Make<AppriseInformationLink>("notice/InformationLink");
  link.SetData(*item);
  if (item->Buttons.empty()) return link;
  link.Button().OnClick({*this, [this, item, &link] {
                           if (std::exchange(item->IsNew, false)) {
                             link.SetUnread(false);
                             ReadAnnounce(item->Code);
                           }
                           OnAction(item->Buttons[0]);
                         }});
  return link;
}

// ---- Pickups

void ApprisePickupView::SetData(const AnnounceLpData& pickup, WeakRef<ITextureLoader> loader) {
  Pictures::Replace(*_pickup, {URLConfiguration::GetInformationImageURL(pickup.Image, "pickup")}, loader);
  _termText->SetText(TermText(pickup.Term.get()));
  _detailButton->Hide();
  _hasShopButton = false;
  for (const NoticeAction& button : pickup.Buttons) {
    const std::string label = ActionLabel(*button);
    if (button->Type == "link" && !button->Url.empty() && !_detailButton->IsActive()) {
      _detailButton->OnClick({*this, [this, button] { OnAction(button); }});
      _detailButton->Show();
    } else if (!label.empty() && !std::exchange(_hasShopButton, true)) {
      _openModuleButton->SetText(label);
      _openModuleButton->OnClick({*this, [this, button] { OnAction(button); }});
      button->Disabled ? _openModuleButton->Disable() : _openModuleButton->Enable();
    }
  }
  SetShopButtonVisible(true);
}

REGISTER_COMPONENT(AppriseBanner);
REGISTER_COMPONENT(AppriseInformationLink);
REGISTER_COMPONENT(AppriseInformationView);
REGISTER_COMPONENT(ApprisePickupView);

}  // namespace Halvo
