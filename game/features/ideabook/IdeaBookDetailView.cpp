#include "game/features/ideabook/IdeaBookDetailView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

/// Returns how many of a thing running quests still ask for.
static int StillNeeded(const QuestTasks& tasks, const std::string& code) {
  for (auto& task : tasks) {
    const int rest = task->Quantity - task->Progress;
    if (task->Code == code && rest > 0) return rest;
  }
  return 0;
}

// ---- Ingredients and crystal

void IdeaBookItemThumbnailButton::ShowQuantity(int has, int need) {
  const std::string owned = std::to_string(has);
  _quantityText->SetText(StringUtility::join(has < need ? "<color=#FF8B89>" + owned + "</color>" : owned, "/", need));
}

void IdeaBookItemThumbnailButton::MakeSmall(float scale) {
  constexpr int READABLE = 14;
  Host().SetScale({scale, scale});
  _quantityText->SetFontSize(READABLE);
}

void IdeaBookCrystalUpIcon::UpdateData(const std::string& crystalCode, const std::string& rarity,
                                       WeakRef<ITextureLoader> loader) {
  const bool isHigh = rarity == "highRare", isSuper = rarity == "superRare";
  SetVisible(*_highRareBackground, isHigh);
  SetVisible(*_superRareBackground, isSuper);
  SetVisible(*_crystalBackground, !isHigh && !isSuper);
  if (!crystalCode.empty()) Pictures::ShowItem(*_thumbnail, crystalCode, std::move(loader));
}

void IdeaBookCrystalDetailView::UpdateData(const RewardItem& item, const QuestTasks& tasks,
                                           WeakRef<ITextureLoader> loader) {
  const std::string description = item.Description();
  _nameText->SetText(item.Name);
  _descriptionText->SetText(description);
  _copyrightText->SetText(item.Copyright);
  _thumbnail->Initialize();
  _thumbnail->SetPosition(_thumbnail->X(), description.empty() ? -64 : -44);
  _thumbnail->LoadItem(item, std::move(loader));
  _thumbnail->SetValueText(item.Quantity, TextAnchor::LowerRight, 8, true);
  _thumbnail->ShowValue();
  const int needed = StillNeeded(tasks, item.Code);
  _questTaskText->MeshTextCharacterSpacing(-1.28f).SetText(std::to_string(needed));
  SetVisible(*_questTaskContainer, needed > 0);
}

// ---- IdeaBookDetailView

void IdeaBookDetailView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _stepper->Initialize().SetRange(1, 1, true);
  _stepper->OnChangeCount = [this](int count) { OnChangeMakeNum(count); };
  _createButton->OnClick([this] { OnClickMakeRecipe(); });
  _hintButton->OnClick([this] { OnClickHintButton(); });
  _questTaskText->MeshTextCharacterSpacing(-1.28f);
  Reset();
}

void IdeaBookDetailView::Reset() {
  ClearMaterials();
  _producibleNum = -1;
  _productImage->Initialize();
  _productImage->UnsetImage();
  _productImage->SetFrameColor(0xFFFFFF, 0).SetBackgroundColor(0xFFFFFF, 0);
  _nameText->SetText("");
  _hasNumText->SetText("");
  for (BaseUIComponent* part : std::initializer_list<BaseUIComponent*>{
           _lockLayer.Get(), _materialLabel.Get(), _attentionBackground.Get(), _stepper.Get(), _hintButton.Get(),
           _crystalUpIcon.Get(), _unlockHintContainer.Get(), _rankingPointContainer.Get(), _questTaskContainer.Get()}) {
    part->Hide();
  }
  _createButton->Disable();
  HideArrow();
}

void IdeaBookDetailView::SetMode(bool isCooking, bool isRecommended) {
  _productImageBackgroundShadow->SetColor(isCooking ? 0xCDB795 : 0x705129);
  if (isCooking) _productImageBackground->SetColor(isRecommended ? 0xEA6256 : 0xFD9A4C);
  else _productImageBackground->SetColor(isRecommended ? 0x5AB087 : 0x598DC4);
}

void IdeaBookDetailView::UpdateData(const RecipeListItemData& recipe, const QuestTasks& tasks) {
  _productImage->LoadItem(recipe, _textureLoader);
  _nameText->SetText(recipe.Name);
  _hasNumText->SetText(StringUtility::join("(", recipe.Quantity, ")"));
  _rankingPointText->SetText(StringUtility::join(recipe.RankingPoint, "<size=10>pt</size>"));
  SetVisible(*_rankingPointContainer, recipe.RankingPoint >= 1);
  _questTaskText->SetText(std::to_string(recipe.QuestTaskCount));
  SetVisible(*_questTaskContainer, recipe.QuestTaskCount >= 1);

  const bool isLocked = recipe.IsLocked;
  _unlockHintText->SetText(recipe.Conditions.empty() ? "" : recipe.Conditions.front()->Description);
  SetVisible(*_lockLayer, isLocked);
  SetVisible(*_unlockHintContainer, isLocked);
  SetVisible(*_hintButton, !isLocked);
  SetVisible(*_hasNumText, !isLocked);
  SetVisible(*_createButton, !isLocked);

  _materialLabel->Show();
  _producibleNum = ShowMaterials(recipe.Materials);
  SetVisible(*_attentionBackground, !isLocked && _producibleNum < 1);
  SetVisible(*_stepper, !isLocked && _producibleNum >= 1);
  SetCounterRange(true);
  if (isLocked) _createButton->Disable();
  ShowCrystal(recipe, tasks);
}

void IdeaBookDetailView::ClearMaterials() {
  for (auto& part : std::exchange(_materials, {})) part.MaterialThumb->Host().Destroy();
}

int IdeaBookDetailView::ShowMaterials(const DataList<RecipeMaterialData>& materials) {
  constexpr float LEFT = 149, TOP = -60, TOP_OF_MANY = -56;
  constexpr float STEP = 47, ROW = 55, SMALL = 0.6f;  // ROW includes the number below the picture
  constexpr size_t IN_A_ROW = 4;                      // leaves room for the hint button beside the materials
  const bool isMany = materials.size() > IN_A_ROW;
  const size_t columns = isMany ? (materials.size() + 1) / 2 : IN_A_ROW;
  const float scale = isMany ? SMALL : 1;
  ClearMaterials();
  int producible = -1;
  for (auto& material : materials) {
    auto& cell = UIComponentFactory::Make<IdeaBookItemThumbnailButton>("ideabook/IdeaBookItemThumbnailButton");
    cell.AddTo(*this);
    const size_t column = _materials.size() % columns, row = _materials.size() / columns;
    if (isMany) cell.MakeSmall(SMALL);
    cell.SetPosition(LEFT + STEP * scale * float(column), (isMany ? TOP_OF_MANY : TOP) - ROW * scale * float(row));
    cell.Thumbnail().Initialize();
    cell.Thumbnail().LoadItem(*material, _textureLoader);
    cell.Button().OnClick([this, material] { OnClickMaterial(material); });
    const int need = material->Value, has = material->Quantity, enough = need > 0 ? has / need : 0;
    if (has < need) cell.Thumbnail().SetDisableColor();
    cell.ShowQuantity(has, need);
    producible = producible < 0 ? enough : std::min(producible, enough);
    _materials.push_back({cell, need, has});
  }
  return producible;
}

void IdeaBookDetailView::ShowCrystal(const RecipeListItemData& recipe, const QuestTasks& tasks) {
  HideArrow();
  const auto& target = recipe.TargetReward;
  const bool hasCrystal = target && !target->Code.empty();
  SetVisible(*_crystalUpIcon, hasCrystal);
  if (!hasCrystal) return;
  _crystalUpIcon->UpdateData(target->Code, target->EffectItemRarity, _textureLoader);
  _crystalUpIcon->OnTappedHandler = [this, reward = target->RewardItem] {
    if (_crystalArrow) {  // points the arrow at the crystal first, then at the button
      _crystalArrow->AddTo(*_createButton);
      _crystalArrow->SetPosition(_createButton->Width() / 2, 38 - _createButton->Height() / 2);
      _crystalArrow->UpdateDirection("down");
    }
    if (reward) OnClickCrystal(reward);
  };
  if (StillNeeded(tasks, target->Code) == 0) return;
  if (!_crystalArrow) {
    _crystalArrow = UIComponentFactory::Instance().CreateArrow();
    _crystalArrow->AddTo(*_crystalUpIcon);
    _crystalArrow->SetPosition(-45, -15);
    _crystalArrow->Initialize("right");
  }
  ShowArrow();
}

void IdeaBookDetailView::ShowArrow() {
  if (_crystalArrow) _crystalArrow->ShowUIMotion(true, 0);
}

void IdeaBookDetailView::HideArrow() {
  if (_crystalArrow) _crystalArrow->HideUIMotion(false);
}

// ---- Quantity

void IdeaBookDetailView::UpdateStamina(const StaminaData& stamina) {
  _stamina = stamina;
  SetCounterRange(false);
}

void IdeaBookDetailView::SetCounterRange(bool resetCount) {
  const bool isUnlimited = _stamina.IsActiveUnlimitedStamina();
  const bool canMake = _producibleNum >= 1 && (isUnlimited || _stamina.Value >= 1);
  const int max = !canMake ? 1 : isUnlimited ? _producibleNum : std::min(_producibleNum, int(_stamina.Value));
  _stepper->SetRange(1, max, resetCount || !canMake);
  OnChangeMakeNum(_stepper->Count);
  canMake ? _createButton->Enable() : _createButton->Disable();
}

void IdeaBookDetailView::OnChangeMakeNum(int count) {
  for (auto& part : _materials) part.MaterialThumb->ShowQuantity(part.HasMaterialNum, part.NeedMaterialNum * count);
}

void IdeaBookDetailView::OnClickMakeRecipe() {
  if (_crystalArrow) {
    _crystalArrow->SetUseable(false);
    HideArrow();
  }
  OnClickMakeButton(_stepper->Count);
}

REGISTER_COMPONENT(IdeaBookItemThumbnailButton);
REGISTER_COMPONENT(IdeaBookCrystalUpIcon);
REGISTER_COMPONENT(IdeaBookCrystalDetailView);
REGISTER_COMPONENT(IdeaBookDetailView);

}  // namespace Halvo
