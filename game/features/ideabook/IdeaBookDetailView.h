#pragma once
// The selected recipe, and the crystal that making it may bring.
#include "game/protocol/commands/Quests.h"
#include "game/protocol/commands/Recipes.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRArrow.h"
#include "game/ui/toolkit/YRStepper.h"

namespace Halvo {

using Recipe = std::shared_ptr<RecipeListItemData>;
using QuestTasks = DataList<EventTaskData>;

/// An ingredient.
class IdeaBookItemThumbnailButton final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  ItemThumbnail& Thumbnail() const { return *_thumbnail; }
  /// `has`: how many the player has; `need`: how many the recipe takes.
  void ShowQuantity(int has, int need);
  void MakeSmall(float scale);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _thumbnail, _quantityText);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRText> _quantityText;
};

/// The crystal that making the recipe may bring.
class IdeaBookCrystalUpIcon final : public InteractiveUIComponent {
 public:
  void UpdateData(const std::string& crystalCode, const std::string& rarity, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _crystalBackground, _highRareBackground, _superRareBackground);
  }

 private:
  WeakRef<YRImage> _thumbnail, _crystalBackground, _highRareBackground, _superRareBackground;
};

/// Window about the crystal that making a recipe may bring.
class IdeaBookCrystalDetailView final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  void UpdateData(const RewardItem& item, const QuestTasks& tasks, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _nameText, _descriptionText, _copyrightText, _closeButton, _questTaskContainer,
           _questTaskText);
  }

 private:
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRText> _nameText, _descriptionText, _copyrightText, _questTaskText;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<BaseUIComponent> _questTaskContainer;
};

/// The upper half of the open book, with the selected recipe.
class IdeaBookDetailView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickHintButton;
  Callback<void(int count)> OnClickMakeButton;
  Callback<void(const std::shared_ptr<RecipeMaterialData>&)> OnClickMaterial;
  Callback<void(const std::shared_ptr<RewardItem>&)> OnClickCrystal;

  void Initialize(WeakRef<ITextureLoader> loader);
  void Reset();
  void UpdateData(const RecipeListItemData& recipe, const QuestTasks& tasks);
  void UpdateStamina(const StaminaData& stamina);
  void ResetCounter() { _stepper->SetCount(1); }
  void SetMode(bool isCooking, bool isRecommended);
  /// Shows the arrow that points at what a quest asks for.
  void ShowArrow();
  void HideArrow();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _productImage, _productImageBackground, _productImageBackgroundShadow, _nameText, _hasNumText,
           _materialLabel, _lockLayer, _questTaskContainer, _questTaskText, _rankingPointContainer, _rankingPointText,
           _unlockHintContainer, _unlockHintText, _hintButton, _createButton, _stepper, _attentionBackground,
           _crystalUpIcon);
  }

 private:
  struct MaterialParts {
    WeakRef<IdeaBookItemThumbnailButton> MaterialThumb;
    int NeedMaterialNum = 0, HasMaterialNum = 0;
  };

  void ClearMaterials();
  /// Returns how many can be made, or -1 if the recipe has no ingredients.
  int ShowMaterials(const DataList<RecipeMaterialData>& materials);
  void ShowCrystal(const RecipeListItemData& recipe, const QuestTasks& tasks);
  void SetCounterRange(bool resetCount);
  void OnChangeMakeNum(int count);
  void OnClickMakeRecipe();

  WeakRef<ItemThumbnail> _productImage;
  WeakRef<YRImage> _productImageBackground, _productImageBackgroundShadow, _lockLayer, _unlockHintContainer,
      _attentionBackground;
  WeakRef<YRText> _nameText, _hasNumText, _materialLabel, _questTaskText, _rankingPointText, _unlockHintText;
  WeakRef<BaseUIComponent> _questTaskContainer, _rankingPointContainer;
  WeakRef<YRThickButton> _hintButton, _createButton;
  WeakRef<YRStepper> _stepper;
  WeakRef<IdeaBookCrystalUpIcon> _crystalUpIcon;
  WeakRef<YRArrow> _crystalArrow;  // created with the first crystal that a quest asks for
  std::vector<MaterialParts> _materials;
  int _producibleNum = -1;
  StaminaData _stamina;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
