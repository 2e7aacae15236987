#pragma once
// Balloons and numbers that show the selected plants. Hidden ones stay active, but are moved out of the screen.
#include "game/area/model/PlantStatusData.h"
#include "game/core/services/ITextureLoader.h"
#include "game/core/services/ModeUtility.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Card over the selected plant: its name, water and remaining time, or why nothing can be done with it.
class SelectedPlantInfoBalloon final : public BaseUIComponent {
 public:
  bool IsHide = true;
  std::optional<Vec3> ShowPositionCoord;  // cell of the plant that the card shows

  void Initialize(WeakRef<ITextureLoader> textureLoader);
  void SetQuestTaskData(DataList<EventTaskData> tasks) { _questProceedTaskData = std::move(tasks); }
  void SetUserItemData(std::shared_ptr<UserItemData> item) { _useItemData = std::move(item); }
  void SetMode(SelectMode mode);
  /// Shows a plant that is to be planted.
  void SetPlantData(std::shared_ptr<GardeningItemData> plant);
  /// Shows a growing plant. Its remaining time is visible only in the player's own garden.
  void SetPlantData(std::shared_ptr<PlantStatusData> plant, bool isSelfArea);
  /// Shows `text`, or a countdown if `nextWaterSeconds` is set.
  void SetError(const std::string& text, std::optional<double> nextWaterSeconds);
  void Hide() override;
  /// Returns the height from the tip to the top of the card's highest part.
  float HeightAboveTip() const;
  /// Makes the card extend away from something at the horizontal distance `aside` of its tip. Takes effect with the
  /// next SetPosition().
  void LeanAwayFrom(float aside) { _lean = aside < 0 ? CORNER : aside > 0 ? 1 - CORNER : MIDDLE; }
  /// Places the tip. Near an edge of the screen the card is shifted inwards, so that it stays readable.
  using BaseUIComponent::SetPosition;
  SelectedPlantInfoBalloon& SetPosition(Vec2 tip) override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _modeContainer, _modeIcon, _countText, _balloon, _tip, _thumbnail, _nameText, _waterLevelText,
           _luckText, _growTimeContainer, _growTimeText, _growTimeIcon, _errorText, _errorIcon, _questTaskContainer,
           _questTaskText);
  }

 private:
  void Begin(std::shared_ptr<BaseItemData> plant);
  void ShowGrowTime(std::string text);
  void UpdateHarvestTime();
  void UpdateWaterTime();
  void ShowError(bool isActive);
  void PlaceError();
  void ForgetError();
  void MarkQuest(const std::string& plantCode);
  void MarkItemQuest();
  void ShowQuestCount(const EventTaskData& task);

  WeakRef<BaseUIComponent> _modeContainer;
  WeakRef<YRImage> _modeIcon;
  WeakRef<YRText> _countText;
  WeakRef<YRImage> _balloon, _thumbnail;
  WeakRef<BaseUIComponent> _tip;
  WeakRef<YRText> _nameText, _waterLevelText, _luckText;
  WeakRef<BaseUIComponent> _growTimeContainer;
  WeakRef<YRText> _growTimeText;
  WeakRef<YRImage> _growTimeIcon;
  WeakRef<YRText> _errorText;
  WeakRef<YRImage> _errorIcon;
  WeakRef<BaseUIComponent> _questTaskContainer;
  WeakRef<YRText> _questTaskText;
  WeakRef<ITextureLoader> _textureLoader;
  std::shared_ptr<BaseItemData> _plantData;  // plant that the card shows
  DataList<EventTaskData> _questProceedTaskData;
  std::shared_ptr<UserItemData> _useItemData;
  SelectMode _mode = SelectMode::Normal;
  static constexpr float MIDDLE = 0.5f, CORNER = 0.12f;  // position of the tip on the card, in parts of its width
  float _lean = MIDDLE;
  float _leftEdge = 0, _rightEdge = 0;  // readable range of the screen
  DateTime _growTime, _nextWaterTime;
  ScopedSubscription _harvestTimer, _waterTimer;
};

/// Number of selected plants.
class SelectedPlantInfoCount final : public BaseUIComponent {
 public:
  bool IsHide = true;

  void Initialize();
  int Count() const { return _count; }
  void SetCount(int count, std::optional<int> max);
  void Show() override;
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _modeContainer, _modeIcon, _countText);
  }

 private:
  WeakRef<BaseUIComponent> _modeContainer;
  WeakRef<YRImage> _modeIcon;
  WeakRef<YRText> _countText;
  int _count = -1;
};

/// Balloon over the player with the plant that is to be planted.
class WillPlantBalloon final : public BaseUIComponent {
 public:
  bool IsHide = true;

  void Initialize(WeakRef<ITextureLoader> textureLoader) { _textureLoader = std::move(textureLoader); }
  void SetPlantData(std::shared_ptr<GardeningItemData> plant);
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail);
  }

 private:
  WeakRef<YRImage> _thumbnail;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
