#include "sandbox/Tables.h"

#include "engine/base/Strings.h"

namespace Sandbox {
namespace {

constexpr std::pair<const char*, const char*> FILES[] = {
#include "Tables.inc"
};

std::string_view WordOf(std::string_view code, size_t place) {
  const auto words = Strings::Split(code, '_');
  return place < words.size() ? words[place] : std::string_view();
}

}  // namespace

void ReadTables(const std::function<void(std::string_view name, const Json& file)>& read) {
  for (auto& [file, text] : FILES) {
    std::string fault;
    const JsonRef json = Json::Parse(text, &fault);
    if (!json) throw std::runtime_error(std::string(file) + ": " + fault);
    try {
      read(file, *json);
    } catch (const JsonError& e) {
      throw std::runtime_error(std::string(file) + ": " + e.what());
    }
  }
}

std::string_view TypeOf(std::string_view code) { return WordOf(code, 0); }
std::string_view CategoryOf(std::string_view code) {
  const std::string_view type = TypeOf(code);
  return type == "soil" || type == "cooking" ? type : WordOf(code, 1);
}
std::string_view RewardType(std::string_view code) {
  constexpr std::string_view THEMSELVES[]{"cloth", "faceparts", "furniture", "skinset", "itemset"};
  const std::string_view type = TypeOf(code);
  if (type == "soil") return "furniture";
  const bool isMoney = type == code;
  return isMoney || std::ranges::find(THEMSELVES, type) != std::end(THEMSELVES) ? type : "item";
}
bool IsInCategory(std::string_view code, std::string_view category) {
  if (category == CategoryOf(code)) return true;
  constexpr std::string_view WORN_ON_THE_BODY[]{"cloth_other_top", "cloth_other_pants", "cloth_other_skirt"};
  return category == "body" && std::ranges::any_of(WORN_ON_THE_BODY, [&](auto kind) { return code.starts_with(kind); });
}

std::vector<FurnitureRow::Cell> FurnitureRow::Cells(Coordinate at, Direction direction) const {
  std::vector<Cell> cells;
  for (int32_t i = 0; i < Width; ++i) {
    for (int32_t j = 0; j < Depth; ++j) {
      const auto [x, y] = direction == Direction::FrontLeft    ? std::pair(i, j)
                          : direction == Direction::FrontRight ? std::pair(j, -i)
                          : direction == Direction::BackRight  ? std::pair(-i, -j)
                                                               : std::pair(-j, i);
      const bool walk = Walk || std::ranges::find(WalkCells, Coordinate(i, j).ToString2D()) != WalkCells.end();
      cells.push_back({Coordinate(at.X + x, at.Y + y, at.Z), walk});
    }
  }
  return cells;
}

const Tables& Tables::Get() { return ReadTables<Tables>(); }

const FurnitureRow* Tables::FindFurniture(std::string_view code) const {
  const FurnitureRow* const row = Find(Furniture, code);
  return row ? row : Find(Scenery, code);
}

const ThingRow* Tables::Find(std::string_view code) const {
  const std::string_view type = TypeOf(code);
  if (type == "furniture") return FindFurniture(code);
  if (type == "cloth" || type == "faceparts") return Find(Clothes, code);
  if (type == "soil") return Find(Soils, code);
  if (type == "plant") return Find(Plants, code);
  if (type == "skinset") return Find(Frames, code);
  if (type == "itemset") return Find(Sets, code);
  const ItemRow* const item = Find(Items, code);
  return item ? item : Find(Money, code);
}

void Name(BaseItemData& item, std::string_view code) {
  item.Code = code;
  item.Type = TypeOf(code);
  if (const ThingRow* const thing = Tables::Get().Find(code)) {
    item.Name = thing->Name;
    item.RawDescription = thing->Description;
  }
  const SetRow* const set = Tables::Find(Tables::Get().Sets, code);
  for (auto& [part, count] : set ? set->Gives : Amounts()) {
    auto& piece = *item.ItemSetList.emplace_back(std::make_shared<ItemSetData>());
    piece.Code = part;
    piece.Value = count;
  }
}

}  // namespace Sandbox
