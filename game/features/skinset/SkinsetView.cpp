#include "game/features/skinset/SkinsetView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Layout.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using View = ViewConfiguration;

void SkinsetView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _listView->Initialize(UITextureLoader());
  _closeButton->SetPosition(_closeButton->X() - View::SafeAreaRight(), _closeButton->Y());
}

void SkinsetListView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr int COLUMNS = 8, SIZE = 64;
  constexpr float HEIGHT = 86, EDGE = 10, GAP = 10;
  _textureLoader = std::move(loader);
  _title->SetPosition(View::SafeAreaLeft() + 16, _title->Y());
  _pageController = UIComponentFactory::Instance().CreateYRScrollPageViewController(
      View::CanvasWidth(), HEIGHT, COLUMNS, 1, Vec2{SIZE, SIZE},
      {.Top = 3, .Right = View::SafeAreaRight() + EDGE, .Left = View::SafeAreaLeft() + EDGE}, {GAP, 0}, {});
  _pageController->DisableScrollMask();  // the names stand above their frames
  _pageController->AddTo(*this);
  _pageController->SetPosition(0, -50);
  AddPlain(false);  // the plain frame isn't selected until the frame in use is known
  _pageController->Refresh(true);
  SetPosition(X(), ClosePosition());
  SetTouchBlocked(*this, true);
}

void SkinsetListView::SetData(const UserSkinsetListData& frames) {
  _pageController->Reset();
  _selectedItemDic.clear();
  AddPlain(std::ranges::none_of(frames.List, [](auto& frame) { return frame->IsSetting; }));
  for (auto& frame : frames.List) Add(*frame, frame->Code);
  _pageController->Refresh(true);
}

void SkinsetListView::AddPlain(bool isWorn) {
  UserSkinsetData plain;
  plain.Code = SkinsetItemView::PLAIN;
  plain.Name = "シンプルな\nMyフレーム";
  plain.IsSetting = isWorn;
  Add(plain, "");
}

void SkinsetListView::Add(const UserSkinsetData& frame, const std::string& code) {
  auto& item = *Template::Load("frames/Item")->Clone().Get<SkinsetItemView>();
  if (!code.empty()) item.Host().Name = code;
  item.Initialize(_textureLoader);
  item.UpdateData(frame);
  item.Button().OnClick([this, code] { OnClickItem(code); });
  _pageController->AddItem(item);
  _selectedItemDic[code] = item;
}

void SkinsetListView::SelectedItem(const std::string& code) {
  if (!_selectedItemDic.contains(code)) return;
  for (auto& [other, item] : _selectedItemDic) other == code ? item->Select() : item->Unselect();
}

// ---- Opening and closing

float SkinsetListView::ClosePosition() const { return -Height() - View::SafeAreaBottom(); }

void SkinsetListView::MoveContainer(float toY, float duration, Easing easing, Callback<void()> done) {
  Motion::Cancel(Host());
  Motion::MoveY(Host(), toY, duration).With(easing).OnEnd(std::move(done));
}

void SkinsetListView::ShowUIMotion(Callback<void()> done) {
  SetTouchBlocked(*this, false);
  MoveContainer(View::SafeAreaBottom(), 0.3f, Ease::OutCubic, std::move(done));
}

void SkinsetListView::HideUIMotion(Callback<void()> done) {
  SetTouchBlocked(*this, true);
  MoveContainer(ClosePosition(), 0.28f, Ease::InCubic, std::move(done));
}

REGISTER_COMPONENT(SkinsetListView);
REGISTER_COMPONENT(SkinsetView);

}  // namespace Halvo
