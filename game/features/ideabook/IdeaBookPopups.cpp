#include "game/features/ideabook/IdeaBookPopups.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Effects.h"
#include "game/core/services/StringUtility.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- Series

void IdeaBookSeriesPopupButton::UpdateData(const std::string& title, const std::string& icon,
                                           WeakRef<ITextureLoader> loader) {
  constexpr float BESIDE_PICTURE = 27, ALONE = 7;
  _title->SetText(title);
  AnchoredRect& rect = _title->UIRect();
  rect.SetOffsets({icon.empty() ? ALONE : BESIDE_PICTURE, rect.OffsetMin().y}, rect.OffsetMax());
  icon.empty() ? _thumbnail->Hide() : Pictures::ShowItem(*_thumbnail, icon, std::move(loader));
}

void IdeaBookSeriesPopupButton::Selected(bool isSelected) {
  const auto inset = [](const BaseUIComponent& part, float by) { part.UIRect().SetOffsets({by, by}, {-by, -by}); };
  _button->SetColor(isSelected ? 0x71FFFE : 0xFFDEB1);
  _selectOutline->SetColor(isSelected ? 0x78DBAD : 0xFFDEB1);
  inset(*_button->BaseImage, isSelected ? 0.5f : 0);
  inset(*_selectOutline, isSelected ? 1.5f : 0);
  inset(*_face, isSelected ? 3 : 2);
}

void IdeaBookSeriesPopup::Reset(bool isCooking, WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _scrollContent->ResetAll();
  _allButton = _selectedButton = nullptr;
  Add(isCooking ? "すべてのレシピ" : "すべてのカタログ", "", {});
  Refresh();
}

void IdeaBookSeriesPopup::UpdateData(const RecipeSeriesListData& series) {
  for (auto& one : series.List) Add(one->Name, one->Icon, one->Recipes);
  Refresh();
}

void IdeaBookSeriesPopup::Add(const std::string& title, const std::string& icon, std::vector<std::string> recipes) {
  auto& button = UIComponentFactory::Make<IdeaBookSeriesPopupButton>("ideabook/IdeaBookSeriesPopupButton");
  button.UpdateData(title, icon, _textureLoader);
  button.Selected(false);
  button.Button().OnClick([this, &button, recipes = std::move(recipes)] {
    Select(button);
    SelectSeries(recipes);
  });
  _scrollContent->Add(button);
  if (_allButton) return;
  _allButton = button;
  SelectAll();
}

void IdeaBookSeriesPopup::Select(IdeaBookSeriesPopupButton& button) {
  if (_selectedButton) _selectedButton->Selected(false);
  _selectedButton = button;
  button.Selected(true);
}

void IdeaBookSeriesPopup::Refresh() {
  _scrollContent->Refresh();
  _scroll->SetViewportSize(_scrollContent->Width(), _scrollContent->Height(), true);
}

// ---- Windows

void IdeaBookRim::SetMode(bool isRecommended) const {
  auto& gradient = *Host().Get<Gradient>();
  gradient.From = Colour::Rgb(isRecommended ? 0xFFB9AC : 0xFFD9A0);
  gradient.To = Colour::Rgb(isRecommended ? 0xF4867A : 0xFFB469);
}

void IdeaBookProductionConfirmPopup::UpdateData(const RecipeListItemData& recipe, int quantity,
                                                Callback<void()> onExecute, Callback<void()> onCancel) {
  _nameText->SetText(recipe.Name);
  _confirmText->SetText(StringUtility::ColorTag(YRColor::PinkFF8877, StringUtility::join(quantity, "個")) +
                        "つくりますか？");
  _excuteButton->OnClick(std::move(onExecute));
  _cancelButton->OnClick(std::move(onCancel));
}

REGISTER_COMPONENT(IdeaBookSeriesPopupButton);
REGISTER_COMPONENT(IdeaBookSeriesPopup);
REGISTER_COMPONENT(IdeaBookRim);
REGISTER_COMPONENT(IdeaBookProductionPopup);
REGISTER_COMPONENT(IdeaBookProductionConfirmPopup);
REGISTER_COMPONENT(IdeaBookMaterialItemDetailView);

}  // namespace Halvo
