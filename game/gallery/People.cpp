#include "game/gallery/People.h"

#include "engine/base/Random.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Text.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/names/Constant.h"

namespace Gallery {

using namespace Halvo;

namespace {

template <class T> const T& OneOf(std::initializer_list<T> list) {
  return list.begin()[Random::Between(0, int(list.size()) - 1)];
}
int UpTo(int max) { return int(Random::Between(0, max)); }
bool Chance(int percent) { return UpTo(99) < percent; }

}  // namespace

void UseLocalContent() {
  static FolderAvatarLoader sheets;
  AvatarCreator::SetLoader(&sheets);
}

std::shared_ptr<AvatarData> MakeAvatarData(std::string code) {
  auto data = std::make_shared<AvatarData>();
  data->Code = std::move(code);
  data->Body = std::make_shared<BodyData>();
  data->Body->Part = std::make_shared<PartData>();
  PartData& part = *data->Body->Part;
  part.Face = 0, part.Eye = 88, part.Eyebrow = 30, part.Nose = 47, part.Mouth = 51;
  part.HairFront = 31, part.HairBack = 30;
  data->Body->Color = std::make_shared<ColorData>();
  ColorData& colour = *data->Body->Color;
  colour.Skin = colour.Lip = 0, colour.Hair = colour.Eyebrow = 8, colour.Eye = colour.Cheek = 1;
  return data;
}

void Person::OnStart() {
  static int count = 0;
  UseLocalContent();
  _data = std::make_shared<AvatarData>();
  _data->Code = "gallery" + std::to_string(++count);  // animations identify avatars by this code
  if (_isRandom) ChooseRandomLook();
  _dressing = Engine::Start(*this, Dress());
}

void Person::ChooseRandomLook() {
  using Items = std::vector<std::string>;
  const bool hasBeard = Chance(12);
  _parts = {OneOf({0, 3, 6}),
            OneOf({0, 36, 60, 87, 88, 90}),
            OneOf({0, 30, 43}),
            OneOf({0, 47}),
            OneOf({0, 20, 51, 52, 53}),
            OneOf({1, 28, 30, 31, 39}),
            OneOf({0, 1, 30, 34, 37, 40}),
            hasBeard ? OneOf({0, 3, 16}) : -1,
            Chance(25) ? OneOf({0, 5, 8}) : -1};
  // Mostly natural hair colours, and discreet lips and cheeks.
  const int hair = Chance(75) ? OneOf({1, 2, 3, 4, 6, 7, 9, 10, 11, 12, 14, 17, 18, 25}) : UpTo(27);
  _colours = {UpTo(8), hair, UpTo(25), OneOf({0, 1, 4, 9, 10}), Chance(80) ? OneOf({0, 1, 2, 3, 5}) : -1};
  _items = OneOf<Items>({{"cloth_other_top-hoodie_standard", "cloth_other_pants-jeans_standard"},
                         {"cloth_other_top-hoodie_standard", "cloth_other_skirt_standard"},
                         {"cloth_other_top-jumper_standard", "cloth_other_skirt_standard"},
                         {"cloth_other_top-jumper_standard"},
                         {"cloth_other_top-stripes_standard", "cloth_other_pants-jeans_standard"},
                         {"cloth_other_top-stripes_standard", "cloth_body_standard-overall_bg_1711"},
                         {"cloth_other_top-_-1908_standard", "cloth_body_standard-onepiece_bg_1711"},
                         {"cloth_other_top-_-1908_standard", "cloth_body_standard-overall_bg_1711"},
                         {"cloth_body_yukata-_-2010_fair"},
                         {"cloth_body_gown-_-2010_boat"},
                         {"cloth_body_lamb-_-2010_hill"}});
  const auto wears = [this](int percent, std::initializer_list<std::string> things) {
    if (Chance(percent)) _items.push_back(OneOf(things));
  };
  wears(100, {"cloth_foot_sneakers_standard", "cloth_foot_wellies_standard", "cloth_foot_standard-boots_kh_1711",
              "cloth_foot_clog_bl_2010", "cloth_foot_runner-_-2010_hill", "cloth_foot_spring-_-2010_hill"});
  wears(20, {"cloth_wig_bob-_-2010_hill", "cloth_wig_curl-_-2010_hill", "cloth_wig_twintails_standard"});
  wears(35, {"cloth_head_straw_pk_2010", "cloth_head_straw_yw_2010", "cloth_head_bear_standard",
             "cloth_head_standard-gcap_kh_1711", "cloth_head_turnip-_-2010_fair"});
  wears(20, {"cloth_other_glasses-_-2010_hill"});
  wears(20, {"cloth_other_standard-scarf_kh_1711", "cloth_other_badge_gr_2010"});
  wears(15, {"cloth_other_backpack-_-2010_hill"});
  wears(12, {"cloth_other_can-_-2010_hill", "cloth_other_hand_fix-flag_wh_2010", "cloth_other_toast-_-2010_hill"});
}

Task<> Person::Dress() {
  const auto part = [this](size_t i, int usual) { return i < _parts.size() ? _parts[i] : usual; };
  const auto colour = [this](size_t i, int usual) { return i < _colours.size() ? _colours[i] : usual; };
  _data->Body = std::make_shared<BodyData>();
  BodyData& body = *_data->Body;
  body.Part = std::make_shared<PartData>();
  body.Part->Face = part(0, 0), body.Part->Eye = part(1, 88), body.Part->Eyebrow = part(2, 30);
  body.Part->Nose = part(3, 47), body.Part->Mouth = part(4, 51);
  body.Part->HairFront = part(5, 31), body.Part->HairBack = part(6, 30), body.Part->Beard = part(7, -1);
  body.Part->Option = part(8, -1);
  body.Color = std::make_shared<ColorData>();
  body.Color->Skin = colour(0, 0), body.Color->Eye = colour(2, 1), body.Color->Lip = colour(3, 0);
  body.Color->Hair = body.Color->Eyebrow = body.Color->Beard = colour(1, 8);
  body.Color->Cheek = colour(4, 1);
  for (const std::string& item : _items) UIAvatarView::SetFittingItem(item, *_data);

  // Keeps the previous avatar until the new one is ready.
  AvatarCreator creator;
  AvatarView& view = creator.CreateView(AvatarView::Make(&Host()), _data, nullptr, false);
  view.UpdateSortingGroup(SortingLayerDefine::BaseUI, 1);
  view.UpdateScale(_size);
  const WeakRef<AvatarView> next = co_await creator.SetAvatarTextures(true, false, true);
  if (_view) _view->Host().Destroy();
  _view = next;
  _view->UpdateScale(_size * float(_view->AvatarScale()) / 90);
  _view->ChangeDirection(_facing);
  Perform(_action);
}

void Person::Perform(const std::string& what) {
  if (what == "change") {
    ChooseRandomLook();
    _dressing = Engine::Start(*this, Dress());
    return;
  }
  if (!_view) return;
  if (what == "turn") {
    _facing = (_facing + 1) % 4;
    return _view->ChangeDirection(_facing);
  }
  if (what == "talk") {
    _view->Talk("いい てんき だね。\nなにを うえる？", "normal", 4000);
    return;
  }
  _action = what;
  if (what == "stand") return _view->Stand(false, true);
  if (what == "sit") return _view->Sit();
  if (what == "walk" || what == "run") {
    what == "walk" ? _view->SetMoveWalk() : _view->SetMoveRun();
    return _view->Move();
  }
  _view->PlayAction(what, what == "sleep_secret");
}

bool Person::IsWearing(const std::string& item) const { return std::ranges::find(_items, item) != _items.end(); }

void Person::ToggleItem(const std::string& item) {
  if (!_data || !_data->Body) return;
  if (IsWearing(item)) {
    std::erase(_items, item);
  } else {
    // Removes the item that the new one replaces.
    UIAvatarView::SetFittingItem(item, *_data);
    const auto face = _data->Body->Faceparts;
    _items = _data->Body->Item;
    for (const auto& worn : {face ? face->Eye : std::nullopt, face ? face->Mouth : std::nullopt}) {
      if (worn) _items.push_back(*worn);
    }
  }
  _dressing = Engine::Start(*this, Dress());
}

void Tell::OnWake() {
  Host().FindUpwards<Button>()->Clicked.Subscribe(*this, [this] {
    for (const auto& one : _who) one->Perform(_what);
  });
}

void Wardrobe::OnWake() {
  for (const Wearable& thing : _things) {
    Node& row = _row->Clone(&Host());
    row.Find("title")->Get<Engine::Text>()->Set(thing.Title);
    row.Get<Button>()->Clicked.Subscribe(*this, [this, code = thing.Code] { _who->ToggleItem(code); });
    _rows.emplace_back(row.Get<Image>());
  }
}

void Wardrobe::OnUpdate(float) {
  for (size_t i = 0; i < _rows.size(); ++i) {
    _rows[i]->Tint = Colour::Rgb(_who->IsWearing(_things[i].Code) ? 0xFFDF5C : 0xF6F2E8);
  }
}

REGISTER_COMPONENT(Person);
REGISTER_COMPONENT(Tell);
REGISTER_COMPONENT(Wardrobe);

}  // namespace Gallery
