#pragma once
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Gallery {

using namespace Halvo;

/// A shop with goods to choose, count and buy: how the toolkit's controls work together.
class SampleShop final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("window", _window);
    field("tabs", _tabs);
    field("card", _card);
    field("shelf", _shelf);
    field("keeper", _keeper);
    field("lamb", _lamb);
    field("coins", _coins);
    field("gems", _gems);
    field("picture", _picture);
    field("soil", _soil);
    field("name", _name);
    field("words", _words);
    field("less", _less);
    field("more", _more);
    field("count", _count);
    field("buy", _buy);
    field("money", _money);
    field("total", _total);
    field("goods", _goods);
  }
  void OnWake() override;
  void OnStart() override;

 private:
  struct Good {
    SpriteRef Picture, Money;
    std::string Name, Words, Ribbon;
    int Price = 0, Owned = 0, Kind = 0;

    void Describe(auto& field) {
      field("picture", Picture);
      field("money", Money);
      field("name", Name);
      field("words", Words);
      field("ribbon", Ribbon);
      field("price", Price);
      field("owned", Owned);
      field("kind", Kind);
    }
  };
  static constexpr int SEEDS = 1;  // the kind that grows in soil

  void ShowKind(int kind);
  YRSelectThickButton& MakeCard(size_t good);
  void Choose(size_t good);
  void SetCount(int count);
  void Buy();
  YRText& Purse() const;

  Ref<YRWindow> _window;
  std::vector<Ref<YRWoodSelectButton>> _tabs;
  Ref<Node> _card, _lamb;
  Ref<YRGridLayout> _shelf;
  Ref<YRText> _keeper, _coins, _gems, _name, _words, _count, _total;
  Ref<YRImage> _picture, _soil, _money;
  Ref<YRThickButton> _less, _more, _buy;
  std::vector<Good> _goods;

  std::map<size_t, Ref<YRSelectThickButton>> _cards;
  size_t _chosen = 0;
  int _number = 1;
  int _wealth[2] = {12480, 35};  // coins and gems
};

}  // namespace Gallery
