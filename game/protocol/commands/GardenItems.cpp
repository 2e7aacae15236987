#include "game/protocol/commands/GardenItems.h"

#include "game/core/services/StringUtility.h"

namespace Halvo {

std::string GardeningItemData::ToString() const {
  const auto quoted = [](const std::string& text) { return "\"" + text + "\""; };
  std::vector<std::string> parts;
  if (!Code.empty()) parts.push_back(StringUtility::join("\"code\":", quoted(Code)));
  if (Price) {
    parts.push_back(StringUtility::join("\"price\":{\"coin\":", Price->Coin, ",\"tesselCoin\":", Price->TesselCoin,
                                        ",\"originalPrice\":", Price->OriginalPrice, "}"));
  }
  if (!Flags.empty()) {
    std::string flags;
    for (auto& flag : Flags) flags += (flags.empty() ? "" : ",") + quoted(flag);
    parts.push_back("\"flags\":[" + flags + "]");
  }
  if (!Name.empty()) parts.push_back(StringUtility::join("\"name\":", quoted(Name)));
  if (Plant)
    parts.push_back(StringUtility::join("\"plant\":{\"time\":{\"grow\":", Plant->Time ? Plant->Time->Grow : 0, "}}"));
  if (IsLocked) parts.push_back("\"isLocked\":\"True\"");
  std::string text = "{";
  for (auto& part : parts) text += (text.size() > 1 ? "," : "") + part;
  return text + "}";
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::ItemListGardenItemData)
