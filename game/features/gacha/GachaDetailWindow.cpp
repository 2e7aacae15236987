#include "game/features/gacha/GachaDetailWindow.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void GachaDetailWindow::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _container->Initialize(YRAlignment::Center, false, false);
  _scroll->SetContent(*_container);
  _itemContainer = UIComponentFactory::Instance().CreateBaseComponent(0, 0);
  _itemContainer->AddTo(*_container);
  _gachaDetailBonusView->OnItemThumbnail = [this](const std::shared_ptr<BaseItemData>& item) { OnItemThumbnail(item); };
  _closeButton->OnClick([this] { OnClose(_isUIMotion); });
}

void GachaDetailWindow::UpdateData(std::shared_ptr<GachaListData> gacha) {
  _gacha = std::move(gacha);
  _isFilled = false;
  if (IsActive()) Fill();
}

void GachaDetailWindow::Show() {
  BaseUIComponent::Show();
  if (!_isFilled && _gacha) Fill();
}

void GachaDetailWindow::Show(bool isUIMotion) {
  _isUIMotion = isUIMotion;
  Show();
}

void GachaDetailWindow::SetSeekPositon(bool isSeekItemList) {
  constexpr float PRIZES = 182;  // y position of the items in the contents
  const float hidden = _container->Height() - _scroll->Height();
  const float depth = isSeekItemList && _gachaDetailBonusView->IsActive() ? std::clamp(hidden, 0.f, PRIZES) : 0;
  _scroll->SetScrollPosition({0, hidden > 0 ? 1 - depth / hidden : 1});
}

void GachaDetailWindow::UpdateGetItemData(std::string_view code) {
  if (!_gacha) return;
  for (size_t i = 0; i < _gacha->Items.size(); ++i) {
    auto* const cell = _gacha->Items[i]->Code == code ? _items.At(i) : nullptr;
    if (cell) static_cast<GachaItemThumbnail*>(cell)->UpdateData(*_gacha->Items[i], _textureLoader);
  }
}

// ---- Contents

void GachaDetailWindow::Fill() {
  _isFilled = true;
  ShowPictures();
  ShowItems();
  ShowRates(*_itemTotalRateText, *_itemRateBackground, false);
  ShowRates(*_itemTotalRateConsecutiveText, *_itemRateConsecutiveBackground, true);
  SetGrownText(*_precautionText, Precautions());
  SetContent();
}

void GachaDetailWindow::ShowPictures() {
  using URL = URLConfiguration;
  std::string banner = _gacha->GachaCode;
  const size_t word = banner.substr(0, banner.find('_')).find("gacha");
  if (word != banner.npos) banner.replace(word, 5, "gacha_listbanner");
  Pictures::Show(*_bannerImage, {URL::GetGachaListBannerImageURL(banner)}, _textureLoader);
  if (_gacha->SampleCode.empty()) return;
  _sampleImage->Show();
  Pictures::Show(*_sampleImage, {URL::GetOfficialDesignThumbnailURL(_gacha->SampleCode)}, _textureLoader,
                 {*_sampleImage, [this] { Pictures::CropToFill(*_sampleImage); }});
}

void GachaDetailWindow::ShowItems() {
  constexpr int COLUMNS = 5;
  constexpr Vec2 STEP{69, 74};
  _items.Begin(*_itemContainer, _gacha->Items.size(), COLUMNS, STEP, [this](size_t i) -> BaseUIComponent& {
    auto& cell = UIComponentFactory::Make<GachaItemThumbnail>("gacha/ItemThumbnail");
    const std::shared_ptr<GachaItemData> item = _gacha->Items[i];
    cell.UpdateData(*item, _textureLoader);
    cell.Button->OnClick([this, item] { OnItemThumbnail(item); });
    return cell;
  });
}

void GachaDetailWindow::ShowRates(YRText& totals, GachaRateTable& table, bool isConsecutive) {
  if (!(isConsecutive ? _gacha->ConsecutivePayment() : _gacha->SinglePayment())) return;
  SetGrownText(totals, table.UpdateData(_gacha, isConsecutive));
}

void GachaDetailWindow::SetGrownText(YRText& text, std::string words) {
  text.SetText(std::move(words));
  text.SetSize(text.Width(), std::ceil(text.TextPreferredHeight()));
}

std::string GachaDetailWindow::Precautions() const {
  std::string text =
      "・提供割合は小数点以下第4位を四捨五入しています。\n・レア以上確定の回はレア確定の提供割合で抽選されます。\n"
      "・期間限定ガチャは終了後、再び販売する可能性があります。";
  if (_gacha->SinglePayment()) {
    text +=
        "\n\n【2択ガチャの提供割合について】\n"
        "・提供割合は、2択のガチャを1回まわした際に左右どちらかにそのアイテムが出現する確率を表示しています。\n"
        "・提供割合は、左右のアイテムが出る確率の合算のため和が100％になりません。\n"
        "・左右とも同一のアイテムが出現することもあります。\n・アイテムを選択した後に変更はできません。\n"
        "・アイテムを選択しないでアプリを終了した場合、次回起動時に選択画面が表示されますので選択してください。";
  }
  if (const auto payment = _gacha->ConsecutivePayment()) {
    const int times = payment->Times;
    text += StringUtility::join(
        "\n\n【", times, "連ガチャの提供割合について】\n",
        "・提供割合は、ガチャを1回まわした際にアイテムが出現する確率を表示しています。\n・表示されている提供割合で",
        times, "回の抽選を行います。\n・同一のアイテムが複数出現することもあります。\n・", times,
        "連ガチャの場合は2択ガチャのようにアイテムは選択はできません。");
  }
  return text;
}

/// Puts the parts that this gacha has below each other.
void GachaDetailWindow::SetContent() {
  const auto several = _gacha->ConsecutivePayment();
  const auto& prices = _gacha->PriceList;
  const bool hasPrices = prices.size() > 1 || (prices.size() == 1 && prices.front()->Price != 0);
  std::vector<float> gaps;
  _container->ResetList();
  const auto add = [&](bool isThere, std::initializer_list<std::pair<BaseUIComponent*, float>> pieces) {
    for (auto [piece, gap] : pieces) {
      piece->Host().SetActive(isThere);
      if (!isThere) continue;
      _container->AddCenter(*piece);
      gaps.push_back(gap);
    }
  };
  const bool hasSteps = !_gacha->BonusList.empty() || hasPrices;
  add(true, {{&*_bannerImage, hasSteps ? 12.f : 9.f}});
  add(hasSteps, {{&*_gachaDetailBonusView, 9}});
  add(true, {{&*_itemListTitle, 1}, {&*_itemListTitleLine, 9}, {&*_itemContainer, 9}});
  add(!_gacha->SampleCode.empty(),
      {{&*_sampleImageTitle, 3}, {&*_sampleImageTitleLine, 0}, {&*_sampleImageContainer, 0}});
  add(_gacha->SinglePayment() != nullptr,
      {{&*_itemRateTitle, 0}, {&*_itemRateTitleLine, 9}, {&*_itemTotalRateText, 7}, {&*_itemRateBackground, 7}});
  add(several != nullptr, {{&*_itemRateConsecutiveTitle, 0},
                           {&*_itemRateConsecutiveTitleLine, 9},
                           {&*_itemTotalRateConsecutiveText, 7},
                           {&*_itemRateConsecutiveBackground, 7}});
  add(true, {{&*_precautionTitle, 1}, {&*_precautionTitleLine, 9}, {&*_precautionText, 0}});
  if (several) _itemRateConsecutiveTitle->SetText(StringUtility::join("提供割合一覧（", several->Times, "連ガチャ）"));
  if (_gachaDetailBonusView->IsActive()) _gachaDetailBonusView->UpdateData(*_gacha, _textureLoader);
  _container->SetPadding({.Top = 8, .Bottom = 8, .Paddings = std::move(gaps)});
  _container->Refresh();
  _scroll->SetViewportSize(_container->Width(), _container->Height(), true);
}

/// Creates cells shortly before they scroll into sight, only a few in each frame.
void GachaDetailWindow::OnUpdate(float) {
  constexpr float AHEAD = 80;
  constexpr int EACH_FRAME = 6;
  if (!_isFilled) return;
  const float from = _scroll->ContentVerticalMoveDistance() - AHEAD, to = from + _scroll->Height() + 2 * AHEAD;
  int left = _items.Fill(from + _itemContainer->Y(), to + _itemContainer->Y(), EACH_FRAME);
  for (auto& table : {_itemRateBackground, _itemRateConsecutiveBackground}) {
    const float top = table->Top() - table->Y();
    if (table->IsActive()) left = table->Rows.Fill(from - top, to - top, left);
  }
}

REGISTER_COMPONENT(GachaDetailWindow);

}  // namespace Halvo
