#pragma once
#include "game/core/records/SharedData.h"
#include "game/core/services/ITextureLoader.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// What several tools of a garden show: pictures of items, and how long plants take.
class AreaUIUtility {
 public:
  /// The item's large picture, or else the small one. Whoever keeps the flow ends it when another item comes.
  static Task<> ShowThumbnail(Ref<YRImage> image, std::shared_ptr<BaseItemData> item, Ref<ITextureLoader> loader);

  /// "1時間30分", "1.5日"
  static std::string GetGrowTime(int64_t seconds);
  /// "あと05分03秒", or that it can be harvested.
  static std::string GetRestTime(Ticks left);
};

}  // namespace Halvo
