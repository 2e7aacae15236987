#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/protocol/commands/Notices.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// A day of a login bonus with its item. Received days get a stamp.
class LoginBonusItem final : public InteractiveUIComponent {
 public:
  void SetData(const LoginBonusItemData& item, int day, WeakRef<ITextureLoader> loader);
  void HasItem(float delay, bool doEffect);
  void HideGet();

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _labelTab, _dayLabel, _itemThumbnail, _getIcon);
  }

 private:
  WeakRef<YRImage> _labelTab, _getIcon;
  WeakRef<YRText> _dayLabel;
  WeakRef<ItemThumbnail> _itemThumbnail;
};

/// Page of one login bonus. The layout places the days of a week itself; longer bonuses use a scrolling grid.
class BaseLoginBonusView final : public BaseUIComponent {
 public:
  Callback<void(std::shared_ptr<BaseItemData>)> OnItemClick;
  Callback<void(const std::string& url)> OnLinkClick;

  void SetData(std::shared_ptr<LoginBonusData> bonus, const std::string& picture, WeakRef<ITextureLoader> loader);
  /// Stamps the received days one after the other, the last one with a sparkle.
  void ShowGetEffect();
  void HideGet();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _backgroundImage, _termText, _detailButton);
    field("days", _days, Optional);
    field("scroll", _scroll, Optional);
    field("grid", _grid, Optional);
    field("nextBalloon", _nextBalloon, Optional);
    field("endBalloon", _endBalloon, Optional);
    field("nextThumbnail", _nextThumbnail, Optional);
    field("nextButton", _nextButton, Optional);
  }

 private:
  void MakeDays(size_t count);
  void ShowNext(WeakRef<ITextureLoader> loader);

  WeakRef<YRImage> _backgroundImage;
  WeakRef<YRText> _termText;
  WeakRef<YRThickButton> _detailButton;
  std::vector<WeakRef<LoginBonusItem>> _days;
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _grid, _nextBalloon, _endBalloon;
  WeakRef<ItemThumbnail> _nextThumbnail;
  WeakRef<YRBaseButton> _nextButton;
  std::shared_ptr<LoginBonusData> _bonus;
};

/// Page with all login bonuses, between which the player can switch.
class AppriseLoginBonusView final : public BaseUIComponent {
 public:
  Callback<void(std::shared_ptr<BaseItemData>)> OnItemClick;
  Callback<void(const std::string& url)> OnLinkClick;

  void Initialize(WeakRef<ITextureLoader> loader);
  void SetData(const LoginBonusGetData& data, bool isFirstAccess);
  /// Returns the running bonuses in the order of the guided tour.
  std::vector<std::string> Codes() const;
  /// `code`: "Base", "Beginner", "Special" or "Comeback".
  void ChangeView(const std::string& code, double stampsDelay = 0);
  bool IsChecked(const std::string& code) const;
  void Reset();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _baseView, _beginnerView, _specialView, _comebackView, _baseButton, _beginnerButton, _specialButton,
           _comebackButton);
  }

 private:
  struct Kind {
    std::string Code;
    WeakRef<BaseLoginBonusView> View;
    WeakRef<YRSelectThickButton> Button;
    bool IsRunning = false, IsChecked = false;
  };
  void SetKind(size_t kind, const std::shared_ptr<LoginBonusData>& bonus, const std::string& picture);

  WeakRef<BaseLoginBonusView> _baseView, _beginnerView, _specialView, _comebackView;
  WeakRef<YRSelectThickButton> _baseButton, _beginnerButton, _specialButton, _comebackButton;
  std::vector<Kind> _kinds;
  WeakRef<ITextureLoader> _textureLoader;
  ScopedSubscription _stamps;
};

/// Window that celebrates the total number of login days. Shows one milestone after the other.
class TotalLoginBonusView final : public BaseUIComponent {
 public:
  YRBaseButton& CloseButton() const { return *_closeButton; }
  void UpdateData(DataList<LoginBonusCumulativeData> milestones);
  bool HasData() const { return _shown < _milestones.size(); }
  void ShowNext(WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _congratulationText, _itemNameText, _closeButton, _itemThumbnail);
  }

 private:
  WeakRef<YRText> _congratulationText, _itemNameText;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<ItemThumbnail> _itemThumbnail;
  DataList<LoginBonusCumulativeData> _milestones;
  size_t _shown = 0;
};

}  // namespace Halvo
