#include "game/gallery/Showroom.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/gallery/ToolkitPage.h"
#include "game/ui/toolkit/YRJellyButton.h"

namespace Gallery {
namespace {

const char* const LONG = "とても とても ながい なまえの ボタンです";

enum State { Normal, Pressed, Disabled, Selected, Long, Tiny, STATES };

struct Look {
  std::string Title;
  Vec2 Size;
};
using Maker = InteractiveUIComponent& (*)(const Look& look);

InteractiveUIComponent& Thick(const Look& look, std::string_view color) {
  return Factory().CreateThickButton(look.Title, look.Size.x, look.Size.y, color, 11);
}

void SetState(InteractiveUIComponent& button, State state) {
  if (state == Disabled) button.Disable();
  if (state == Pressed) button.OnDown(Pointer());
  if (state != Selected) return;
  if (auto* one = dynamic_cast<YRBaseButton*>(&button)) one->Select();
  if (auto* one = dynamic_cast<YRSimpleButton*>(&button)) one->Select();
}

const std::pair<const char*, Maker> ROWS[]{
    {"きめる", [](const Look& look) -> InteractiveUIComponent& { return Thick(look, "green"); }},
    {"やめる", [](const Look& look) -> InteractiveUIComponent& { return Thick(look, "pink"); }},
    {"ゼリー", [](const Look& look) -> InteractiveUIComponent& { return Thick(look, "yellow"); }},
    {"き", [](const Look& look) -> InteractiveUIComponent& { return Thick(look, "wood"); }},
    {"すける", [](const Look& look) -> InteractiveUIComponent& { return Thick(look, "transparent"); }},
    {"きりかえ",
     [](const Look& look) -> InteractiveUIComponent& {
       auto& button = FromLayout<YRToggleThickButton>("ui/ToggleButton");
       button.SetSize(look.Size.x, look.Size.y);
       return button.SetText(look.Title).SetFontSize(11);
     }},
    {"スタイル",
     [](const Look& look) -> InteractiveUIComponent& {
       auto& button = FromLayout<YRButton>("ui/StyledButton");
       button.Initialize(UIStyleFactory::CreateGreenRoundRectButtonStyle(look.Size.x, look.Size.y));
       YRText& text = Factory().CreateText(look.Size.x - 8, look.Size.y - 8, 11, BOLD, 0xFFFFFF, 1, 1);
       text.SetText("<b>" + look.Title + "</b>").SetAlignment(TextAnchor::Middle).ApplyResizeTextForBestFit();
       Put(*button.Host().Find("outline")->Get<YRImage>(), text, 4, -2);  // the part that sinks when pressed
       return button;
     }},
    {"ぷるぷる",
     [](const Look& look) -> InteractiveUIComponent& {
       auto& button = FromLayout<YRJellyButton>("ui/StyledJellyButton");
       auto style = std::make_shared<JellyButtonStyle>();
       style->Width = look.Size.x;
       style->Height = look.Size.y;
       style->FontSize = 11;
       style->OutlineSize = 2;
       return button.Initialize(std::move(style)).SetText(look.Title);
     }},
};

}  // namespace

void ButtonShow::OnStart() {
  constexpr float FIRST = 56, COLUMN = 70, ROW = 28;
  const char* const heads[STATES]{"ふつう", "おす", "おやすみ", "えらぶ", "ながい", "ちいさい"};
  for (int state = 0; state < STATES; ++state) {
    const float width = state == Tiny ? 32 : COLUMN - 6;
    AddText(*this, heads[state], {FIRST + COLUMN * float(state), -4, width, 12}, 9, TextAnchor::Middle);
  }
  float y = -18;
  for (auto& [name, make] : ROWS) {
    AddText(*this, name, {8, y, FIRST - 10, 24});
    for (int state = 0; state < STATES; ++state) {
      const Look look{state == Long ? LONG : "うえる", state == Tiny ? Vec2{26, 16} : Vec2{COLUMN - 6, 24}};
      InteractiveUIComponent& button = make(look);
      Put(*this, button, FIRST + COLUMN * float(state), y);
      SetState(button, State(state));
    }
    y -= ROW;
  }

  // Buttons with special shapes, each also disabled.
  const float x = FIRST + COLUMN * 5 + 38;
  AddText(*this, "ほか", {x, -4, 74, 12}, 9, TextAnchor::Middle);
  for (const bool on : {true, false}) {
    const float side = x + (on ? 0.f : 40.f);
    const auto show = [&](InteractiveUIComponent& button, float top) {
      Put(*this, button, side, top);
      if (!on) button.Disable();
    };
    auto& check = FromLayout<YRCheckBox>("ui/CheckBox");
    if (on) check.Select();
    show(check, -22);
    show(Factory().CreateCircleButton(34).SetText("♪").SetFontSize(14), -54);
    auto& plain = Factory().CreateButton(34, 34, 0xF3E9D2, 1);
    show(plain.SetText("え").SetFontSize(14), -98);
    auto& painted = FromLayout<YRWoodButton>("ui/PaintedButton");
    painted.SetSize(34, 30);
    show(painted.SetText("き").SetFontSize(12), -184);
    auto& picture = FromLayout<YRImageButton>("ui/ImageButton");
    picture.Initialize(
        UIStyleFactory::CreateImageButtonStyle(34, 34, 0xFFFFFF, 1, 0xC4C4C4, 1, {10, -10}, {16, 16}, "", false));
    picture.SetImage(ResourceLoader::LoadSprite("round-plant")).SetImageType(Fill::Simple);
    show(picture, -140);
    if (on) continue;
    picture.ApplyLock();
    picture.Lock();
  }
}

// ---- windows, texts, pictures and lists

void WindowShow::OnStart() {
  ShowTexts();
  ShowPictures();
  ShowWindows();
  ShowList();
  ShowMovers();
}

void WindowShow::ShowTexts() {
  auto& card = AddPanel(*this, "もじ", {0, 0, 168, 122});
  AddText(card, "ほかの じ", {8, -18, 76, 14}, 12).SetFontFamily("Arial");
  auto& white = AddText(card, "ふちどり", {88, -18, 72, 14}, 12, TextAnchor::Middle);
  white.SetColor(0xFFFFFF).SetOutline(0x3F9C7C, 1, 1);
  AddText(card, "<size=40>いじわる</size>な なまえ", {8, -34, 152, 14}).SupportRichText(false);
  AddText(card, "", {8, -50, 152, 14});
  AddText(card, "ながい ことばは はこに おさまるまで ちいさくなって、となりの ものには かさなりません。",
          {8, -50, 152, 26}, 12);
  AddText(card, "<b>ふとく</b> <color=#EC5E5B>あかく</color>&と、\nつぎの ぎょう", {8, -80, 100, 28}, 11);
  AddText(card, "かたむく", {112, -84, 48, 14}, 11, TextAnchor::Middle).Rotate(12);
}

void WindowShow::ShowPictures() {
  auto& card = AddPanel(*this, "え", {0, -130, 168, 122});
  const auto picture = [&](float x, float y) -> YRImage& {
    auto& image = Factory().CreateImage(44, 44, 0xFFFFFF, 1);
    image.SetImage(Resources::Get<Sprite>("garden/fish")).PreserveAspect(true);
    return Put(card, image, x, y);
  };
  picture(10, -20);
  picture(62, -20).EnableHorizontalFlip().Rotate(20);
  picture(114, -20).SetShadow({0.3f, 0.2f, 0.1f, 0.4f}, {3, -3});
  picture(10, -70).ShowOutline(0xFFDF5C, 50, 50);
  auto& window = Put(card, Factory().CreateImage(44, 44, 0x9AD6C4, 1), 62, -70);
  window.SetImage(ResourceLoader::LoadSprite("Circle")).ApplyMask();
  auto& inside = Factory().CreateImage(60, 60, 0xFFFFFF, 1);
  inside.SetImage(Resources::Get<Sprite>("garden/tulip-4")).PreserveAspect(true);
  Put(window, inside, -8, -6);
  picture(114, -70).SetImage(ResourceLoader::LoadSprite("there is none"));
  AddText(card, "えが ないときは\nなにも みえない", {112, -80, 50, 24}, 8, TextAnchor::Middle);
}

void WindowShow::ShowWindows() {
  const auto show = [this](YRWindow& window, std::string title, float y) -> YRWindow& {
    window.SetSize(170, 122);
    window.SetTitle(std::move(title));
    window.Initialize();
    return Put(*this, window, 178, y);
  };
  auto& wood = show(Factory().CreateWindowWood(), "きの まど", 0);
  auto& cloth = show(Factory().CreateWindowCloth(), "ぬのの まどの とても ながい だいめい", -130);
  wood.OnCloseAction = [&wood] { wood.ShowBackButton(); };
  wood.OnBackAction = [&wood] { wood.HideBackButton(); };
  cloth.ShowBackButton();
  auto& row = Put(wood, Factory().CreateHorizontalLayout(YRAlignment::Middle, true, false), 16, -54);
  row.SetPadding({.Paddings = {6}});
  for (const char* name : {"coin", "gem", "heart"}) {
    auto& image = Factory().CreateImage(30, 30, 0xFFFFFF, 1);
    image.SetImage(ResourceLoader::LoadSprite(name)).PreserveAspect(true);
    row.Add(image);
  }
  Put(cloth, Factory().CreateThickButton("はい", 64, 28, "green", 12), 17, -68);
  Put(cloth, Factory().CreateThickButton("いいえ", 64, 28, "pink", 12), 89, -68);
}

void WindowShow::ShowList() {
  auto& card = AddPanel(*this, "リスト", {358, 0, 166, 122});
  auto& scroll = Put(card, Factory().CreateScroll(150, 98, 6, "vertical"), 8, -18);
  auto& column = Factory().CreateVerticalLayout(YRAlignment::Left, false, false);
  column.SetPadding({.Paddings = {4}});
  for (int i = 1; i <= 20; ++i) {
    auto& line = Factory().CreateButton(138, 24, i % 2 ? 0xF3E9D2 : 0xF6F2E8, 1);
    line.SetText(std::to_string(i) + " ばんめ").SetFontSize(11);
    column.Add(line);
  }
  column.Refresh();
  scroll.SetContent(column);
  scroll.SetViewportSize(column.Width(), column.Height(), true);
}

void WindowShow::ShowMovers() {
  auto& card = AddPanel(*this, "うごく もの", {358, -130, 166, 122});
  auto& picture = Put(card, Factory().CreateElasticImage(30, 30, 0xFFFFFF, 1), 10, -20);
  picture.SetImage(ResourceLoader::LoadSprite("heart"));
  auto& words = Put(card, Factory().CreateElasticText(60, 16, 12, BOLD, 0xEC5E5B, 1, 1), 46, -27);
  words.SetText("どきどき");
  auto& button = Put(card, Factory().CreateCircleButton(34), 122, -18);
  button.SetText("♪").SetFontSize(14);
  button.OnClick([&picture, &words] {
    const bool away = picture.X() > 40;
    picture.MoveX(away ? 10 : 84, {}, 0.4f, Ease::OutBack);
    away ? words.ShowGradually(1) : words.HideGradually();
  });
  auto& fish = Put(card, Factory().CreateSkel("fish", 1.6f, 0, 0, false), 0, -28);
  if (!fish.AnimationList.empty()) fish.SetAnimation(fish.AnimationList.front(), true);
}

// ---- layouts

namespace {

BaseUIComponent& Chip(std::string_view icon, float width = 20, float height = 20) {
  auto& chip = Factory().CreateImage(width, height, 0xFFFFFF, 1);
  chip.SetImage(ResourceLoader::LoadSprite(icon)).PreserveAspect(true);
  return chip;
}

/// Shows the area that a layout covers.
void Frame(const BaseUIComponent& card, BaseUIComponent& layout, float x, float y) {
  auto& ground = Factory().CreateImage(layout.Width(), layout.Height(), 0xF3E9D2, 1);
  ground.SetImage(ResourceLoader::LoadSprite("row")).SetImageType(Fill::Sliced);
  Put(card, ground, x, y);
  Put(card, layout, x, y);
}

}  // namespace

void LayoutShow::OnStart() {
  ShowCorners();
  ShowCells();
  ShowLines();
}

void LayoutShow::ShowCorners() {
  auto& card = AddPanel(*this, "９つの ばしょ", {0, 0, 256, 122});
  auto& layout = Factory().CreateBaseComponent(0, 0).Host().Add<YRAnchorLayout>();
  auto style = std::make_shared<AnchorLayoutStyle>();
  style->Width = 236;
  style->Height = 94;
  style->TopRightDirectionAlign = style->BottomCenterDirectionAlign = YRDirectionAlignment::Vertical;
  layout.Initialize(std::move(style));
  for (int i = 0; i < 2; ++i) {
    layout.AddTopLeft(Chip("coin"));
    layout.AddMiddleLeft(Chip("gem"));
    layout.AddBottomLeft(Chip("heart"));
    layout.AddTopCenter(Chip("coin"));
    layout.AddMiddleCenter(Chip("gem"));
    layout.AddBottomCenter(Chip("heart", 14, 14));
    layout.AddTopRight(Chip("coin", 16, 16));
    layout.AddMiddleRight(Chip("gem"));
    layout.AddBottomRight(Chip("heart"));
  }
  layout.Refresh();
  Frame(card, layout, 10, -20);
}

void LayoutShow::ShowCells() {
  auto& card = AddPanel(*this, "ますめ", {0, -130, 256, 122});
  auto& cells =
      Factory().CreateAutoLayoutContainer({28, 28}, std::make_shared<Margins>(Margins{5, 5, 5, 5}), {4, 4}, 140);
  for (int i = 0; i < 7; ++i) cells.AddChild(Chip("coin", 24, 24));
  cells.Refresh();
  Frame(card, cells, 10, -20);
  auto& grid = Factory().CreateGridLayout(3, 28, 28);
  for (int i = 0; i < 8; ++i) grid.Add(Chip("gem", 24, 24));
  grid.Refresh();
  Frame(card, grid, 160, -20);
}

void LayoutShow::ShowLines() {
  auto& card = AddPanel(*this, "ならぶ", {264, 0, 260, 252});
  float y = -20;
  for (const bool reverse : {false, true}) {
    auto& row = Factory().CreateHorizontalLayout(YRAlignment::Middle, false, reverse);
    row.SetPadding({.Left = 4, .Right = 4, .Top = 4, .Bottom = 4, .Paddings = {8, 30, 8}});
    row.SetHeight(42);
    for (const char* icon : {"coin", "gem", "heart", "stamina"}) row.Add(Chip(icon, 28, 28));
    row.AddBottom(Chip("icon-star", 16, 16));
    row.Refresh();
    Frame(card, row, 10, y);
    y -= row.Height() + 8;
  }
  float x = 10;
  for (const bool reverse : {false, true}) {
    auto& column = Factory().CreateVerticalLayout(YRAlignment::Center, false, reverse);
    column.SetPadding({.Left = 4, .Right = 4, .Top = 4, .Bottom = 4, .Paddings = {3}});
    column.Add(Factory().CreateThickButton("はい", 106, 28, "green", 12));
    column.Add(Chip("coin", 22, 22));
    column.AddLeft(Chip("gem", 22, 22));
    column.AddRight(Chip("heart", 22, 22));
    column.Refresh();
    Frame(card, column, x, y);
    x += column.Width() + 10;
  }
}

REGISTER_COMPONENT(ButtonShow);
REGISTER_COMPONENT(WindowShow);
REGISTER_COMPONENT(LayoutShow);

}  // namespace Gallery
