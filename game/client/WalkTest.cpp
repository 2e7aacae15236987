// A quarter of an hour from the first start on, as new players have it. Each test is a row of it: what they do, and what
// is true afterwards. They follow each other.
#include "game/client/WalkTest.h"

namespace Halvo {
namespace {

TEST_F(Walk, At0_00_TheFirstStart) {
  See("データのダウンロード");  // it is above 1 MB
  Touch("うけとる");
  Touch("とばす");  // the prologue
  Touch("startButton");
  Touch("同意して はじめる");
  See("トブを つくる");
}

TEST_F(Walk, At0_40_AnAvatar) {
  Touch("トブを つくる");
  Touch("avatar2");
  Touch("つぎへ");
  Touch("nicknameInputText");
  Type("かぶこ");
  Touch("つぎへ");
  Touch("これで はじめる");
  Touch("スキップ");  // the film with もくじい
  Touch("Faq/closeButton");
  AwaitGarden();
  EXPECT_EQ(Read("chipBar"), "550");
}

TEST_F(Walk, At1_30_TheFirstHarvest) {
  Touch("gardenmenu_menu"), Touch("gardenmenu_plant");
  Touch("Faq/closeButton");  // whoever plants for the first time is told how
  Touch("作物"), Touch("plant_vegetable_carrot");
  Touch("9_4"), Touch("10_4"), Touch("10_5"), Touch("decideButton");
  Touch("gardenmenu_menu"), Touch("gardenmenu_plant"), Touch("plant_vegetable_turnip");
  Touch("8_6"), Touch("9_6"), Touch("10_6"), Touch("decideButton");
  AwaitGarden();
  AwaitText("chipBar", "499");  // 3 for 12, 3 for 5

  Touch("gardenmenu_menu"), Touch("gardenmenu_water"), Touch("Faq/closeButton");
  Touch("9_4"), Touch("10_4"), Touch("10_5");
  EXPECT_EQ(Read("selectedItemCount"), "3");
  Touch("decideButton");
  AwaitText("chipBar", "549");  // the first step of the story is done

  Touch("8_6"), Touch("Faq/closeButton");  // ripe by now
  Touch("9_6"), Touch("10_6"), Touch("decideButton");
  See("Apprise/forceStepButton");  // so is the second one: the notices open by themselves
  EXPECT_EQ(GrowsAt("8_6") + GrowsAt("9_6") + GrowsAt("10_6"), "");
  EXPECT_EQ(GrowsAt("10_5"), "plant_vegetable_carrot");
}

}  // namespace
}  // namespace Halvo
