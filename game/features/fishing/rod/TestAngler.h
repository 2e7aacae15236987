#pragma once
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/features/fishing/water/TestPond.h"

namespace Halvo {

/// For tests and benchmarks: provides all skeletons and avatar data for a player during its lifetime.
class TestAngler {
 public:
  const std::shared_ptr<AvatarData> Player = std::make_shared<AvatarData>();

  TestAngler() {
    AvatarCreator::SetLoader(&_sheets);
    YRSkel::SetContentLoader(_skels);
    Player->Code = "me";
    Player->Body = std::make_shared<BodyData>();
    Player->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*Player);
  }
  ~TestAngler() { AvatarCreator::SetLoader(nullptr); }

 private:
  FolderAvatarLoader _sheets;
  HostSkelLoader _skels;
};

}  // namespace Halvo
