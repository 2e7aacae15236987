#include "game/features/fishing/spots/FishingRewardListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/features/fishing/FishingPictures.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr std::string_view VALUE_FONT = "A-OTF-UDShinMGoPr6N-DeBold";

// ---- Task

void FishingRewardItemTaskView::UpdateData(const FishingRewardTaskData& task) {
  _thumbnail->SetValueFontSize(12);
  _thumbnail->SetValueText(StringUtility::join("あと", task.Quantity - task.Progress), TextAnchor::Lower, VALUE_FONT);
  _nameText->SetText(task.Title);
  _nameBalloon->SetSize(_nameText->TextPreferredWidth() + 16, 23);
  _button->OnDown([this] { _nameBalloon->Show(); });
  _button->OnUp([this] { _nameBalloon->Hide(); });
}

// ---- Reward

void FishingRewardItemView::UpdateData(const FishingRewardData& reward) {
  if (!reward.Rewards.empty()) {
    const Item item = reward.Rewards.front();
    _thumbnail->SetValueText(item->Value, TextAnchor::Lower, 14, false, VALUE_FONT);
    _thumbnail->LoadItem(*item, _textureLoader);
    _rewardButton->OnClick([this, item] { OnTappedRewardItem(item); });
  }
  for (size_t i = 0; i < _fishThumbnailList.size(); ++i) {
    SetVisible(*_fishThumbnailList[i], i < reward.Tasks.size());
    if (i < reward.Tasks.size()) ShowTask(*_fishThumbnailList[i], *reward.Tasks[i]);
  }
  SetVisible(*_repeatLabel, reward.Type == "repeat");
  SetVisible(*_rewardBalloon, !reward.IsCleared);
  SetVisible(*_rewardGetIcon, reward.IsCleared);
  const bool hasEnd = reward.Term && reward.Term->End > 0;
  _termText->SetText(hasEnd ? DateUtility::EndTerm(reward.Term->End, 12, "まで", true) : "");
}

void FishingRewardItemView::ShowTask(FishingRewardItemTaskView& slot, const FishingRewardTaskData& task) {
  const std::string& picture = task.Icon.empty() ? task.Code : task.Icon;
  if (picture.starts_with("task_")) {
    FishingPictures::LoadPicture(slot.Thumbnail(), URLConfiguration::GetQuestTaskIconURL(picture), _textureLoader);
  } else {
    FishingPictures::LoadFish(slot.Thumbnail(), picture, _textureLoader);
  }
  slot.UpdateData(task);
}

// ---- Sections

void FishingRewardItemContainer::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _container->SetPadding({.Left = 14, .Paddings = {32}});
}

void FishingRewardItemContainer::ApplyFormat(std::string_view kind) {
  if (kind != "base" && kind != "limited") return;
  const bool isLimited = kind == "limited";
  SetVisible(*_baseLabel, !isLimited);
  SetVisible(*_limitedLabel, isLimited);
  _container->SetPosition(0, isLimited ? -77 : -55);
}

void FishingRewardItemContainer::UpdateData(const FishingRewardListListData& section) {
  _container->ResetAll();
  for (auto& reward : section.List) {
    auto& row = *_fishingRewardItemViewTemplate->Clone().Get<FishingRewardItemView>();
    row.Initialize(_textureLoader);
    row.OnTappedRewardItem = [this](const FishingRewardItemView::Item& item) { OnTappedRewardItem(item); };
    row.UpdateData(*reward);
    _container->Add(row);
  }
  _container->Refresh();
  SetSize(_container->Width(), _container->Height() + 100);
}

void FishingRewardListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  const float height = ViewConfiguration::SafeAreaHeight();
  SetSize(360, height - 30);
  _scroll->SetSize(350, height - 120);
}

void FishingRewardListView::UpdateData(const FishingRewardListData& rewards) {
  _scrollContainer->ResetAll();
  AddSection(rewards.Limited.get(), "limited");
  AddSection(rewards.Base.get(), "base");
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

void FishingRewardListView::AddSection(const FishingRewardListListData* section, std::string_view kind) {
  if (!section || section->List.empty()) return;
  auto& container = *_fishingRewardItemContainerTemplate->Clone().Get<FishingRewardItemContainer>();
  container.Initialize(_textureLoader);
  container.OnTappedRewardItem = [this](const FishingRewardItemView::Item& item) { OnTappedRewardItem(item); };
  container.ApplyFormat(kind);
  container.UpdateData(*section);
  _scrollContainer->Add(container);
}

REGISTER_COMPONENT(FishingRewardItemTaskView);
REGISTER_COMPONENT(FishingRewardItemView);
REGISTER_COMPONENT(FishingRewardItemContainer);
REGISTER_COMPONENT(FishingRewardListView);

}  // namespace Halvo
