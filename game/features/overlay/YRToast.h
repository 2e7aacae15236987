#pragma once
#include "engine/ui/Group.h"
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// A short message that goes by itself. The same one again changes nothing while it is shown.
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
  Group& Alpha() const { return Have<Group>(); }

  Ref<YRImage> _backgroundImage;
  Ref<YRText> _text;
  Slot _next;  // it fades, or it is gone
};

}  // namespace Halvo
