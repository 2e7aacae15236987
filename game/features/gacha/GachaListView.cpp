#include "game/features/gacha/GachaListView.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- Banner

void GachaListBanner::UpdateData(const GachaListData& gacha, WeakRef<ITextureLoader> loader) {
  if (std::exchange(_bannerCode, gacha.BannerCode) != gacha.BannerCode) {
    Pictures::Show(*_bannerImage, {URLConfiguration::GetInformationImageURL(gacha.BannerCode, "banner")},
                   std::move(loader));
  }
  _newIcon->Host().SetActive(gacha.PlayedCount < 1);
  _labelBackground->Hide();
  _targetLabelBackground->Hide();
  ShowLabel(gacha);
}

void GachaListBanner::ShowLabel(const GachaListData& gacha) {
  const auto single = gacha.SinglePayment(), several = gacha.ConsecutivePayment();
  const auto isSale = [](auto& payment) { return payment && payment->Price < payment->OriginalPrice; };
  const bool isFirst = gacha.PlayedCount < 1;
  if (single && single->Price < 1 && isFirst) return SetLabel("初回無料");
  if (gacha.Label.starts_with("target")) return SetTargetLabel("あなただけ！", 2, "target");
  if (gacha.Label.starts_with("beginner")) return SetTargetLabel("初心者限定", 0, "beginner");
  if (isSale(single)) return SetSaleLabel(*single, isFirst);
  if (several && several->BonusType == "ensure") return SetRarityFixedLabel(several->BonusCode, several->Times);
  if (isSale(several)) return SetSaleLabel(*several, false);
  if (!gacha.NextBonus.empty() && gacha.NextBonus.front()->Type == "ensure") {
    SetRarityFixedLabel(gacha.NextBonus.front()->Code, 1);
  }
}

void GachaListBanner::SetSaleLabel(const GachaListPaymentData& payment, bool isFirst) {
  const int percent = GachaUtility::Discount(payment.Price, payment.OriginalPrice);
  SetLabel(StringUtility::join(isFirst ? "初回" : "", percent, "％OFF"));
}

void GachaListBanner::SetRarityFixedLabel(const std::string& rarity, int times) {
  const std::string words = GachaUtility::GuaranteeText(rarity);
  if (!words.empty()) SetLabel(times > 1 ? StringUtility::join(times, "連", words) : words, times > 1);
}

void GachaListBanner::SetLabel(const std::string& text, bool isForSeveral) {
  constexpr float EDGES = 9;
  _label->SetText(text);
  _labelBackground->SetImage(Resources::Get<Sprite>(isForSeveral ? "play/gacha-label-ten" : "play/gacha-label"));
  _labelBackground->SetSize(_label->TextPreferredWidth() + EDGES, _labelBackground->Height());
  _labelBackground->Show();
}

void GachaListBanner::SetTargetLabel(const char* text, float x, const char* ribbon) {
  _targetLabel->SetText(text);
  _targetLabel->SetPosition(x, 0);
  _targetLabelBackground->SetImage(Resources::Get<Sprite>(std::string("play/gacha-ribbon-") + ribbon));
  _targetLabelBackground->Show();
}

void GachaListBanner::ShowRemainingTime(std::string text) {
  _balloonImage->Host().SetActive(!text.empty());
  _countText->SetText(std::move(text));
}

void GachaListBanner::Select() {
  YRBaseButton::Select();
  _outline->Show();
}

void GachaListBanner::Unselect() {
  YRBaseButton::Unselect();
  _outline->Hide();
}

// ---- List

void GachaListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _scrollContainer->SetPadding({.Left = 2, .Top = 4, .Bottom = 4, .Paddings = {8}});
  _scroll->SetContent(*_scrollContainer);
}

/// Updates the banners in place, so that they keep their pictures.
void GachaListView::UpdateData(const DataList<GachaListData>& list, const std::string& currentCode) {
  while (_bannerList.size() > list.size()) {
    _scrollContainer->Remove(*_bannerList.back());
    _bannerList.pop_back();
  }
  while (_bannerList.size() < list.size()) {
    auto& banner = UIComponentFactory::Make<GachaListBanner>("gacha/ListBanner");
    banner.OnClick([this, index = _bannerList.size()] {
      Select(index);
      OnChangeGachaHandler(int(index));
    });
    _scrollContainer->AddLeft(banner);
    _bannerList.push_back(banner);
  }
  size_t selected = list.size();
  for (size_t i = 0; i < list.size(); ++i) {
    _bannerList[i]->UpdateData(*list[i], _textureLoader);
    if (selected == list.size() && list[i]->GachaCode == currentCode) selected = i;
  }
  Select(selected);
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height());
  UpdateCountText(list);
}

void GachaListView::Select(size_t index) {
  for (size_t i = 0; i < _bannerList.size(); ++i) i == index ? _bannerList[i]->Select() : _bannerList[i]->Unselect();
}

bool GachaListView::UpdateCountText(const DataList<GachaListData>& list) {
  bool isEnd = true;
  for (size_t i = 0; i < std::min(list.size(), _bannerList.size()); ++i) {
    const double end = list[i]->Term ? list[i]->Term->End : 0;
    _bannerList[i]->ShowRemainingTime(end > 0 ? GetRestTime(end, isEnd) : "");
  }
  return isEnd;
}

std::string GachaListView::GetRestTime(double end, bool& isEnd) {
  constexpr int DAY = 24 * 60 * 60, SOON = 10 * 60;
  const double left = (std::trunc(end) - double(Time::ToMilliseconds(VeskClock::UtcNow()))) / 1000;
  if (left <= 0) return "期間終了";
  isEnd = false;
  if (left >= DAY) return "";
  return left < SOON ? "あとわずか" : DateUtility::RestTime(int64_t(left));
}

REGISTER_COMPONENT(GachaListBanner);
REGISTER_COMPONENT(GachaListView);

}  // namespace Halvo
