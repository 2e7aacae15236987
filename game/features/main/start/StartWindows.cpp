#include "game/features/main/start/StartWindows.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ResourceLoader.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {
namespace {

// Sprites of windows: WOOD has a sheet of paper for texts in its middle.
constexpr std::string_view WOOD = "window-wood", CLOTH = "window-cloth";

UIComponentFactory& Factory() { return UIComponentFactory::Instance(); }

YRText& AddText(const BaseUIComponent& to, std::string text, Vec2 place, Vec2 size, int fontSize, float lineSpacing) {
  auto& created = Factory().CreateText(size.x, size.y, fontSize, UIConstant::FontNameHiragino,
                                       ToUInt(YRColor::Brown99784C), lineSpacing, 1);
  created.SetText(std::move(text)).SetAlignment(TextAnchor::Middle).SetPosition(place);
  created.AddTo(to);
  return created;
}

void AddDotLine(const BaseUIComponent& to, float y) {
  auto& line = Factory().CreateDotLine(8);
  line.SetColor(0xCFC4A9);
  line.SetSize(350, 2).SetPosition(19, y);
  line.AddTo(to);
}

YRThickButton& AddButton(const BaseUIComponent& to, std::string title, std::string_view color, Vec2 place, Vec2 size) {
  auto& created = Factory().CreateThickButton(std::move(title), size.x, size.y, color, 12);
  created.SetPosition(place);
  created.AddTo(to);
  return created;
}

YRWindow& AddWindow(BaseUIComponent& to, std::string_view look, Vec2 size, std::string title) {
  YRWindow& window = Factory().CreateWindow();
  window.SetWindowImage(ResourceLoader::LoadSprite(look));
  window.SetSize(size.x, size.y);
  window.SetPosition((to.Width() - size.x) / 2, (size.y - to.Height()) / 2);
  window.SetTitle(std::move(title));
  if (look == CLOTH) window.HideCloseButton();
  else window.ShowCloseButton();
  window.AddTo(to);
  return window;
}

}  // namespace

// ---- Choice of the account

void SelectAccountLinkView::Initialize() {
  const Vec2 size{Width(), Height()};
  YRWindow& window = AddWindow(*this, WOOD, size, "はじめる");
  _window = window;
  AddDotLine(window, -236);
  AddText(window,
          "Zamuではじめるとデータの保護や、\nPC版トブヴェスクとのスタミナ・持ち物連携が\nできるようになります。",
          {0, -80}, {size.x, 74}, 14, 0.7f);
  AddButton(window, "Zamuではじめる", UIConstant::ColorTypeGreen, {(size.x - 242) / 2, -166}, {242, 44})
      .OnTappedHandler = {*this, [this] { OnClickZamuButton(); }};
  AddButton(window, "新規ではじめる", UIConstant::ColorTypeWood, {(size.x - 120) / 2, -244}, {120, 28})
      .OnTappedHandler = {*this, [this] { ShowConfirmTesselLinkWindow(); }};
  window.OnCloseAction = {*this, [this] { OnClickCloseButton(); }};
}

void SelectAccountLinkView::ShowConfirmTesselLinkWindow() {
  if (!_confirmTesselLinkWindow) CreateConfirmTesselLinkWindow();
  _confirmTesselLinkWindow->Show();
  _window->CloseButton->Disable();
}

void SelectAccountLinkView::HideConfirmTesselLinkWindow() {
  if (_confirmTesselLinkWindow) _confirmTesselLinkWindow->Hide();
  _window->CloseButton->Enable();
}

void SelectAccountLinkView::CreateConfirmTesselLinkWindow() {
  YRWindow& window = AddWindow(*_window, CLOTH, {360, 264}, "");
  _confirmTesselLinkWindow = window;
  AddText(
      window,
      "新規ではじめると、\n<color=#FF7C79>後からZamuの情報を連携することは\n出来ません。</color>\n\nよろしいですか？",
      {0, -70}, {360, 106}, 14, 0.7f);
  AddButton(window, "もどる", UIConstant::ColorTypePink, {50, -190}, {120, 44}).OnTappedHandler = {
      *this, [this] { HideConfirmTesselLinkWindow(); }};
  AddButton(window, "はい", UIConstant::ColorTypeGreen, {194, -190}, {120, 44}).OnTappedHandler = {
      *this, [this] { OnClickTesselButton(); }};
}

// ---- Terms

void TermsOfServiceView::Initialize() {
  YRWindow& window = AddWindow(*this, WOOD, {Width(), Height()}, "利用規約/プライバシーポリシー");
  const auto close = [this] { OnClickCloseButton(); };
  AddButton(window, "同意しない", UIConstant::ColorTypePink, {59, -224}, {120, 44}).OnTappedHandler = {*this, close};
  AddButton(window, "同意する", UIConstant::ColorTypeGreen, {203, -224}, {120, 44}).OnTappedHandler = {
      *this, [this] { OnClickAgreeButton(); }};
  window.OnCloseAction = {*this, close};
}

// ---- Help button

void TutorialGuidanceView::Initialize() {
  SetSize(224, 100);
  auto& help = Factory().CreateButton(40, 43, 0xFFFFFF, 1);
  help.SetImage(Resources::Get<Sprite>("start/HelpButton"));
  help.SetPosition(Width() - help.Width() - 8, -59);
  help.AddTo(*this);
  _helpButton = help;
  auto& balloon = Factory().CreateImage(216, 54, 0xFFFFFF, 1);
  balloon.SetImage(Resources::Get<Sprite>("start/Tutorial_GuidanceBalloon")).SetImageType(Fill::Sliced);
  balloon.SetPosition(0, -10);
  balloon.AddTo(*this);
  balloon.Hide();
  _balloon = balloon;
  _guidanceText = AddText(*this, "", {10, -20}, {196, 40}, 10, 0.6f).SetAlignment(TextAnchor::UpperLeft);
}

void TutorialGuidanceView::UpdateText(std::string text) {
  _guidanceText->SetText(std::move(text));
  _balloon->Show();
}

REGISTER_COMPONENT(SelectAccountLinkView);
REGISTER_COMPONENT(TermsOfServiceView);
REGISTER_COMPONENT(TutorialGuidanceView);

}  // namespace Halvo
