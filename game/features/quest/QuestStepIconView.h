#pragma once
#include "engine/motion/Easing.h"
#include "game/features/quest/QuestPanelFormat.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Icon of a step in a series, with the line to the next icon. Shows a marker if the step is the player's current one,
/// and a balloon if it has a bonus.
class QuestStepIconView : public InteractiveUIComponent {
 public:
  void SetStep(int step) { _stepText->SetText(std::to_string(step)); }
  void SetStepColor(uint32_t color, float alpha = 1) { _stepText->SetColor(color, alpha); }
  /// Sets the slope of the line to the next icon. The lines slope up and down alternately.
  virtual void InitNextLineType(bool isDown);
  void HideNextLine();
  void SetPresentChanceTarget(const std::string& status, const std::string& type);
  void UnsetPresentChanceTarget() { _presentBalloon->Hide(); }

  /// Marks this as the player's current step.
  virtual void SetCurrentImage(const QuestPanelFormat& format, bool doMotion);
  virtual void UnsetCurrentImage(uint32_t color, bool isClear, bool isNowClear, bool doMotion);
  /// Marks the icon of the page that is shown. `normalChange`: animates the icon, for changes by the player.
  virtual void Select(bool normalChange);
  virtual void Unselect(bool normalChange);

  void OnWake() override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _background, _backgroundSelected, _stepText, _dotLine, _rainbowLine, _presentBalloon);
    field("presentBox", _presentBox, Optional);
  }

 protected:
  void ShowMarker(const QuestPanelFormat& format, Vec2 place);
  void HideMarker();
  void ShowLine(bool isClear, bool isNowClear, float seconds);
  void Glow(float alpha, float seconds, float delay = 0);
  void ScaleBackground(float scale, float seconds, Easing ease, float delay = 0);
  void Glitter();

  WeakRef<YRImage> _background, _backgroundSelected, _dotLine, _rainbowLine, _presentBalloon, _presentBox, _currentIcon;
  WeakRef<YRText> _stepText;
  Vec2 _markerPlace;
  bool _isCurrentStep = false, _isSelected = false, _isLast = false;

 private:
  struct BalloonPose {
    float Scale;
    Vec2 Place;
  };
  BalloonPose PoseOfBalloon() const;
  void MoveBalloon(BalloonPose pose, float scaleSeconds, float moveSeconds, float delay = 0);
  void RestBalloon();

  std::string _presentStatus;
};

/// Icon of the first page, which introduces the series.
class QuestTopIconView final : public QuestStepIconView {
 public:
  bool HideCurrentIcon = false;

  YRImage& Background() const { return *_background; }
  YRImage& BackgroundSelected() const { return *_backgroundSelected; }
  void HideSelectIcon();

  void InitNextLineType(bool) override {}
  void SetCurrentImage(const QuestPanelFormat& format, bool doMotion) override;
  void UnsetCurrentImage(uint32_t color, bool isClear, bool isNowClear, bool doMotion) override;
  void Select(bool normalChange) override;
  void Unselect(bool normalChange) override;
};

/// Bookmark at the side of the panel that opens the current event or the past events.
class QuestTypeSelectButton final : public BaseUIComponent {
 public:
  void OnClick(Callback<void()> action) { _button->OnClick(std::move(action)); }
  void Select() { Put(SELECTED, _selectBackground); }
  void Unselect() { Put(ASIDE, _unselectBackground); }
  void Disable();
  void Enable();
  void ShowNewIcon() { _newIcon->Show(); }
  void HideNewIcon() { _newIcon->Hide(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _newIcon, _unselectBackground, _selectBackground);
    field("disableBackground", _disableBackground, Optional);
  }

 private:
  static constexpr float SELECTED = -32, ASIDE = -27;
  void Put(float x, const SpriteRef& picture);

  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _newIcon;
  SpriteRef _unselectBackground, _selectBackground, _disableBackground;
};

}  // namespace Halvo
