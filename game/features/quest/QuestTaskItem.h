#pragma once
#include "game/features/quest/QuestPanelFormat.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Row of a task: its progress, a hint, and a button that opens the screen where the task can be done.
class QuestTaskItem : public BaseUIComponent {
 public:
  YRImage& TaskIcon() const { return *_taskIcon; }
  YRThickButton& ShortcutButton() const { return *_shortcutButton; }
  void HideSeparateLine() { _separateLine->Hide(); }

  void Initialize(WeakRef<ITextureLoader> loader, std::shared_ptr<EventTaskData> task, bool isCleared, bool unattained,
                  const QuestPanelFormat& format, const std::string& seriesType);
  void UpdateData(std::shared_ptr<EventTaskData> task, bool isCleared, bool unattained, const std::string& seriesType);
  /// Stores the new data without showing it. UpdateTaskView() then animates the difference.
  void UpdateTaskData(std::shared_ptr<EventTaskData> task) { _data = std::move(task); }
  /// Shows the stored progress. With `doMotion`, counts up to it.
  void UpdateTaskView(bool doMotion);
  void Complete(bool doMotion);
  void SwitchHint();
  void HideHint();
  void ShowShortcut();
  /// Lets the icon pop after `delay` seconds, to draw attention to the task.
  void ShowAppeal(float delay);

  /// Returns the text of the shortcut button; empty if the task has no shortcut.
  static std::string_view GetShortcutLabel(std::string_view type, std::string_view code, std::string_view seriesType);
  /// Returns the type under which the shortcut is opened: the task's own, but "cooking" or "craft" for "make".
  static std::string ShortcutTypeOf(const EventTaskData& task);
  /// Returns null if the client has no picture for `icon`.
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
  int _beforeProgress = 0;  // progress that is displayed
  bool _hasShortcutButton = false, _isShowHint = false, _isCleared = false, _isClearMotion = false;
  Tween _countTween;
  ScopedSubscription _appeal;
};

}  // namespace Halvo
