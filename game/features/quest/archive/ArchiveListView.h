#pragma once
#include "engine/scene/Layout.h"
#include "game/content/ContentLoader.h"
#include "game/features/quest/QuestTabPanel.h"
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Row of a past event.
class ArchiveListItem final : public BaseUIComponent {
 public:
  Callback<void()> OnTappedHandler;

  void UpdateData(const AreaMapInfoData& event, WeakRef<ContentLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _nameText, _termText, _stepText, _thumbnail, _challengeLabel);
  }

 private:
  WeakRef<YRThickButton> _button;
  WeakRef<YRText> _nameText, _termText, _stepText;
  WeakRef<YRImage> _thumbnail, _challengeLabel;
};

/// List of past events that the player can reopen for some days.
class ArchiveListView final : public QuestTabPanel {
 public:
  Callback<void(const std::shared_ptr<AreaMapInfoData>&)> OnTappedArchiveItem;

  YRStatusBar& GemBar() const { return *_gemBar; }
  YRStatusBar& TimeSandBar() const { return *_timeSandBar; }
  YRBaseButton& AttentionButton() const { return *_attentionButton; }
  YRBaseButton& FaqButton() const { return *_faqButton; }

  void Initialize(WeakRef<ITextureLoader> loader) override;
  void UpdateData(const ArchiveListData& data, const WeakRef<ContentLoader>& loader);
  /// Shows until when days cost less. Null hides the notice.
  void ShowSale(const ArchiveConditionSaleData* sale);
  void SetBalance(int gems, int timeSand);

  void Describe(auto& field) {
    QuestTabPanel::Describe(field);
    FIELDS(field, _gemBar, _timeSandBar, _attentionButton, _faqButton, _saleTermBackground, _saleTermText, _scroll,
           _scrollContainer, _allCompleteImage);
    field("item", _archiveListItemTemplate);
  }

 private:
  WeakRef<YRStatusBar> _gemBar, _timeSandBar;
  WeakRef<YRBaseButton> _attentionButton, _faqButton;
  WeakRef<YRImage> _saleTermBackground;
  WeakRef<YRText> _saleTermText;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<BaseUIComponent> _allCompleteImage;
  std::shared_ptr<Template> _archiveListItemTemplate;
  ScopedSubscription _saleTimer;
};

}  // namespace Halvo
