#pragma once
#include "engine/scene/Layout.h"
#include "game/content/ContentLoader.h"
#include "game/features/quest/QuestTabPanel.h"
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// A past event.
class ArchiveListItem final : public BaseUIComponent {
 public:
  Callback<void()> OnTappedHandler;

  void UpdateData(const AreaMapInfoData& event, Ref<ContentLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _nameText, _termText, _stepText, _thumbnail, _challengeLabel);
  }

 private:
  Task<> LoadPicture(std::string code, Ref<ContentLoader> loader);

  Ref<YRThickButton> _button;
  Ref<YRText> _nameText, _termText, _stepText;
  Ref<YRImage> _thumbnail, _challengeLabel;
};

/// Past events that the player can open again for some days.
class ArchiveListView final : public QuestTabPanel {
 public:
  Callback<void(const std::shared_ptr<AreaMapInfoData>&)> OnTappedArchiveItem;

  YRStatusBar& GemBar() const { return *_gemBar; }
  YRStatusBar& TimeSandBar() const { return *_timeSandBar; }
  YRBaseButton& AttentionButton() const { return *_attentionButton; }
  YRBaseButton& FaqButton() const { return *_faqButton; }

  void Initialize(Ref<ITextureLoader> loader) override;
  void UpdateData(const ArchiveListData& data, const Ref<ContentLoader>& loader);
  /// Whether days cost less just now, and until when.
  void ShowSale(const ArchiveConditionSaleData* sale);
  void SetBalance(int gems, int timeSand);

  void Describe(auto& field) {
    QuestTabPanel::Describe(field);
    FIELDS(field, _gemBar, _timeSandBar, _attentionButton, _faqButton, _saleTermBackground, _saleTermText, _scroll,
           _scrollContainer, _allCompleteImage);
    field("item", _archiveListItemTemplate);
  }

 private:
  Ref<YRStatusBar> _gemBar, _timeSandBar;
  Ref<YRBaseButton> _attentionButton, _faqButton;
  Ref<YRImage> _saleTermBackground;
  Ref<YRText> _saleTermText;
  Ref<YRScroll> _scroll;
  Ref<YRVerticalLayout> _scrollContainer;
  Ref<BaseUIComponent> _allCompleteImage;
  std::shared_ptr<Template> _archiveListItemTemplate;
  Slot _saleTimer;
};

}  // namespace Halvo
