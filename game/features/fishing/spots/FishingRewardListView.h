#pragma once
// List of rewards for catching certain fish.
#include "engine/scene/Layout.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Fish of a task with the number that is missing. Shows the task's name while pressed.
class FishingRewardItemTaskView final : public BaseUIComponent {
 public:
  ItemThumbnail& Thumbnail() const { return *_thumbnail; }
  void UpdateData(const FishingRewardTaskData& task);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _nameBalloon, _nameText, _button);
  }

 private:
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRImage> _nameBalloon;
  WeakRef<YRText> _nameText;
  WeakRef<YRBaseButton> _button;
};

/// Reward with its tasks.
class FishingRewardItemView final : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<BaseItemData>;
  Callback<void(const Item&)> OnTappedRewardItem;

  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const FishingRewardData& reward);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _rewardButton, _repeatLabel, _rewardBalloon, _rewardGetIcon, _termText);
    field("tasks", _fishThumbnailList);
  }

 private:
  void ShowTask(FishingRewardItemTaskView& slot, const FishingRewardTaskData& task);

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<ItemThumbnail> _thumbnail;
  std::vector<WeakRef<FishingRewardItemTaskView>> _fishThumbnailList;
  WeakRef<YRBaseButton> _rewardButton;
  WeakRef<YRImage> _repeatLabel, _rewardBalloon, _rewardGetIcon;
  WeakRef<YRText> _termText;
};

/// Section with all permanent rewards, or with all limited ones.
class FishingRewardItemContainer final : public BaseUIComponent {
 public:
  Callback<void(const FishingRewardItemView::Item&)> OnTappedRewardItem;

  YRText& Label() const { return *_label; }
  YRText& Progress() const { return *_progress; }
  void Initialize(WeakRef<ITextureLoader> loader);
  /// `kind`: "base" or "limited".
  void ApplyFormat(std::string_view kind);
  void UpdateData(const FishingRewardListListData& section);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _label, _progress, _baseLabel, _limitedLabel, _container);
    field("row", _fishingRewardItemViewTemplate);
  }

 private:
  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRText> _label, _progress;
  WeakRef<YRImage> _baseLabel, _limitedLabel;
  WeakRef<YRVerticalLayout> _container;
  std::shared_ptr<Template> _fishingRewardItemViewTemplate;
};

class FishingRewardListView final : public BaseUIComponent {
 public:
  Callback<void(const FishingRewardItemView::Item&)> OnTappedRewardItem;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const FishingRewardListData& rewards);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer);
    field("section", _fishingRewardItemContainerTemplate);
  }

 private:
  void AddSection(const FishingRewardListListData* section, std::string_view kind);

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  std::shared_ptr<Template> _fishingRewardItemContainerTemplate;
};

}  // namespace Halvo
