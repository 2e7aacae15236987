// Gallery page with the controls that show the player: gauges, portrait and avatars.
#include "engine/async/Loop.h"
#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"
#include "game/gallery/People.h"
#include "game/gallery/ToolkitPage.h"
#include "game/ui/windows/SkinUIFactory.h"
#include "game/ui/windows/YRStatusBar.h"
#include "game/ui/windows/YRUIAvatarView.h"

namespace Gallery {

class Myself final : public BaseUIComponent {
 public:
  void OnStart() override;

 private:
  void ShowGauges();
  void ShowThumbnail();
  void ShowAvatars();
};

void Myself::OnStart() {
  UseLocalContent();
  ShowGauges();
  ShowThumbnail();
  ShowAvatars();
}

void Myself::ShowGauges() {
  auto& card = AddPanel(*this, "げんきと レベル", {0, 0, 256, 132});
  auto& level = Put(card, FromLayout<YRStatusBar>("ui/StatusBar"), -24, -44);
  level.IconImage().SetImage(ResourceLoader::LoadSprite("coin"));
  level.SetValueTextMessage("340 / 500").SetProgress(340, 500);
  float y = -92;
  for (const bool endless : {false, true}) {
    auto& stamina = Put(card, FromLayout<YRStaminaBar>("ui/StaminaBar"), endless ? -24 : -144, y);
    StaminaData data;
    data.Value = 12, data.Max = 30, data.RecoveryTimeSec = 154;
    if (endless) {
      data.UnlimitedStamina = std::make_shared<UnlimitedStaminaData>();
      data.UnlimitedStamina->IsActive = true;
      data.UnlimitedStamina->Expire = double(Time::ToMilliseconds(VeskClock::UtcNow())) + 5.4e6;
    }
    stamina.SetUnlimitedStaminaEffectSortingOrder(ProjectScene::GlobalUI(), 0);
    stamina.UpdateData(data);
  }
}

void Myself::ShowThumbnail() {
  auto& card = AddPanel(*this, "しゃしん", {0, -140, 256, 112});
  float x = 60;
  for (const char* const picture : {"", "garden/lamb"}) {
    auto& thumbnail = Put(card, FromLayout<SelfUserThumbnail>("ui/SelfUserThumbnail").Initialize(80), x, -62);
    if (*picture) thumbnail.OnLoadUserThumbnail(Resources::Get<Sprite>(picture));
    x += 120;
  }
}

void Myself::ShowAvatars() {
  auto& card = AddPanel(*this, "はなす", {264, 0, 260, 252});
  const auto show = [&](const char* code, float x, const char* name, const char* words,
                        std::vector<std::string> wears = {}) {
    auto& view = Put(card, FromLayout<YRUIAvatarView>("ui/Avatar"), x, -110);
    view.Host().SetScale({0.65f, 0.65f});
    view.Initialize(5, true, name);
    auto looks = MakeAvatarData(code);
    looks->Body->Item = std::move(wears);
    return [](YRUIAvatarView& avatar, std::shared_ptr<AvatarData> looks, std::string says) -> Task<> {
      co_await avatar.SetAvatar(std::move(looks));
      if (!says.empty()) avatar.Talk(says, "normal_l", 3000);
    }(view, std::move(looks), words);
  };
  Start(*this, show("mei", 30, "めい", "", {"cloth_other_top-stripes_standard", "cloth_other_pants-jeans_standard"}));
  Start(*this, show("emily", 140, "エミリー", "かぶを うえよう！"));
}

REGISTER_COMPONENT(Myself);

}  // namespace Gallery
