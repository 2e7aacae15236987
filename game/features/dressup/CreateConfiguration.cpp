#include "game/features/dressup/CreateConfiguration.h"

#include "engine/data/Resources.h"
#include "game/avatar/compose/AvatarConfiguration.h"

namespace Halvo {
namespace {

/// A range of numbers, both included.
struct Run {
  int32_t First, Last;
};
using Numbers = std::vector<int32_t>;

Numbers List(std::initializer_list<Run> runs) {
  Numbers all;
  for (const Run& run : runs) {
    for (int32_t number = run.First; number <= run.Last; ++number) all.push_back(number);
  }
  return all;
}

/// A kind of face part. Each face has one part of each kind.
struct Kind {
  std::string_view Tab;
  int32_t PartData::*Part;
  Numbers Parts;  // numbers of the parts, newest first
  Vec2 Size;      // size of the parts' pictures in the list
};

constexpr Vec2 USUAL{42, 34.52055f};

const std::vector<Kind>& Kinds() {
  static const std::vector<Kind> ALL{
      {"face", &PartData::Face, List({{0, 8}}), {42, 35.466667f}},
      {"eyebrow", &PartData::Eyebrow, List({{-1, -1}, {42, 45}, {27, 41}, {0, 26}}), USUAL},
      {"eye", &PartData::Eye, List({{86, 95}, {36, 85}, {0, 35}}), {42, 12.25f}},
      {"nose", &PartData::Nose, List({{45, 48}, {17, 44}, {0, 16}}), {36.190475f, 38}},
      {"mouth", &PartData::Mouth, List({{51, 55}, {20, 50}, {0, 19}}), {42, 16.285715f}},
      {"hairFront", &PartData::HairFront, List({{0, 0}, {25, 42}, {1, 24}}), {30, 35.689655f}},
      {"hairBack",
       &PartData::HairBack,
       List({{0, 0},   {29, 55}, {1, 2},   {23, 24}, {28, 28}, {26, 26}, {21, 22}, {4, 6},   {8, 8},   {7, 7},
             {10, 10}, {27, 27}, {25, 25}, {3, 3},   {9, 9},   {11, 15}, {20, 20}, {16, 16}, {18, 19}, {17, 17}}),
       {42, 38.85f}},
      {"beard", &PartData::Beard, List({{-1, 14}, {16, 27}}), USUAL},  // part 15 looks like 16
      {"option", &PartData::Option, List({{-1, 8}}), USUAL}};
  return ALL;
}

const Kind* KindOf(std::string_view tab) {
  const auto kind = std::ranges::find(Kinds(), tab, &Kind::Tab);
  return kind == Kinds().end() ? nullptr : &*kind;
}

/// One of the two moles, with its possible positions.
struct Mole {
  std::string_view Name;
  int32_t PartData::*Part;
  int32_t PositionData::*X, PositionData::*Y;
  Vec2 Places[2];
};
constexpr Mole MOLES[]{
    {"top", &PartData::Mole1, &PositionData::Mole1X, &PositionData::Mole1Y, {{-22, -16}, {12, -12}}},
    {"bottom", &PartData::Mole2, &PositionData::Mole2X, &PositionData::Mole2Y, {{-18, -7}, {8, -6}}}};

constexpr std::string_view MAKE_UP[]{"cheek", "eyeshadow", "lip"};

bool Set(int32_t& value, int32_t next) { return std::exchange(value, next) != next; }

/// Sets a mole; -1 removes it.
bool UseMole(const Mole& mole, int32_t kind, BodyData& body) {
  const Vec2 place = kind < 0 ? Vec2() : mole.Places[kind];
  (*body.Position).*mole.X = int32_t(place.x);
  (*body.Position).*mole.Y = int32_t(place.y);
  return Set((*body.Part).*mole.Part, kind);
}

constexpr int32_t NO_NOSE = 45;

std::string PictureOf(const std::string& tab, int32_t number) { return "face-" + tab + "-" + std::to_string(number); }

/// Returns the number of the part that avatars really show: this one, or the next lower one that has a drawing. The
/// number may come from the server, so it can be too large.
int32_t Drawn(const std::string& tab, int32_t number) {
  if (tab == "nose" && number == NO_NOSE) return number;
  const auto atlas = Resources::Get<Atlas>("atlas/shop");
  number = std::min(number, std::ranges::max(KindOf(tab)->Parts));
  while (atlas && number >= 0 && !atlas->Get(PictureOf(tab, number))) --number;
  return number;
}

template <class Palette, class Pick>
std::vector<CreateConfiguration::ColorChip> Chips(const Palette& palette, int32_t newest, Pick pick) {
  std::vector<CreateConfiguration::ColorChip> chips;
  const int32_t count = int32_t(palette.size());
  for (int32_t i = 0; i < count; ++i) {
    const int32_t index = (i + newest) % count;
    const SimpleColor color = pick(palette[size_t(index)]);
    chips.push_back({index, {float(color.R) / 255, float(color.G) / 255, float(color.B) / 255, 1}});
  }
  return chips;
}

}  // namespace

const OrderedMap<std::string> CreateConfiguration::TabLabelDic{
    {"face", "りんかく"}, {"eyebrow", "まゆげ"}, {"eye", "目"},        {"nose", "鼻"},
    {"mouth", "くち"},    {"hairFront", "前髪"}, {"hairBack", "後髪"}, {"mole", "ほくろ"},
    {"beard", "ひげ"},    {"make", "メイク"},    {"option", "その他"}};

DataList<CreateItemData> CreateConfiguration::Items(const std::string& tab) {
  DataList<CreateItemData> items;
  const auto add = [&](std::string_view subCategory, int32_t index) {
    const auto item = std::make_shared<CreateItemData>();
    item->Category = tab;
    item->SubCategory = subCategory;
    item->Index = index;
    items.push_back(item);
  };
  if (const Kind* const kind = KindOf(tab)) {
    for (const int32_t part : kind->Parts) add("", part);
  } else if (tab == "mole") {
    add("", -1);
    for (const Mole& mole : MOLES) add(mole.Name, 0), add(mole.Name, 1);
  } else if (tab == "make") {
    for (const std::string_view one : MAKE_UP) add(one, 0), add(one, 1);
  }
  return items;
}

SpriteRef CreateConfiguration::Picture(const CreateItemData& item) {
  SpriteRef sprite;
  if (item.Category == "mole" && item.Index >= 0) {
    sprite = Resources::Get<Sprite>("shop/face-mole-" + item.SubCategory + "-" + std::to_string(item.Index));
  } else if (item.Category == "make" && item.Index > 0) {
    sprite = Resources::Get<Sprite>("shop/face-make-" + item.SubCategory);
  } else if (KindOf(item.Category)) {
    sprite = Resources::Get<Sprite>("shop/" + PictureOf(item.Category, Drawn(item.Category, item.Index)));
  }
  return sprite ? sprite : Resources::Get<Sprite>("shop/face-option-none");
}

Vec2 CreateConfiguration::PictureSize(const std::string& tab) {
  const Kind* const kind = KindOf(tab);
  return kind ? kind->Size : USUAL;
}

bool CreateConfiguration::IsDrawn(const CreateItemData& item) {
  return !KindOf(item.Category) || Drawn(item.Category, item.Index) == item.Index;
}

bool CreateConfiguration::IsUsed(const CreateItemData& item, const BodyData& body) {
  if (const Kind* const kind = KindOf(item.Category)) {
    return Drawn(item.Category, (*body.Part).*kind->Part) == Drawn(item.Category, item.Index);
  }
  if (item.Category == "make") return (*ColorOf(item.SubCategory, body) >= 0) == (item.Index > 0);
  if (item.SubCategory.empty()) return body.Part->Mole1 < 0 && body.Part->Mole2 < 0;
  return (*body.Part).*std::ranges::find(MOLES, item.SubCategory, &Mole::Name)->Part == item.Index;
}

bool CreateConfiguration::Use(const CreateItemData& item, BodyData& body) {
  if (const Kind* const kind = KindOf(item.Category)) return Set((*body.Part).*kind->Part, item.Index);
  if (item.Category == "make") {
    int32_t& color = *ColorOf(item.SubCategory, body);
    return Set(color, item.Index > 0 ? std::max(0, color) : -1);
  }
  bool changes = false;
  for (const Mole& mole : MOLES) {
    if (item.SubCategory.empty() || item.SubCategory == mole.Name) changes |= UseMole(mole, item.Index, body);
  }
  return changes;
}

std::vector<CreateConfiguration::ColorChip> CreateConfiguration::Colors(const std::string& category) {
  using Colors = AvatarConfiguration;
  const auto first = [](const auto& shades) { return shades[0]; };
  const auto third = [](const auto& shades) { return shades[2]; };
  const auto itself = [](const SimpleColor& color) { return color; };
  if (category == "face") {
    auto chips = Chips(Colors::BodySkinList, 0, first);
    std::rotate(chips.begin(), chips.begin() + 6, chips.begin() + 7);  // the seventh colour is listed first
    return chips;
  }
  if (category == "eye") return Chips(Colors::EyeList, 16, first);
  if (category == "eyeshadow") return Chips(Colors::EyeShadowList, 6, itself);
  if (category == "cheek") return Chips(Colors::CheekList, 6, itself);
  if (category == "lip") return Chips(Colors::LipList, 6, third);
  for (const char* const hairy : {"eyebrow", "hairFront", "hairBack", "beard"}) {
    if (category == hairy) return Chips(Colors::HairList, 19, first);
  }
  return {};
}

int32_t* CreateConfiguration::ColorOf(const std::string& category, const BodyData& body) {
  static const std::map<std::string, int32_t ColorData::*, std::less<>> FIELDS{
      {"face", &ColorData::Skin},      {"eyebrow", &ColorData::Eyebrow}, {"eye", &ColorData::Eye},
      {"hairFront", &ColorData::Hair}, {"hairBack", &ColorData::Hair},   {"beard", &ColorData::Beard},
      {"cheek", &ColorData::Cheek},    {"lip", &ColorData::Lip},         {"eyeshadow", &ColorData::Eyeshadow}};
  const auto field = FIELDS.find(category);
  return field == FIELDS.end() ? nullptr : &((*body.Color).*field->second);
}

int32_t* CreateConfiguration::HeightOf(const std::string& tab, const BodyData& body) {
  if (tab == "eyebrow") return &body.Position->EyebrowY;
  if (tab == "eye") return &body.Position->EyeY;
  if (tab == "nose") return &body.Position->NoseY;
  if (tab == "mouth") return &body.Position->MouthY;
  return nullptr;
}

}  // namespace Halvo
