#include "game/features/filmeditor/FieldEdits.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

void BalloonEditComponent::OnWake() {
  static constexpr float TITLE = 20;
  BaseUIComponent::OnWake();
  _container->SetPadding({.Left = 5});
  for (BaseUIComponent* edit : std::initializer_list<BaseUIComponent*>{_xEdit.Get(), _yEdit.Get(), _isReverseEdit.Get(),
                                                                       _nameLabelColorEdit.Get(), _typeEdit.Get()}) {
    _container->AddLeft(*edit);
  }
  _container->Refresh();
  SetSize(_container->Width(), _container->Height() + TITLE);
}

LAYOUT_KIND(StepperEditComponent);
LAYOUT_KIND(ButtonEditComponent);
LAYOUT_KIND(TextEditComponent);
LAYOUT_KIND(CheckEditComponent);
LAYOUT_KIND(OptionEditComponent);
LAYOUT_KIND(BalloonEditComponent);

}  // namespace Halvo
