#include "game/gallery/SampleShop.h"

#include "engine/base/Format.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"

namespace Gallery {

static constexpr float FACE = 35;  // height of the large button's face

void SampleShop::OnWake() {
  _window->Initialize();
  _window->OnCloseAction = [] { World::CallMethod("gallery", "ShowPage", {CallValue(0)}); };
  for (size_t i = 0; i < _tabs.size(); ++i) _tabs[i]->OnClick([this, i] { ShowKind(int(i)); });
  _less->OnClick([this] { SetCount(_number - 1); });
  _more->OnClick([this] { SetCount(_number + 1); });
  _buy->OnClick([this] { Buy(); });
  ShowKind(0);
  SetCount(3);
}

void SampleShop::OnStart() {
  Host().SetScale({0.9f, 0.9f});
  Motion::Scale(Host(), {1, 1}, 0.22f).With(Ease::OutBack);
}

/// The first tab shows all kinds.
void SampleShop::ShowKind(int kind) {
  for (size_t i = 0; i < _tabs.size(); ++i) int(i) == kind ? _tabs[i]->Select() : _tabs[i]->Unselect();
  _shelf->ResetAll();
  _cards.clear();
  auto style = std::make_shared<GridLayoutStyle>(GridLayoutStyle{4, 75, 73});
  _shelf->Initialize(std::move(style));
  _shelf->SetItemPadding({.Right = 4, .Bottom = 3});
  for (size_t i = 0; i < _goods.size(); ++i) {
    if (kind == 0 || _goods[i].Kind == kind) _shelf->Add(MakeCard(i));
  }
  _shelf->Refresh();
  if (!_cards.empty()) Choose(_cards.begin()->first);
}

YRSelectThickButton& SampleShop::MakeCard(size_t good) {
  const Good& what = _goods[good];
  auto& card = *_card->Clone(&_shelf->Host()).Get<YRSelectThickButton>();
  const Node& plate = card.BaseImage->Host();
  plate.Find("picture")->Get<YRImage>()->SetImage(what.Picture);
  plate.Find("money")->Get<YRImage>()->SetImage(what.Money);
  plate.Find("owned")->Get<YRText>()->SetText(what.Owned ? "×" + std::to_string(what.Owned) : "");
  card.SetText(Format::N0(what.Price));
  auto& ribbon = *plate.Find("ribbon")->Get<YRImage>();
  auto& text = *ribbon.Host().Find("text")->Get<YRText>();
  text.SetText(what.Ribbon);
  ribbon.SetSize(text.TextPreferredWidth() + 17, ribbon.Height());
  if (what.Ribbon.empty()) ribbon.Hide();
  card.OnClick([this, good] { Choose(good); });
  _cards[good] = card;
  return card;
}

void SampleShop::Choose(size_t good) {
  _chosen = good;
  for (auto& [number, card] : _cards) number == good ? card->Select() : card->Unselect();
  const Good& what = _goods[good];
  _picture->SetImage(what.Picture);
  Motion::Complete(_picture->Host());
  Motion::Punch(_picture->Host(), {0.08f, 0.08f}, 0.3f);
  what.Kind == SEEDS ? _soil->Show() : _soil->Hide();
  _name->SetText(what.Name);
  _words->SetText(what.Words);
  _money->SetImage(what.Money);
  SetCount(1);
}

YRText& SampleShop::Purse() const { return _goods[_chosen].Money == _goods[0].Money ? *_coins : *_gems; }

void SampleShop::SetCount(int count) {
  _number = std::clamp(count, 1, 99);
  const int total = _number * _goods[_chosen].Price;
  _count->SetText(std::to_string(_number));
  _total->SetText(Format::N0(total));
  _number > 1 ? _less->Enable() : _less->Disable();
  _number < 99 ? _more->Enable() : _more->Disable();
  const bool affordable = total <= _wealth[&Purse() == _gems.Get()];
  affordable ? _buy->Enable() : _buy->Disable();
  affordable ? _total->SetColor(0xFFFFFF).SetOutline() : _total->SetColor(0xB7A8A2).UnsetOutline();
  _total->SetSize(_total->TextPreferredWidth(), _total->Height());
  LayoutUtility::HorizontalMiddleCenter({_money.Get(), _total.Get(), _buy->Label.Get()}, _buy->Width(), FACE,
                                        {.Paddings = {4, 12}});
}

void SampleShop::Buy() {
  Good& good = _goods[_chosen];
  int& wealth = _wealth[&Purse() == _gems.Get()];
  wealth -= _number * good.Price;
  good.Owned += _number;
  Purse().SetText(Format::N0(wealth));
  _cards[_chosen]->BaseImage->Host().Find("owned")->Get<YRText>()->SetText("×" + std::to_string(good.Owned));
  _keeper->SetText("ありがとう！");
  Motion::Complete(*_lamb);
  Motion::Jump(*_lamb, _lamb->Position().Flat(), 8, 2, 0.5f);
  SetCount(_number);
}

REGISTER_COMPONENT(SampleShop);

}  // namespace Gallery
