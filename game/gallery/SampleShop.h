#pragma once
#include <map>

#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Gallery {

using namespace Halvo;

/// Gallery page with a shop, which shows how the toolkit's controls work together.
class SampleShop final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _window, _tabs, _card, _shelf, _keeper, _lamb, _coins, _gems, _picture, _soil, _name, _words, _less,
           _more, _count, _buy, _money, _total, _goods);
  }
  void OnWake() override;
  void OnStart() override;

 private:
  struct Good {
    SpriteRef Picture, Money;
    std::string Name, Words, Ribbon;
    int Price = 0, Owned = 0, Kind = 0;

    void Describe(auto& field) { FIELDS(field, Picture, Money, Name, Words, Ribbon, Price, Owned, Kind); }
  };
  static constexpr int SEEDS = 1;  // kind of the items that grow in soil

  void ShowKind(int kind);
  YRSelectThickButton& MakeCard(size_t good);
  void Choose(size_t good);
  void SetCount(int count);
  void Buy();
  YRText& Purse() const;

  WeakRef<YRWindow> _window;
  std::vector<WeakRef<YRWoodSelectButton>> _tabs;
  WeakRef<Node> _card, _lamb;
  WeakRef<YRGridLayout> _shelf;
  WeakRef<YRText> _keeper, _coins, _gems, _name, _words, _count, _total;
  WeakRef<YRImage> _picture, _soil, _money;
  WeakRef<YRThickButton> _less, _more, _buy;
  std::vector<Good> _goods;

  std::map<size_t, WeakRef<YRSelectThickButton>> _cards;
  size_t _chosen = 0;
  int _number = 1;
  int _wealth[2] = {12480, 35};  // coins and gems
};

}  // namespace Gallery
