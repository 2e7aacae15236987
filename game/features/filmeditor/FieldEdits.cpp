#include "game/features/filmeditor/FieldEdits.h"

#include "engine/scene/ComponentRegistry.h"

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

REGISTER_COMPONENT(StepperEditComponent);
REGISTER_COMPONENT(ButtonEditComponent);
REGISTER_COMPONENT(TextEditComponent);
REGISTER_COMPONENT(CheckEditComponent);
REGISTER_COMPONENT(OptionEditComponent);
REGISTER_COMPONENT(BalloonEditComponent);

}  // namespace Halvo
