#include "game/ui/toolkit/YRAutoText.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

/// Sets the size twice, since the preferred height may depend on the new width.
YRAutoText& YRAutoText::SetSize() {
  for (int pass = 0; pass < 2; ++pass) _text->SetSize(_text->TextPreferredWidth(), _text->TextPreferredHeight());
  SetSize(_text->Width(), _text->Height());
  return *this;
}

REGISTER_COMPONENT(YRAutoText);

}  // namespace Halvo
