#pragma once
#include "game/features/quest/QuestPanelFormat.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Something to do: how far it is, a hint, and a button that leads to where it is done.
class QuestTaskItem : public BaseUIComponent {
 public:
  YRImage& TaskIcon() const { return *_taskIcon; }
  YRThickButton& ShortcutButton() const { return *_shortcutButton; }
  void HideSeparateLine() { _separateLine->Hide(); }

  void Initialize(WeakRef<ITextureLoader> loader, std::shared_ptr<EventTaskData> task, bool isCleared, bool unattained,
                  const QuestPanelFormat& format, const std::string& seriesType);
  void UpdateData(std::shared_ptr<EventTaskData> task, bool isCleared, bool unattained, const std::string& seriesType);
  /// Shows nothing yet.
  void UpdateTaskData(std::shared_ptr<EventTaskData> task) { _data = std::move(task); }
  /// Counts up to what the task has come to.
  void UpdateTaskView(bool doMotion);
  void Complete(bool doMotion);
  void SwitchHint();
  void HideHint();
  void ShowShortcut();
  /// Here is what there is to do.
  void ShowAppeal(float delay);

  /// What the button says. Empty: the task has none.
  static std::string_view GetShortcutLabel(std::string_view type, std::string_view code, std::string_view seriesType);
  /// What the button is for: that of the task, but things are made in two places.
  static std::string ShortcutTypeOf(const EventTaskData& task);
  /// Null if the key has no picture of its own.
  static SpriteRef GetTaskIcon(std::string_view icon);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _taskIcon, _clearTaskIcon, _hintContainer, _hintTouch, _progressBackground, _taskText, _hintText,
           _progressText, _hintButton, _shortcutButton);
    field("separateLine", _separateLine, Optional);
  }

 protected:
  void SetHintBalloon(const char* sprite) { _hintContainer->SetImage(Resources::Get<Sprite>(sprite)); }

 private:
  void Swell(YRImage& image, float scale);
  void ShowIcon();
  void ShowProgress(int progress);
  void Pop(BaseUIComponent& element, float scale);

  WeakRef<YRImage> _taskIcon, _clearTaskIcon, _hintContainer, _separateLine, _progressBackground;
  WeakRef<YRText> _taskText, _hintText, _progressText;
  WeakRef<YRThickButton> _hintButton, _shortcutButton;
  WeakRef<InteractiveUIComponent> _hintTouch;
  WeakRef<ITextureLoader> _textureLoader;
  std::shared_ptr<EventTaskData> _data;
  int _beforeProgress = 0;  // that is shown
  bool _hasShortcutButton = false, _isShowHint = false, _isCleared = false, _isClearMotion = false;
  Tween _countTween;
  ScopedSubscription _appeal;
};

}  // namespace Halvo
