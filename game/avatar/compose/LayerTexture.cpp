#include "game/avatar/compose/LayerTexture.h"

namespace Halvo {

static constexpr std::string_view SIT = "-sit";

void LayerTexture::Add(List& list, TextureInformation part) {
  const std::string& name = part.Coord.Name;
  if (const size_t sit = name.find(SIT); sit != std::string::npos) {
    HasSitFlag = true;
    list.sits.insert(part.Name + "_" + name.substr(0, sit));
  }
  HasFrontReverseLayer |= part.HasFrontReverseLayer;
  HasBackReverseLayer |= part.HasBackReverseLayer;
  HasRemoveHandsItems |= part.RemoveHandsItems;
  list.parts.push_back(std::move(part));
}

void LayerTexture::AddTimelineLayerList(const std::string& label, int32_t frame, TextureInformation part) {
  const std::string& key = label.empty() ? "blink" : label;
  LayerTexture& bucket = _frameDic[key][frame];
  bucket.Label = key;
  bucket.FrameNum = frame;
  bucket.AddBaseLayerList(std::move(part));
}

LayerTexture::Parts LayerTexture::Select(const List& list, bool isSit, bool isReverse, bool removeHandsItems) {
  const auto belongs = [&](const TextureInformation& part) {
    const std::string& name = part.Coord.Name;
    const bool forReverse = name.starts_with('r'), forSitting = name.find(SIT) != std::string::npos;
    if (removeHandsItems && part.RemoveHandsItems) return false;
    if (isReverse) {
      // Sheets with parts for the mirrored view have them all, so the normal parts are left out.
      if (part.HasFrontReverseLayer && name.starts_with('f')) return false;
      if (part.HasBackReverseLayer && name.starts_with('b')) return false;
    } else if (forReverse) {
      return false;
    }
    if (!isSit) return !forSitting;
    if (!list.sits.empty() && list.sits.contains(part.Name + "_" + name)) return false;
    return forSitting || !(isReverse && forReverse);
  };
  Parts parts;
  for (const auto& part : list.parts) {
    if (belongs(part)) parts.push_back(&part);
  }
  return parts;
}

}  // namespace Halvo
