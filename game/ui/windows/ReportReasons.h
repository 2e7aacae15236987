#pragma once
#include "game/ui/toolkit/YRPulldown.h"

namespace Halvo {

/// Reasons for reporting a player or a post. The server identifies them by their index.
struct ReportReasons {
  static constexpr std::string_view NONE = "0";  // key of the first entry, which asks to choose a reason

  static void FillPulldown(YRPulldown& pulldown) {
    constexpr std::array REASONS{"1つ選択してください",
                                 "出会い",
                                 "個人情報",
                                 "自殺・殺人",
                                 "法令違反",
                                 "卑猥",
                                 "商用利用",
                                 "誹謗中傷",
                                 "その他"};
    OrderedMap<std::string> reasons;
    for (size_t i = 0; i < REASONS.size(); ++i) reasons[std::to_string(i)] = REASONS[i];
    pulldown.SetContents(reasons, std::string(NONE));
  }
};

}  // namespace Halvo
