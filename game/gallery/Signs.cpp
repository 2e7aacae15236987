// Gallery pages with arrows, badges, balloons and dialogs.
#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Canvas.h"
#include "game/core/names/Constant.h"
#include "game/gallery/ToolkitPage.h"
#include "game/ui/toolkit/MenuBalloons.h"
#include "game/ui/toolkit/SmallViews.h"
#include "game/ui/toolkit/YRTextLink.h"
#include "game/ui/windows/TutorialHelper.h"

namespace Gallery {

class Signs final : public BaseUIComponent {
 public:
  void OnStart() override;

 private:
  void ShowBalloons();
  void ShowBadges();
  void ShowArrows();
  void ShowButtons();
  void ShowThumbnails();
  void Ask();
};

void Signs::OnStart() {
  ShowBalloons();
  ShowBadges();
  ShowArrows();
  ShowButtons();
  ShowThumbnails();
}

void Signs::ShowBalloons() {
  auto& card = AddPanel(*this, "せつめい", {0, 0, 256, 156});
  struct Case {
    const char *direction, *words;
    Vec2 place;
    bool locked;
  };
  for (const auto& [direction, words, place, locked] :
       {Case{"right", "はじめての にわづくりを\nクリアで あくよ", {10, -44}, true},
        Case{"left", "ひだりの ボタンを みてね", {246, -92}, false}, Case{"up", "うえだよ", {40, -152}, false}}) {
    auto& balloon = Put(card, Factory().CreateBalloon(), place.x, place.y);
    balloon.Initialize(direction);
    balloon.SetText(words);
    balloon.SetLockIcon(locked);
    balloon.ShowUIMotion();
  }
}

void Signs::ShowBadges() {
  auto& card = AddPanel(*this, "おしらせ", {264, 0, 260, 74});
  float x = 16;
  const auto icon = [&](const char* name) -> BaseUIComponent& {
    auto& image = Put(card, Factory().CreateImage(42, 42, 0xFFFFFF, 1), x, -22);
    image.SetImage(ResourceLoader::LoadSprite(name)).PreserveAspect(true);
    x += 48;
    return image;
  };
  for (const auto set :
       {&NotificationBalloon::SetNewIcon, &NotificationBalloon::SetNewWorkIcon, &NotificationBalloon::SetArrivalIcon}) {
    auto& badge = Put(icon("round-bag"), FromLayout<NotificationBalloon>("ui/NotificationBalloon"), 24, 6);
    (badge.*set)();
    badge.ShowUIMotion();
  }
  x += 10;
  auto& offer = Put(icon("round-shop"), FromLayout<MenuIconTargetBalloon>("ui/MenuIconTargetBalloon"), 50, -29);
  offer.UpdateBalloon("sale");
  offer.CountText().SetText("のこり 2:30");
  offer.ShowUIMotion();
}

void Signs::ShowArrows() {
  auto& card = AddPanel(*this, "ここ！", {264, -82, 260, 74});
  float x = 40;
  for (const char* direction : {"up", "down", "left", "right"}) {
    auto& arrow = Put(card, Factory().CreateArrow(), x, -42);
    arrow.Initialize(direction);
    arrow.ShowUIMotion();
    x += 60;
  }
}

void Signs::ShowButtons() {
  auto& card = AddPanel(*this, "うごく ボタン", {0, -164, 256, 88});
  float x = 16;
  for (const char* key : {"gardenmenu_plant", "gardenmenu_water", "menu_bag"}) {
    auto& button = Put(card, Factory().CreateRichButton(*UIStyleFactory::CreateWoodCircleButtonStyle(54)), x, -14);
    button.SetImageColor(0xFFFFFF, 0);
    button.SetFrontSkel(&Factory().CreateSkel(key, 1, 0, 0, false));
    button.Show();
    x += 60;
  }
  auto& link = Put(card, FromLayout<YRTextLink>("ui/Link"), 192, -40);
  link.SetText("きいてみる").SetSize(60, 18);
  link.HitArea->OnClick({*this, [this] { Ask(); }});
}

void Signs::Ask() {
  Node& sheet = Node::Create("question", &Host());  // in front of the skeletons
  sheet.Rectangle().SetPosition({-22, 43});
  auto& place = sheet.Add<Canvas>();
  place.SortingLayer = SortingLayerDefine::FrontUI;
  auto& view = sheet.Add<ConfirmView>();
  view.Initialize();
  view.UpdateDescription("おべんとうを もって いく？", 28, -90);
  view.SetSubmitButton("はい");
  view.SetCancelButton("いいえ");
  view.OnSubmitAction = view.OnCancelAction = [&view] { view.Host().Destroy(); };
}

void Signs::ShowThumbnails() {
  auto& card = AddPanel(*this, "もちもの", {264, -164, 260, 88});
  float x = 12;
  const auto thumbnail = [&](const char* picture) -> ItemThumbnail& {
    auto& item = Put(card, Factory().CreateItemThumbnail(54, 46, true), x, -24);
    if (picture) item.SetImage(Resources::Get<Sprite>(picture));
    x += 61;
    return item;
  };
  thumbnail("garden/tulip-4").SetValueText(12);
  auto& chosen = thumbnail("garden/tomato-4");
  chosen.Select();
  chosen.SetFavorite(true);
  auto& limited = thumbnail("garden/lantern");
  limited.ShowLimitedRibbon();
  limited.SetDisableColor();
  thumbnail(nullptr);
}

/// Gallery page with the signs for new players.
class Lessons final : public BaseUIComponent {
 public:
  void OnStart() override {
    TutorialHelper& helper = TutorialHelper::Instance();
    Put(AddPanel(*this, "タップ", {0, 0, 168, 122}), helper.Tap("left", -32, 56), 84, -74);
    Put(AddPanel(*this, "なぞる", {178, 0, 168, 122}), helper.Tracing("left", -20, 80), 76, -86);
    Put(AddPanel(*this, "すこし なぞる", {356, 0, 168, 122}), helper.TracingS(), 76, -84);
    auto& card = AddPanel(*this, "ここを みてね", {0, -130, 250, 122});
    Put(card, helper.LabelArrow("reward", "left", 0, 54), 64, -84);
    Put(card, helper.LabelArrow("stamina", "right", 0, 54), 184, -84);
    auto& todo = AddPanel(*this, "やること", {258, -130, 266, 122});
    float y = -20;
    for (const char* type : {"till", "soil", "water", "help"}) {
      Put(todo, helper.Label(type), 5, y);
      y -= 25;
    }
  }
};

REGISTER_COMPONENT(Signs);
REGISTER_COMPONENT(Lessons);

}  // namespace Gallery
