#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Short message that disappears by itself. Setting the shown message again has no effect.
class YRToast final : public BaseUIComponent {
 public:
  void SetMassage(std::string message);
  void SetErrorMassage(std::string message);
  void HideImmediate();

  void Show() override;
  void Hide() override;
  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _backgroundImage, _text);
  }

 private:
  GraphicGroup& Alpha() const { return GetOrAdd<GraphicGroup>(); }

  WeakRef<YRImage> _backgroundImage;
  WeakRef<YRText> _text;
  ScopedSubscription _next;  // timer for the fade or its end
};

}  // namespace Halvo
