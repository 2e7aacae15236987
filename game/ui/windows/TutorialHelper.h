#pragma once
#include <map>

#include "game/ui/toolkit/InteractiveUIComponent.h"

namespace Halvo {

/// Signs that show new players what to touch: fingers, arrows and a line of advice. Each is created when first
/// requested and placed on a canvas by the caller. Those destroyed with their scene are created again.
class TutorialHelper final {
 public:
  static TutorialHelper& Instance();

  // ---- fingers. `dir` is "left" or "right"; `labelX` and `labelY` are the position of the text
  InteractiveUIComponent& Tap(std::string_view dir, float labelX, float labelY);
  InteractiveUIComponent& Tracing(std::string_view dir, float labelX, float labelY);
  InteractiveUIComponent& TracingS();
  /// Returns only the circle around the element that is to be touched.
  InteractiveUIComponent& ForefingerIcon(const std::string& type);
  void UpdateDirection(std::string_view dir) { Turn(_fingers["tap"], dir); }
  void UpdateLabelPosition(const std::string& type, float x, float y);
  void ShowTapIcon();
  void HideTapIcon();
  /// `type`: "tap", "tracing", "tracing_s" or the type of a circle. Returns null if the icon hasn't been created.
  InteractiveUIComponent* GetIcon(const std::string& type);

  // ---- signs
  /// Arrow that points at "condition", "reward", "soil" or "stamina". `labelX` and `labelY` are the middle of the text.
  BaseUIComponent& LabelArrow(const std::string& type, std::string_view dir, float labelX, float labelY);
  /// Returns the advice for "till", "soil", "water", "help" or "harvest".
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
  std::map<std::string, WeakRef<BaseUIComponent>> _labels;
};

}  // namespace Halvo
