#pragma once
#include <map>

#include "game/ui/toolkit/InteractiveUIComponent.h"

namespace Halvo {

/// Shows new players what to touch: fingers, arrows and a line of advice, each made when it is first asked for. Who
/// asks puts it on a canvas. What has gone with its scene is made again.
class TutorialHelper final {
 public:
  static TutorialHelper& Instance();

  // ---- fingers, from the "left" or the "right". The place is that of their words.
  InteractiveUIComponent& Tap(std::string_view dir, float labelX, float labelY);
  InteractiveUIComponent& Tracing(std::string_view dir, float labelX, float labelY);
  InteractiveUIComponent& TracingS();
  /// Only the circle around what is to be touched.
  InteractiveUIComponent& ForefingerIcon(const std::string& type);
  void UpdateDirection(std::string_view dir) { Turn(_fingers["tap"], dir); }
  void UpdateLabelPosition(const std::string& type, float x, float y);
  void ShowTapIcon();
  void HideTapIcon();
  /// "tap", "tracing", "tracing_s" or the type of a circle. None if it was not made.
  InteractiveUIComponent* GetIcon(const std::string& type);

  // ---- signs
  /// Points at "condition", "reward", "soil" or "stamina". The place is that of the middle of its words.
  BaseUIComponent& LabelArrow(const std::string& type, std::string_view dir, float labelX, float labelY);
  /// What to do now: "till", "soil", "water", "help" or "harvest".
  BaseUIComponent& Label(const std::string& type);

 private:
  template <class T> struct Sign {
    WeakRef<T> Root;
    WeakRef<BaseUIComponent> Pointer, Label;
  };
  using Finger = Sign<InteractiveUIComponent>;
  static void Turn(const Finger& finger, std::string_view dir);
  Finger& MakeTracing(const std::string& type, const char* arrow, Vec2 size, float y);

  std::map<std::string, Finger> _fingers;
  std::map<std::string, Sign<BaseUIComponent>> _arrows;
  std::map<std::string, WeakRef<BaseUIComponent>> _advice;
};

}  // namespace Halvo
