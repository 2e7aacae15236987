#pragma once
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/features/fishing/water/Pond.h"
#include "game/ui/toolkit/UITest.h"

namespace Halvo {

/// A test with a player who can be dressed, and with all skeletons.
class AnglerTest : public ControlTest {
 protected:
  void SetUp() override {
    ControlTest::SetUp();
    if (IsSkipped()) return;
    AvatarCreator::SetLoader(&_sheets);
    YRSkel::SetContentLoader(_skels);
    player->Code = "me";
    player->Body = std::make_shared<BodyData>();
    player->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*player);
  }
  ~AnglerTest() override { AvatarCreator::SetLoader(nullptr); }

  const std::shared_ptr<AvatarData> player = std::make_shared<AvatarData>();

 private:
  FolderAvatarLoader _sheets;
  HostSkels _skels;
};

}  // namespace Halvo
