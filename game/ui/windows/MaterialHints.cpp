#include "game/ui/windows/MaterialHints.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void MaterialHints::Begin(bool isEmpty) {
  for (auto& copy : std::exchange(_copies, {})) copy->Host().Destroy();
  for (BaseUIComponent* part :
       std::initializer_list<BaseUIComponent*>{_materialThumbTmp.Get(), _materialNameBackground.Get(),
                                               _materialNameTextTmp.Get(), _materialHintTextTmp.Get()}) {
    isEmpty ? part->Hide() : part->Show();
  }
}

void MaterialHints::ShowRow(size_t index, const BaseItemData& material, float down,
                            const WeakRef<ITextureLoader>& loader) {
  const auto part = [&]<class T>(const WeakRef<T>& first) -> T& {
    if (index == 0) return *first;
    T& copy = Clone(*first, &Host());
    copy.SetPosition(first->X(), first->Y() - down);
    _copies.push_back(copy);
    return copy;
  };
  part(_materialNameBackground);
  ItemThumbnail& picture = part(_materialThumbTmp);
  picture.Initialize();
  picture.LoadItem(material, loader);
  part(_materialNameTextTmp).SetText(material.Name);
  part(_materialHintTextTmp).SetText(material.Description());
}

REGISTER_COMPONENT(MaterialHints);

}  // namespace Halvo
