#pragma once
// What is over the plants and at the player's hand while plants are chosen. Those that are hidden stand out of sight.
#include "game/area/model/PlantStatusData.h"
#include "game/core/services/ITextureLoader.h"
#include "game/core/services/ModeUtility.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Over the chosen plant: its name, water and time, or why nothing can be done with it.
class SelectedPlantInfoBalloon final : public BaseUIComponent {
 public:
  bool IsHide = true;
  std::optional<Vec3> ShowPositionCoord;  // of the plant that it belongs to

  void Initialize(WeakRef<ITextureLoader> textureLoader);
  void SetQuestTaskData(DataList<EventTaskData> tasks) { _questProceedTaskData = std::move(tasks); }
  void SetUserItemData(std::shared_ptr<UserItemData> item) { _useItemData = std::move(item); }
  void SetMode(SelectMode mode);
  /// What is going to be planted.
  void SetPlantData(std::shared_ptr<GardeningItemData> plant);
  /// What grows there. Only the owner sees when it can be harvested.
  void SetPlantData(std::shared_ptr<PlantStatusData> plant, bool isSelfArea);
  /// The text, or a countdown to the next watering.
  void SetError(const std::string& text, std::optional<double> nextWaterSeconds);
  void Hide() override;
  /// From its tip to the top of what stands over it.
  float HeightAboveTip() const;
  /// To the other side of its tip than what lies so far from it, from the next place on.
  void LeanAwayFrom(float aside) { _lean = aside < 0 ? CORNER : aside > 0 ? 1 - CORNER : MIDDLE; }
  /// Where its tip is. At an edge of the screen it leans inwards, so that it can be read.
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
  std::shared_ptr<BaseItemData> _plantData;  // what it shows
  DataList<EventTaskData> _questProceedTaskData;
  std::shared_ptr<UserItemData> _useItemData;
  SelectMode _mode = SelectMode::Normal;
  static constexpr float MIDDLE = 0.5f, CORNER = 0.12f;  // of its width
  float _lean = MIDDLE;
  float _leftEdge = 0, _rightEdge = 0;  // between them it can be read
  DateTime _growTime;
  double _nextWaterTime = 0;  // seconds
  ScopedSubscription _harvestTimer, _waterTimer;
};

/// How many plants are chosen.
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

/// Over the player: what is going to be planted.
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
