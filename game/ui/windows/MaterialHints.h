#pragma once
#include "game/ui/toolkit/ItemThumbnail.h"

namespace Halvo {

/// List of the materials of an item, with a hint for each where to get it. The first row is the template.
class MaterialHints : public BaseUIComponent {
 public:
  template <class T>
  void ShowMaterials(const std::vector<std::shared_ptr<T>>& materials, float row, WeakRef<ITextureLoader> loader) {
    Begin(materials.empty());
    for (size_t i = 0; i < materials.size(); ++i) ShowRow(i, *materials[i], row * float(i), loader);
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _materialThumbTmp, _materialNameBackground, _materialNameTextTmp, _materialHintTextTmp);
  }

 private:
  void Begin(bool isEmpty);
  void ShowRow(size_t index, const BaseItemData& material, float down, const WeakRef<ITextureLoader>& loader);

  WeakRef<YRImage> _materialNameBackground;
  WeakRef<ItemThumbnail> _materialThumbTmp;
  WeakRef<YRText> _materialNameTextTmp, _materialHintTextTmp;
  std::vector<WeakRef<BaseUIComponent>> _copies;
};

}  // namespace Halvo
