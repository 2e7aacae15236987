#pragma once
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Picture of a quest reward. Can be tapped, and marked as received.
class QuestRewardItemThumbnail final : public ItemThumbnail {
 public:
  YRBaseButton& Button() const { return *_button; }
  void ShowGetIcon() { _getIcon->Show(); }
  void HideGetIcon() { _getIcon->Hide(); }
  void UpdateData(const std::shared_ptr<QuestRewardData>& reward, WeakRef<ITextureLoader> loader,
                  Callback<void(const std::shared_ptr<BaseItemData>&)> tapped);

  void Describe(auto& field) {
    ItemThumbnail::Describe(field);
    FIELDS(field, _button, _getIcon);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _getIcon;
};

}  // namespace Halvo
