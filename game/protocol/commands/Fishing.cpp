#include "game/protocol/commands/Fishing.h"

#include <cmath>

#include "engine/base/Format.h"
#include "engine/base/Random.h"

namespace Halvo {

std::string FishingFishData::GetFishSizeTxt(double size) const {
  if (!Unit.empty()) return Format::N2(size) + Unit;
  if (size < 100) return Format::N2(size) + "cm";
  const double centimetres = std::fmod(size, 100);
  std::string rest = Format::F(centimetres, 2);
  rest.erase(rest.find_last_not_of('0') + 1);
  if (rest.back() == '.') rest.pop_back();
  return Format::Shortest(std::round((size - centimetres) / 100)) + "m " + rest + "cm";
}

void FishingFishData::SetScaleMinMax(double min, double max) {
  if (Type != "fish") {
    _scale = 0.6f;
  } else if (max <= min) {
    _scale = 1;  // the area has fish of a single size
  } else {
    _scale = float(0.56 + 0.44 * (std::clamp(Size, min, max) - min) / (max - min));
  }
}

int FishingFishData::InvestigateCount(bool isChum) const {
  const auto [least, most] = Rarity == "rare" || Rarity == "highRare" ? std::pair(1, 3)
                             : Rarity == "superRare"                  ? std::pair(2, 3)
                             : Rarity == "ultraRare"                  ? std::pair(2, 4)
                                                                      : std::pair(1, 2);
  int count = least + int(float(most - least) * Engine::Random::Fraction());
  if (Engine::Random::Fraction() > 0.7f) count = 0;
  return isChum ? count > 2 : count;
}

int FishingFishData::GetEscapeTime() const {
  if (Rarity == "rare") return 2;
  return Rarity == "highRare" || Rarity == "superRare" || Rarity == "ultraRare" ? 1 : 4;
}

void FishingSignData::SetFishingFishData(const FishingFishData& fish, double min, double max) {
  FishingFishData::operator=(fish);
  SetScaleMinMax(min, max);
}

FishingFishSumData::FishingFishSumData(const FishingFishData& fish) : FishingFishData(fish) {
  std::swap(Size, MaxSize);
  Thumbnail.clear();
  Rewards.clear();
}

void FishingFishSumData::UpdateData(const FishingFishData& fish) {
  Count = fish.Count;
  MaxSize = std::max(MaxSize, fish.Size);
  Size = std::max(Size, fish.Size);
  IsKingSize |= fish.IsKingSize;
  IsOverSize |= fish.IsOverSize;
  ++Sum;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::FishingSignsGetData)
COMPILE_RECORD(Halvo::FishingFishData)
