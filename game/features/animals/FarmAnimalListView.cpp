#include "game/features/animals/FarmAnimalListView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"
#include "game/protocol/records/FarmAnimalData.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using View = ViewConfiguration;

constexpr const char* NONE = "";  // code of the cell for no animal

// ---- FarmAnimalItemView

void FarmAnimalItemView::UpdateData(const PcFarmAnimalData& animal, WeakRef<ITextureLoader> loader) {
  const auto& kinds = AvatarConfiguration::FarmAnimalConfigurationList;
  const auto kind = kinds ? kinds->Find(animal.AnimalCode) : nullptr;
  _nameText->SetText(animal.Name);
  _animalNameText->SetText(kind && *kind ? (*kind)->AnimalName : animal.AnimalName);
  const bool isColoured = animal.Color && !animal.Color->Code.empty() && animal.Color->Code != "default";
  const std::string code = (isColoured ? animal.Color->Code : animal.AnimalCode) + (animal.IsChild ? "_child" : "");
  Pictures::ShowItem(*_thumbnailImage, code, loader, [=, this, hasBuddy = animal.Buddy != nullptr] {
    if (hasBuddy) ShowBuddy(code + "_child", loader);
  });
}

void FarmAnimalItemView::ShowBuddy(std::string_view code, const WeakRef<ITextureLoader>& loader) {
  Pictures::ShowItem(*_buddyImage, code, loader, [this] {
    const float width = _thumbnailImage->Width(), height = _thumbnailImage->Height();
    _buddyImage->SetPosition(width / 4, (_buddyImage->Height() - height) / 2 + 20);
    _buddyImage->Show();
    _thumbnailImage->SetPosition(-width / 8, 20);
  });
}

void FarmAnimalItemView::ShowSelected(bool on) {
  on ? _selectedMark->Show() : _selectedMark->Hide();
  on ? _selectedBlur->Show() : _selectedBlur->Hide();
}

// ---- FarmAnimalListView

void FarmAnimalListView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr int COLUMNS = 8;
  constexpr float HEIGHT = 86, MARGIN = 10, TITLE = 16;
  _textureLoader = std::move(loader);
  UIRect().SetHeight(Height() + View::SafeAreaBottom());
  _title->SetPosition(View::SafeAreaLeft() + TITLE, _title->Y());
  _closeButton->SetPosition(_closeButton->X() - View::SafeAreaRight(), _closeButton->Y());
  const Margins margins{
      .Top = 3, .Right = std::trunc(View::SafeAreaRight()) + MARGIN, .Left = std::trunc(View::SafeAreaLeft()) + MARGIN};
  _row = UIComponentFactory::Instance().CreateYRScrollPageViewController(View::CanvasWidth(), HEIGHT, COLUMNS, 1,
                                                                         {96, 106}, margins, {10, 0}, {});
  _row->AddTo(*this);
  _row->SetAnchor({0, 1}, {0, 1}).SetPivot({0, 1}).SetPosition(0, -50);
  _row->DisableScrollMask();  // the cells are higher than the scroll area
  _noAnimal->Hide();
  HideUIMotion(false);
}

void FarmAnimalListView::Add(FarmAnimalItemView& cell, const std::string& code) {
  _row->AddItem(cell);
  cell.Button().OnClick([this, code] { OnClickItem(code); });
  cell.Show();
  _cells[code] = cell;
}

/// Updates the row. Cells of unchanged animals stay, since a finger may be on one.
void FarmAnimalListView::SetData(const PcFarmAnimalListData& reply) {
  std::vector<std::string> animals{NONE}, shown;
  std::ranges::transform(reply.List, std::back_inserter(animals), &PcFarmAnimalData::Code);
  for (auto& [code, cell] : _cells) shown.push_back(code);
  if (shown != animals) Fill(reply);
  const auto chosen = std::ranges::find_if(reply.List, &PcFarmAnimalData::IsSetting);
  SelectedItem(chosen == reply.List.end() ? NONE : (*chosen)->Code);
}

void FarmAnimalListView::Fill(const PcFarmAnimalListData& reply) {
  _row->Reset();
  _cells.clear();
  Add(Clone(*_noAnimal), NONE);
  for (const auto& animal : reply.List) {
    auto& cell = UIComponentFactory::Make<FarmAnimalItemView>("farmanimal/FarmAnimalItem");
    Add(cell, animal->Code);
    cell.UpdateData(*animal, _textureLoader);
  }
  _row->Refresh(true);
}

void FarmAnimalListView::SelectedItem(const std::string& code) {
  if (!_cells.Find(code)) return;
  for (auto& [other, cell] : _cells) other == code ? cell->Select() : cell->Unselect();
}

// ---- Opening and closing

void FarmAnimalListView::ShowUIMotion(Callback<void()> complete) {
  SetTouchBlocked(*this, false);
  Motion::Cancel(Host());
  Motion::Move(Host(), {0, -View::SafeAreaBottom() / 2}, 0.3f).With(Ease::OutCubic).OnEnd(std::move(complete));
}

void FarmAnimalListView::HideUIMotion(bool doMotion) {
  SetTouchBlocked(*this, true);
  Motion::Cancel(Host());
  if (doMotion) Motion::Move(Host(), {0, -Height()}, 0.28f).With(Ease::InCubic);
  else SetPosition(0, -Height());
}

REGISTER_COMPONENT(FarmAnimalItemView);
REGISTER_COMPONENT(FarmAnimalListView);

}  // namespace Halvo
