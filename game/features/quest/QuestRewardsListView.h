#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/QuestRewardItemThumbnail.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Row with the rewards of a step, or with a limited bonus.
class QuestRewardsListItem final : public BaseUIComponent {
 public:
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedRewardItem;

  void Initialize(WeakRef<ITextureLoader> loader);
  void SetRewardStyle();
  void SetPresentchanceStyle(std::shared_ptr<PresentchanceData> chance);
  void UpdateData(const DataList<QuestRewardData>& rewards, int step);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _presentchanceLabel, _presentchanceBackground, _presentchanceIcon,
           _presentchanceLabelText, _conditionText, _termText, _dotLine);
    field("thumbnail", _itemThumbnailTemplate);
  }

 private:
  WeakRef<YRHorizontalLayout> _container;
  WeakRef<YRImage> _presentchanceLabel, _presentchanceBackground, _presentchanceIcon, _dotLine;
  WeakRef<YRText> _presentchanceLabelText, _conditionText, _termText;
  std::shared_ptr<Template> _itemThumbnailTemplate;
  std::shared_ptr<PresentchanceData> _data;  // null if the row shows a step
  WeakRef<ITextureLoader> _textureLoader;
};

/// List of all rewards of a series.
class QuestRewardsListView final : public BaseUIComponent {
 public:
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedRewardItem;

  YRThickButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void SetBaseStyle() { SetStyle("ui/ribbon-story", "quest-paper-base", 0x97EAAF); }
  void SetEventStyle() { SetStyle("ui/ribbon-event", "quest-paper-event", 0xF7AA9A); }
  void SetArchiveStyle() { SetStyle("ui/ribbon-amber", "quest-paper-archive", 0xCFC4A9); }
  void UpdateData(const DataList<EventData>& steps, const DataList<PresentchanceData>& presentChances);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _title, _background, _closeButton);
    field("row", _rewardsListItemTemplate);
  }

 private:
  void SetStyle(const char* ribbon, const char* paper, uint32_t bar);
  QuestRewardsListItem& AddRow();

  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<YRImage> _title, _background;
  WeakRef<YRThickButton> _closeButton;
  std::shared_ptr<Template> _rewardsListItemTemplate;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
